#include "AutoHuntingRewardPopup.h"

#include "Client/Managers/SoundManager.h"
#include "Client/SceneManagement/Scenes/GnbSceneRoot.h"
#include "Client/UI/Character/DbCharacterView.h"
#include "Client/UI/Rewards/RewardVfxInfo.h"
#include "Client/UI/Screens/Fill.h"

namespace Tavro {

DESCRIBE(AutoHuntingRewardPopup, TavroPopup, Consumer, Fairy, ConnectionInfo, TimeLabelFit, LoginTimeLabel, StageText, ExpText,
         GoldText, EquipText, RelicText, ScrollText, StoneIronText, GoldIcon, ExpIcon, ScrollIcon, StoneIronIcon)

void AutoHuntingRewardPopup::OnCreate()
{
	TavroPopup::OnCreate();
	SoundManager::Instance().PlaySound("Snd_UI_Popup01");
}

void AutoHuntingRewardPopup::Clear()
{
	SetActive(TimeLabelFit, false);
	SetActive(LoginTimeLabel, false);
}

void AutoHuntingRewardPopup::SetRewards(const std::string &dbId, const std::string &timeText, int goldDelta, int expDelta,
                                        uint64_t equipDelta, uint64_t skillDelta, uint64_t scrollDelta, uint64_t stoneIronDelta)
{
	Clear();
	const bool wasAway = dbId.empty();
	const Ref<TavroText> &time = wasAway ? LoginTimeLabel : TimeLabelFit;
	SetText(time, timeText);
	SetActive(time, !timeText.empty());
	SetActive(Consumer, !wasAway);
	if(Consumer && !wasAway)
		SetActive(Consumer, Consumer->BindUnit(dbId));
	SetActive(Fairy, wasAway);
	SetActive(ConnectionInfo, wasAway);
	SetNumber(GoldText, goldDelta);
	SetNumber(ExpText, expDelta);
	SetNumber(EquipText, equipDelta);
	SetNumber(RelicText, skillDelta);
	SetNumber(ScrollText, scrollDelta);
	SetNumber(StoneIronText, stoneIronDelta);
}

void AutoHuntingRewardPopup::SetStageName(const std::string &name)
{
	SetText(StageText, name);
}

void AutoHuntingRewardPopup::Close()
{
	if(std::exchange(_isClosing, true))
		return;
	const uint32_t count = RewardTotalMinutes <= 60 ? 5 : 10;
	if(GnbSceneRoot::Instance && GnbSceneRoot::Instance->TopInfoBar)
		GnbSceneRoot::Instance->TopInfoBar->ShowRewardVfx({{SlotDataType::Gold, GoldIcon, count},
		                                                   {SlotDataType::Exp, ExpIcon, count},
		                                                   {SlotDataType::Item, ScrollIcon, count},
		                                                   {SlotDataType::Item, StoneIronIcon, count}});
	InvokeAfter(&AutoHuntingRewardPopup::CloseInner, 1);
}

} // namespace Tavro
