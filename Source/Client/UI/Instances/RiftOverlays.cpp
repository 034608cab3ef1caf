#include "RiftOverlays.h"

#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/UI/Screens/Popups.h"
#include "Client/UI/Skills/SkillTooltip.h"
#include "GameDataManager/Tables/GameDataManager.h"

#include <algorithm>

namespace Tavro {

DESCRIBE(RiftBuffView, TavroView, RiftBuffs, OnClickContinuous)
DESCRIBE(RiftPartyDamageElem, Component, Portrait, Damage, ShowEffect)
DESCRIBE(RiftPartyDamageSection, Component, PartyElem)
DESCRIBE(RiftJoinView, TavroView, MainMessage, SubMessage, ShowAnimation)

static constexpr float ShowTime = 3;

void RiftBuffView::Invalidate()
{
	_currentBuffList.clear();
	for(const auto &icon : RiftBuffs)
		SetActive(icon, false);
}

void RiftBuffView::SetBuffList(const std::vector<uint64_t> &buffs)
{
	for(const uint64_t uid : buffs) {
		const size_t place = _currentBuffList.size();
		if(place == RiftBuffs.size() || std::ranges::find(_currentBuffList, uid) != _currentBuffList.end())
			continue;
		Show();
		_currentBuffList.push_back(uid);
		SetActive(RiftBuffs[place], true);
		RiftBuffs[place].If([=](UnitContinuous &icon) { icon.ShowRiftBuff(uid); });
	}
}

void RiftBuffView::OnClickContinuous(int index)
{
	if(size_t(index) < _currentBuffList.size() && _currentBuffList[size_t(index)])
		Open<SkillTooltip>(_currentBuffList[size_t(index)], 0u);
}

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
	InvokeAfter(&RiftPartyDamageElem::Hide, ShowTime);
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

void RiftJoinView::Invalidate(const std::string &mainMessage, const std::string &subMessage)
{
	Show();
	SetText(MainMessage, mainMessage);
	SetText(SubMessage, subMessage);
	ShowAnimation.If([](ClipPlayer &effect) { effect.Play(); });
	CancelInvoke();
	HideAfter(ShowTime);
}

} // namespace Tavro
