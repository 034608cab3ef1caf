#pragma once

#include "Client/SceneManagement/SceneType.h"
#include "Client/UI/Popup/MessagePopupResult.h"
#include "Client/UI/Popup/ModalPopup.h"
#include "Client/UI/Tooltip/TooltipPopup.h"
#include "Engine/Objects/MonoSingleton.h"
#include "Engine/UI/Canvas.h"
#include "GameDataManager/Tables/TextDataManager.h"
#include "HttpConnection/INetworkUIHandler.h"

#include <map>

namespace Tavro::Protocol {
class ResourceChanges;
class UserCharacterInfo;
} // namespace Tavro::Protocol
namespace Tavro::DBSchema {
class DBItem;
}
namespace Tavro::GameData {
class Currency;
}
namespace google::protobuf {
template <class T> class RepeatedPtrField;
}

namespace Tavro {

class HandleBackKey;
struct AchievementInfo;
struct GenericItemData;
class MessagePopup;
class PartyToastPopup;
class RewardToastPopup;
class SceneRoot;
struct Sprite;
class StayingToastPopup;
class ToastPopup;
enum class RibbonToastPopupType : int32_t;

/// The UI tree of one scene: its own screen, and above it the canvases for popups.
struct UiRootInfo {
	Ref<Object> UiRoot, UiSceneRoot, UiPopupRoot;
	Ref<Canvas> UiPopupLowerRoot, UiPopupModalRoot, UiPopupTopModalRoot;
};

/// Manages everything shown over a scene: popups on their stacks, message boxes, toasts, the wait indicator, and the back key.
/// Lives until the client restarts; the next one starts with empty stacks. Message boxes, toasts, the popups after sign-in and
/// the network's dialogs have source files of their own.
class UIManager : public MonoSingleton<UIManager>, public INetworkUIHandler {
public:
	using Stack = std::vector<Ref<ModalPopup>>;

	void Describe(Description &d) override;
	void Init() override;
	void OnPreReload() override;
	void OnFrame(float) override;

	// The trees of the scenes. Where a scene type is asked for, `None` is the current scene.
	/// Finds or builds the tree of this scene, and shows it in place of the others.
	void RefreshSceneTree(Ref<SceneRoot> currentSceneRoot);
	/// Null for a scene that was never shown.
	const UiRootInfo *CurrentUiRootInfo() const { return FindRootInfo(SceneType::None); }
	Ref<Object> GetRootCanvas(UILayer layer, SceneType sceneType = SceneType::None) const;
	Ref<Canvas> GetRootCanvasComponent(UILayer layer) const;
	/// Shows or hides the canvases below a layer, down to the scene's own screen.
	void EnableRootCanvasLowerThan(bool enable, UILayer criteriaLayer, SceneType sceneType = SceneType::None);

	/// From the atlas of this name, such as "Common", without waiting for the asset loader.
	static Sprite GetSprite(const std::string &atlasName, const std::string &spriteName);

	// The popup stacks, bottom first: one for the top layer, one for all others. They may still hold destroyed popups.
	/// Null for a scene that was never shown.
	Stack *GetModalStack(SceneType sceneType, UILayer layer);
	Stack *ModalStack() { return GetModalStack(SceneType::None, UILayer::ModalLayer); }
	Stack *TopModalStack() { return GetModalStack(SceneType::None, UILayer::TopModalLayer); }
	int ModalCount();
	bool ModalOpened();
	bool FullCover();
	/// Matches a substring of the popup object's name.
	bool IsPopupOpened(std::string_view popupName);
	template <class T> Ref<T> GetModalOpened(SceneType sceneType = SceneType::None, UILayer layer = UILayer::ModalLayer);
	template <class T> bool IsModalOpened(SceneType sceneType = SceneType::None, UILayer layer = UILayer::ModalLayer)
	{
		return bool(GetModalOpened<T>(sceneType, layer));
	}
	/// The topmost popup with a component of this class.
	Ref<Object> FindModal(std::string_view className, SceneType sceneType, UILayer layer, bool activeOnly = false);
	bool IsGuideViewPopupOpened(SceneType sceneType = SceneType::None)
	{
		return bool(FindModal("GuideViewPopup", sceneType, UILayer::TopModalLayer));
	}
	/// The popup directly below this one in the modal stack.
	Ref<Object> GetParentPopup(Ref<Object> child);

	// Popups.
	/// Opens the popup of this class; the caller fills it then. `unique`: one that is open already comes to the top
	/// instead. None when it can't be made, which is logged:
	///   UIManager::Instance()->OpenPopup<MailPopup>().If([](MailPopup &popup) { popup.Invalidate(); });
	template <class T>
	Ref<T> OpenPopup(UILayer layer = UILayer::ModalLayer, SceneType sceneType = SceneType::None, bool unique = false);
	/// Closes it as the player would, so the popup may refuse. An object that is no popup is destroyed.
	void ClosePopup(const Component &component);
	void ClosePopup(Ref<Object> object);
	/// Closes the topmost popup with a component of this class.
	void CloseModalPopup(const std::string &popupType);
	/// Closes the popups with their hide animation. Message boxes and guides on the top layer stay.
	void CloseAllOpenedPopups();
	/// Closes all popups of both stacks, without animation.
	void CloseAllModalPopups();
	void OpenCharacterInfoPopup(const std::shared_ptr<Protocol::UserCharacterInfo> &info);
	static std::string GetPopupPath(std::string_view className);
	template <class T> static std::string GetPopupPath() { return GetPopupPath(ClassName(typeid(T))); }
	static void DispatchPopupOpenEvent(std::string_view assetName);
	static void DispatchPopupCloseEvent(std::string_view assetName);
	static void DispatchPopupCloseEvent(const Component &component);

	// Called by `ModalPopup`.
	void PopupOpen(ModalPopup &modal);
	void PopupClosed(ModalPopup &modal);
	/// Called when the topmost popup was deactivated without being closed.
	void OnModalPopupDisabled(ModalPopup &modal);

	// For routines: `co_await UIManager::Instance()->WaitForPopupClose<MailPopup>()`.
	template <class T> Routine WaitForPopupClose(SceneType sceneType = SceneType::None);
	/// Like `WaitForPopupClose`, and hides the popup while a guide is shown.
	template <class T>
	Routine WaitForPopupCloseAvoidingGuide(SceneType sceneType = SceneType::None, UILayer layer = UILayer::ModalLayer);
	Routine WaitForGuidePopupClose(SceneType sceneType = SceneType::None);

	// The popups after sign-in. Each check returns whether its popup was due, so that the caller can wait for it to close before
	// the next check.
	/// A mission season has begun, or ends soon.
	bool CheckAndOpenMissionAlert();
	bool CheckAndOpenLeagueReward();
	/// True only when the popup has opened.
	bool CheckAndOpenRankingResultPopup();
	/// On the first visit of a day. The popup comes with the server's answer.
	bool CheckAndOpenAttendancePopup(SceneType sceneType, bool forceOpen = false);
	/// The attendance popups hide while a guide speaks.
	Routine WaitForAttendancePopupCloseAvoidingGuide(SceneType sceneType);

	// Message boxes. The callback runs once, before the box closes; `forceToAnswer` disables the close button and the back key.
	Ref<MessagePopup> ShowMessageBox(const std::string &title, const std::string &message, MessagePopupCallback handler = {},
	                                 bool forceToAnswer = false);
	Ref<MessagePopup> ShowMessageBoxWithLangKey(Key titleKey, Key messageKey, MessagePopupCallback handler = {},
	                                            bool forceToAnswer = false);
	/// A message box whose yes button reads "reconnect".
	Ref<MessagePopup> ShowRetryPopup(const std::string &title, const std::string &message, MessagePopupCallback handler = {},
	                                 bool forceToAnswer = false);
	void ShowMessagePopup(const std::string &title, const std::string &message, const std::string &warning,
	                      MessagePopupCallback handler = {}, bool forceToAnswer = false);
	/// A message box with one button.
	void ShowDialogPopup(const std::string &title, const std::string &message, MessagePopupCallback handler = {},
	                     bool forceToAnswer = false);
	void ShowDialogPopup(const std::string &title, const std::string &message, const std::string &warning,
	                     MessagePopupCallback handler = {}, bool forceToAnswer = false);
	void ShowDialogPopupWithLangKey(Key titleKey, Key messageKey, MessagePopupCallback handler = {}, bool forceToAnswer = false);
	/// A message box whose yes button pays a price.
	void ShowCurrencyMessagePopup(const std::string &title,
	                              const google::protobuf::RepeatedPtrField<GameData::Currency> &currencies,
	                              const std::string &message, MessagePopupCallback handler = {}, bool forceToAnswer = false);
	/// A question about one item, with its price.
	void ShowSlotMessageBox(const std::string &title, const google::protobuf::RepeatedPtrField<GameData::Currency> &currencies,
	                        const std::string &message, const std::shared_ptr<GenericItemData> &slotData,
	                        MessagePopupCallback handler = {});
	/// The same with one button.
	void ShowSlotDialogBox(const std::string &title, const google::protobuf::RepeatedPtrField<GameData::Currency> &currencies,
	                       const std::string &message, const std::shared_ptr<GenericItemData> &slotData,
	                       MessagePopupCallback handler = {});
	/// One paragraph for each line of the text.
	void ShowHelpPopup(const std::string &title, const std::string &message, const std::string &warning = "");
	void ShowExitPopup();
	void ShowNoteWritePopup(const std::string &characterId);

	// Toasts: short messages that disappear by themselves.
	Ref<ToastPopup> ShowToastPopup(const std::string &message, float duration = 2, float posY = 0);
	Ref<ToastPopup> ShowToastPopupWithLangKey(std::string_view messageKey, float duration = 2, float posY = 0);
	Ref<ToastPopup> ShowToastPopupWithLangKeyFormatted(std::string_view messageKey, float duration, const auto &...args)
	{
		return messageKey.empty() ? nullptr : ShowToastPopup(TextDataManager::GetFormattedText(messageKey, args...), duration);
	}
	// Reward toasts, of mission medals, currencies or an item. Each replaces the reward toast before it.
	void ShowToastPopup(uint32_t medalCount, float duration = 2);
	void ShowToastPopup(const Protocol::ResourceChanges &resourceChanges, float duration = 2);
	void ShowToastPopup(const DBSchema::DBItem &item, float duration = 2);
	/// A toast that later toasts do not replace.
	Ref<StayingToastPopup> ShowStayingToastPopup(const std::string &message, float duration = 2, float posY = 0);
	Ref<PartyToastPopup> ShowPartyToastPopup(const std::string &message, float duration = 2);
	void ShowCombatPointToastPopup(int64_t combatPointDelta, int64_t mythrilBonusDelta, float duration = 2);
	void ShowLevelUpToastPopup(int level, int levelUpDelta, float duration = 2);
	/// Ribbon toasts are queued, at least a second apart.
	void ShowRibbonToastPopup(const std::string &message, RibbonToastPopupType popupType, float duration = 2);
	void ShowMissionToastPopup(const std::string &missionDesc);
	/// Announces a completed step of an achievement.
	void ShowAchievementToastPopup(const AchievementInfo &achievement);
	void ToastPopupClosed(Ref<Object> toast);
	void RewardToastPopupClosed(Ref<Object> toast);
	void PartyToastPopupClosed(Ref<Object> toast);

	// Shows a tooltip at a screen position, for a moment or until it is touched.
	void ShowTooltip(TooltipLocation location, Vec3 pos, const std::string &caption);
	void HideTooltip();

	/// Opens the package shop at its gem tab.
	void OpenGemShop();

	// Waiting for the server.
	/// The wait indicator covers everything and blocks all touches.
	void ShowWaitIndicator(bool show);
	/// Suppresses the indicator, for screens that send many small requests in a row.
	bool BlockWaitIndicator = false;
	void OnStartConnection() override { ShowWaitIndicator(true); }
	void OnEndConnection() override { HideWaitIndicator(); }
	/// Hides the indicator even while a request is pending, unlike `ShowWaitIndicator(false)`.
	void HideWaitIndicator();
	/// True while touches and keys are blocked.
	bool IsWaiting() const;
	void OnServerError(const PacketInfo &packetInfo, ErrorCode errorCode) override;
	void OnNetworkError(const PacketInfo &packetInfo, ErrorCode errorCode) override;
	void OnTavroError(const PacketInfo &packetInfo, ErrorCode errorCode) override;
	/// The localized text of an error code; a generic one before the texts are loaded.
	static std::string GetErrorText(ErrorCode errorCode);

	// Keys and touches.
	void HandleBackKey();
	void RegisterBackKey(Tavro::HandleBackKey &handler);
	void UnregisterBackKey(Tavro::HandleBackKey &handler);
	/// Shows the platform's exit dialog, when the back key has nothing left to close.
	static inline Callback<> ShowExitView;
	/// Shows the touch effect at the pointer's position.
	void ShowTouchEffect();
	void ShowTouchEffect(Vec2 position);

private:
	static constexpr const char *TouchEffectPath = "UI/Etc/UI_Effect_Touch";
	/// In milliseconds.
	static constexpr uint64_t TouchEffectTimeGap = 200;

	const UiRootInfo *FindRootInfo(SceneType sceneType) const;
	void RefreshSceneUi(SceneType sceneType);
	/// `isRight`: whether the object that the template makes is what the caller wants.
	Ref<Object> OpenPopup(const std::string &assetName, UILayer layer, SceneType sceneType, bool (*isRight)(const Object &));
	void BringToTop(Component &popup, SceneType sceneType, UILayer layer);
	/// Opens a message box, and logs its texts if that fails.
	template <class T> Ref<T> OpenBox(std::string_view operation, std::initializer_list<std::string_view> words);
	template <class T> Ref<T> OpenToast(const std::string &message, float duration);
	Ref<RewardToastPopup> OpenRewardToast();
	/// Opens the attendance board, or the choice of a reward when no run of days is under way.
	void OnAttendanceInfo(SceneType sceneType);
	/// Shows a message box, unless there is one from before: a server that fails refuses many requests. One whose answer
	/// `restarts` the game is shown even then.
	template <class Box> void ShowError(const std::string &title, const std::string &message, bool restarts);
	Routine ShowRibbonToast(std::string message, RibbonToastPopupType popupType, float duration, float delay);

	std::map<SceneType, UiRootInfo> _uiRootInfos;
	std::map<SceneType, Stack> _modalStacks, _topModalStacks;
	std::vector<Ref<Tavro::HandleBackKey>> _backKeyList;
	Ref<Object> _waitIndicator;
	Ref<ToastPopup> _toastPopup;
	Ref<RewardToastPopup> _rewardToastPopup;
	Ref<PartyToastPopup> _partyToastPopup;
	Ref<TooltipPopup> _tooltip;
	Ref<MessagePopup> _errorDialog;
	bool _errorRestarts = false;
	int64_t _lastRibbonToastPopupTimestamp = 0;
	uint64_t _lastTouchTimestamp = 0;
};

// Instantiated once in the source file, since nearly every file uses it.
extern template class MonoSingleton<UIManager>;

template <class T> Ref<T> UIManager::GetModalOpened(SceneType sceneType, UILayer layer)
{
	if(const Stack *stack = GetModalStack(sceneType, layer))
		for(const Ref<ModalPopup> &entry : *stack)
			if(entry)
				if(Ref<T> found = entry->Owner().Get<T>())
					return found;
	return {};
}

template <class T> Ref<T> UIManager::OpenPopup(UILayer layer, SceneType sceneType, bool unique)
{
	if(const Stack *stack = unique ? GetModalStack(sceneType, layer) : nullptr)
		for(const Ref<ModalPopup> &entry : *stack)
			if(const Ref<T> open = entry && !entry->IsHiding() ? entry->Owner().Get<T>() : nullptr) {
				BringToTop(*open, sceneType, layer);
				return open;
			}
	Ref<Object> made = OpenPopup(GetPopupPath<T>(), layer, sceneType, [](const Object &object) { return bool(object.Get<T>()); });
	return made ? made->template Get<T>() : nullptr;
}

template <class T> Routine UIManager::WaitForPopupClose(SceneType sceneType)
{
	do
		co_await Seconds(.5f);
	while(IsModalOpened<T>(sceneType));
}

template <class T> Routine UIManager::WaitForPopupCloseAvoidingGuide(SceneType sceneType, UILayer layer)
{
	const Ref<T> popup = GetModalOpened<T>(sceneType, layer);
	for(bool isGuideUp = true; isGuideUp || popup || IsModalOpened<T>(sceneType, layer);) {
		co_await Seconds(.1f);
		isGuideUp = IsGuideViewPopupOpened(sceneType);
		popup.If([=](T &present) { present.Owner().SetActive(!isGuideUp); });
	}
}

} // namespace Tavro
