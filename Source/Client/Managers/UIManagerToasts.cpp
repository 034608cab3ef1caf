#include "UIManager.h"

#include "Client/Game/User/AchievementInfo.h"
#include "Client/Managers/ResourceManager.h"
#include "Client/UI/Popup/ToastPopup.h"
#include "Client/UI/Rewards/RewardToastPopup.h"
#include "Client/UI/Screens/Fill.h"
#include "Engine/Time/GameTime.h"
#include "Engine/Time/TavroGameHelper.h"
#include "Utils/TavroTime.h"

namespace Tavro {

template <class T> Ref<T> UIManager::OpenToast(const std::string &message, float duration)
{
	Ref<T> toast = OpenPopup<T>();
	toast.If([&](T &present) { present.Invalidate(message, duration); });
	return toast;
}

Ref<ToastPopup> UIManager::ShowToastPopup(const std::string &message, float duration, float posY)
{
	_toastPopup.If([this](ToastPopup &former) { ToastPopupClosed(former.Owner()); });
	_toastPopup = OpenToast<ToastPopup>(message, duration);
	_toastPopup.If([=](ToastPopup &toast) { toast.SetPositionY(posY); });
	return _toastPopup;
}

Ref<ToastPopup> UIManager::ShowToastPopupWithLangKey(std::string_view messageKey, float duration, float posY)
{
	const std::string key = TavroString::Trim(messageKey);
	return key.empty() ? nullptr : ShowToastPopup(TextDataManager::GetText(key), duration, posY);
}

Ref<RewardToastPopup> UIManager::OpenRewardToast()
{
	_rewardToastPopup.If([this](RewardToastPopup &former) { RewardToastPopupClosed(former.Owner()); });
	_rewardToastPopup = OpenPopup<RewardToastPopup>();
	return _rewardToastPopup;
}

void UIManager::ShowToastPopup(uint32_t medalCount, float duration)
{
	OpenRewardToast().If([=](RewardToastPopup &toast) { toast.InvalidateMedal(medalCount, duration); });
}

void UIManager::ShowToastPopup(const Protocol::ResourceChanges &resourceChanges, float duration)
{
	OpenRewardToast().If([&](RewardToastPopup &toast) { toast.Invalidate(resourceChanges, duration); });
}

void UIManager::ShowToastPopup(const DBSchema::DBItem &item, float duration)
{
	OpenRewardToast().If([&](RewardToastPopup &toast) { toast.Invalidate(item, duration); });
}

Ref<StayingToastPopup> UIManager::ShowStayingToastPopup(const std::string &message, float duration, float posY)
{
	Ref<StayingToastPopup> toast = OpenToast<StayingToastPopup>(message, duration);
	toast.If([=](ToastPopup &present) { present.SetPositionY(posY); });
	return toast;
}

Ref<PartyToastPopup> UIManager::ShowPartyToastPopup(const std::string &message, float duration)
{
	_partyToastPopup.If([this](PartyToastPopup &former) { ToastPopupClosed(former.Owner()); });
	return _partyToastPopup = OpenToast<PartyToastPopup>(message, duration);
}

void UIManager::ShowCombatPointToastPopup(int64_t combatPointDelta, int64_t mythrilBonusDelta, float duration)
{
	if(combatPointDelta > 0 || mythrilBonusDelta > 0)
		OpenPopup<CombatPointToastPopup>().If(
		    [=](CombatPointToastPopup &toast) { toast.Invalidate(combatPointDelta, mythrilBonusDelta, duration); });
}

void UIManager::ShowLevelUpToastPopup(int level, int levelUpDelta, float duration)
{
	if(level >= 2 && levelUpDelta >= 1)
		OpenToast<LevelUpToastPopup>(std::to_string(level), duration);
}

void UIManager::ShowRibbonToastPopup(const std::string &message, RibbonToastPopupType popupType, float duration)
{
	const int64_t now = int64_t(TavroTime::UtcNowULong()), start = std::max(now, _lastRibbonToastPopupTimestamp + 1000);
	_lastRibbonToastPopupTimestamp = start;
	StartRoutine(ShowRibbonToast(message, popupType, duration, float(start - now) / 1000));
}

Routine UIManager::ShowRibbonToast(std::string message, RibbonToastPopupType popupType, float duration, float delay)
{
	if(delay > 0)
		co_await TavroGameHelper::WaitForSeconds(delay * GameTime::Scale);
	OpenPopup<RibbonToastPopup>().If([&](RibbonToastPopup &toast) { toast.Invalidate(message, popupType, duration); });
}

void UIManager::ShowMissionToastPopup(const std::string &missionDesc)
{
	if(!missionDesc.empty())
		ShowRibbonToastPopup(TextDataManager::GetFormattedText("lang.mission.complete", missionDesc),
		                     RibbonToastPopupType::Mission);
}

void UIManager::ShowAchievementToastPopup(const AchievementInfo &achievement)
{
	if(!achievement.Spec)
		return;
	const int step = achievement.Achievement->ProcessIndex();
	std::string text = GetAchievementDesc(*achievement.Spec, static_cast<uint32_t>(step));
	if(achievement.Spec->AchieveCounts().size() > 1)
		text += " " + TavroString::ToRoman(step);
	ShowRibbonToastPopup(TextDataManager::GetFormattedText("lang.mission.complete", text), RibbonToastPopupType::Achievement);
}

void UIManager::ToastPopupClosed(Ref<Object> toast)
{
	if(!toast)
		return;
	ResourceManager::Destroy(toast);
	_toastPopup = nullptr;
}

void UIManager::RewardToastPopupClosed(Ref<Object> toast)
{
	ResourceManager::Destroy(toast);
	_rewardToastPopup = nullptr;
}

void UIManager::PartyToastPopupClosed(Ref<Object> toast)
{
	if(!_partyToastPopup || toast != Ref<Object>(_partyToastPopup->Owner()))
		return;
	ResourceManager::Destroy(toast);
	_partyToastPopup = nullptr;
}

// Explanations

void UIManager::ShowTooltip(TooltipLocation location, Vec3 pos, const std::string &caption)
{
	if(!_tooltip)
		_tooltip = OpenPopup<TooltipPopup>(UILayer::TopModalLayer);
	_tooltip.If([&](TooltipPopup &tooltip) {
		tooltip.Owner().SetActive(true);
		tooltip.Invalidate(location, pos, caption);
	});
}

void UIManager::HideTooltip()
{
	SetActive(_tooltip, false);
}

} // namespace Tavro
