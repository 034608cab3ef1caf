#include "RiftPartyDamageSection.h"

#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/UI/Screens/Popups.h"
#include "GameDataManager/Tables/GameDataManager.h"

namespace Tavro {

DESCRIBE(RiftPartyDamageElem, Component, Portrait, Damage, ShowEffect)
DESCRIBE(RiftPartyDamageSection, Component, PartyElem)

static constexpr float DamageShowTime = 3;

void RiftPartyDamageElem::Invalidate(const std::string &characterId, int64_t damage)
{
	if(characterId.empty())
		return;
	Owner().SetActive(true);
	SetText(Damage, TavroString::NumberFormat(damage));
	const auto character = UserManager::Instance()->GetPartyCharacter(characterId);
	if(const auto *spec = character ? GameDataManager::GetData<GameData::CharacterInfoSpec>(character->Uid()) : nullptr)
		SetSprite(Portrait, TavroSpriteAtlasType::Portrait, spec->Portrait());
	ShowEffect.If([](ClipPlayer &effect) { effect.Play(); });
	CancelInvoke();
	InvokeAfter(&RiftPartyDamageElem::Hide, DamageShowTime);
}

void RiftPartyDamageSection::Invalidate(const std::string &characterId, int64_t damage)
{
	Owner().SetActive(true);
	for(const auto &row : PartyElem)
		if(row && !row->Owner().IsActiveSelf())
			return row->Invalidate(characterId, damage);
}

void RiftPartyDamageSection::Hide()
{
	for(const auto &row : PartyElem)
		SetActive(row, false);
}

} // namespace Tavro
