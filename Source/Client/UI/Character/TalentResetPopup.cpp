#include "TalentResetPopup.h"

#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/UI/Character/StatCard.h"
#include "Client/UI/Currency/CurrencyButton.h"
#include "Client/UI/Screens/OwnRequest.h"
#include "Client/UI/Screens/Popups.h"
#include "Client/UI/Skills/SkillTooltip.h"
#include "Engine/Animation/Animator.h"
#include "Rules/Characters.h"
#include "Rules/Talents.h"

#include <protocol.pb.h>

using namespace Tavro::GameData;

namespace Tavro {

DESCRIBE(LearnedExpertTalent, Component, SkillIcon, SkillCount, AnimController, OnClick)
DESCRIBE(TalentListElem, Component, SkillSlot, SkillName, SkillLevel)
DESCRIBE(TalentResetPopup, TavroPopup, Prefab, ResetPoints, ResetButton)

void SetResetPrice(const Ref<CurrencyButton> &button, TalentKind kind, Callback<bool> onPress, Callback<> onDisabledPress)
{
	const auto character = UserManager::Instance()->CurrentCharacter();
	if(!button || !character)
		return;
	const bool isCommon = kind == TalentKind::Common;
	const std::string word = isCommon ? "common" : "expert";
	const auto [isFree, price] =
	    GetTalentResetPrice(word, isCommon ? character->CommonTalentResetCount() : character->ExpertTalentResetCount());
	// Without a configured price the button would show the reset as free.
	SetActive(button,
	          (isFree || price) && (isCommon ? GetSpentTalentPoints(*character) > 0 : !character->ExpertTalents().empty()));
	button->Invalidate(Lang("lang.character." + word + "talent.reset"), price ? std::optional(*price) : std::nullopt,
	                   std::move(onPress), std::move(onDisabledPress));
}

static std::string LevelText(int64_t count)
{
	return Lang("lang.common.level.eng") + std::to_string(count);
}

void LearnedExpertTalent::Invalidate(uint64_t skillUid, int64_t count)
{
	_skillId = skillUid;
	_count = count;
	const auto *skill = GameDataManager::GetData<SkillInfoSpec>(skillUid);
	SetIcon(SkillIcon, skill ? skill->IconName() : "");
	SetText(SkillCount, count > 0 ? LevelText(count) : "");
}

bool LearnedExpertTalent::SelectSkill(uint64_t skillUid)
{
	if(skillUid == _skillId && AnimController)
		AnimController->SetTrigger("select");
	return skillUid == _skillId;
}

void LearnedExpertTalent::OnClick()
{
	PopUp<SkillTooltip>(_skillId, uint32_t(_count));
}

void TalentListElem::Invalidate(uint64_t skillUid, int64_t count)
{
	const auto *skill = GameDataManager::GetData<SkillInfoSpec>(skillUid);
	if(!skill)
		return TavroLog::LogError("[SkillScrollItem] Cannot find SkillSpec for {0}", skillUid);
	SetText(SkillName, skill->Name());
	SetText(SkillLevel, LevelText(count));
	Fill(SkillSlot, skillUid, count);
}

void TalentResetPopup::Invalidate(Callback<> callback)
{
	const auto character = UserManager::Instance()->CurrentCharacter();
	if(!character)
		return Close();
	_callback = std::move(callback);
	_list.Rebuild(Prefab, GetExpertTalents(*character),
	              [](TalentListElem &row, const ExpertTalent &talent) { row.Invalidate(talent.Uid, talent.Level); });
	SetResetPrice(ResetButton, TalentKind::Expert, {this, [this](bool use) { OnResetButton(use); }});
	SetText(ResetPoints, std::to_string(character->ExpertTalents().size()));
}

void TalentResetPopup::OnResetButton(bool use)
{
	if(!use)
		return;
	_reset.Send(OwnRequest<Protocol::ReqCharacterResetExpertTalent>(), [this](const auto &) {
		Close();
		UIManager::Instance()->ShowDialogPopupWithLangKey("lang.character.talent.reset.complete",
		                                                  "lang.character.experttalent.point.reset");
		_callback();
	});
}

} // namespace Tavro
