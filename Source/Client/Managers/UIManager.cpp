#include "UIManager.h"

#include "Client/Game/User/AchievementInfo.h"
#include "Client/Game/User/Settings/SettingManager.h"
#include "Client/Game/User/UserManager.h"
#include "Client/Managers/GlobalEventManager.h"
#include "Client/Managers/GuideManager.h"
#include "Client/Managers/ResourceManager.h"
#include "Client/SceneManagement/Scenes/ConnectSceneRoot.h"
#include "Client/SceneManagement/TavroSceneManager.h"
#include "Client/UI/Character/CharacterDeletePopup.h"
#include "Client/UI/Currency/CurrencyMessagePopup.h"
#include "Client/UI/Input/HandleBackKey.h"
#include "Client/UI/Mail/NoteWritePopup.h"
#include "Client/UI/Packages/PackageShopPopup.h"
#include "Client/UI/Popup/HelpMessagePopup.h"
#include "Client/UI/Popup/MessagePopup.h"
#include "Client/UI/Popup/SlotMessagePopup.h"
#include "Client/UI/Popup/TavroPopup.h"
#include "Client/UI/Popup/ToastPopup.h"
#include "Client/UI/Popup/TopNetworkLayer.h"
#include "Client/UI/Popup/WaitIndicator.h"
#include "Client/UI/Rewards/RewardToastPopup.h"
#include "Client/UI/Social/UserInfoPopup.h"
#include "Engine/Assets/SpriteAtlas.h"
#include "Engine/Device/Device.h"
#include "Engine/Time/TavroGameHelper.h"
#include "Engine/UI/Input.h"
#include "HttpConnection/NetworkManager.h"
#include "Utils/PlatformLog.h"
#include "Utils/TavroTime.h"
#include "Utils/Text.h"

namespace Tavro {

DESCRIBE(UIManager, Component)
template class MonoSingleton<UIManager>;

static SceneType OrCurrent(SceneType sceneType)
{
	return sceneType == SceneType::None ? TavroSceneManager::Instance().CurrentSceneType : sceneType;
}

void UIManager::Init()
{
	MonoSingleton::Init();
	NetworkManager::Instance().RegisterUIHandler(this);
}

static void LogInfo(const std::string &line)
{
	WritePlatformLog(LogChannel::Info, line);
}

void UIManager::OnFrame(float)
{
	const Input &input = Input::Get();
	if(input.DidBackKeyGoDown())
		HandleBackKey();
	else if(input.DidPointerGoDown())
		ShowTouchEffect();
}

// The trees of the scenes

void UIManager::RefreshSceneTree(Ref<SceneRoot> currentSceneRoot)
{
	if(!currentSceneRoot)
		return;
	const SceneType sceneType = currentSceneRoot->SceneType();
	_modalStacks.try_emplace(sceneType);
	_topModalStacks.try_emplace(sceneType);
	UiRootInfo &info = _uiRootInfos[sceneType] = {};
	Object &owner = currentSceneRoot->Owner();
	info.UiRoot = owner.Child("UI Root");
	if(!info.UiRoot)
		info.UiRoot = Object::Make("UI Root", &owner);
	info.UiSceneRoot = info.UiRoot->Child("UIScene");
	info.UiPopupRoot = info.UiRoot->Child("UIPopup");
	if(!info.UiPopupRoot)
		ResourceManager::Instance().If([&](ResourceManager &resources) {
			info.UiPopupRoot = resources.Instantiate("UI/Common/UIPopup", false, info.UiRoot);
		});
	info.UiPopupRoot.If([&](Object &root) {
		auto find = [&](const char *name) {
			Ref<Object> sheet = root.Child(name);
			return sheet ? sheet->Get<Canvas>() : nullptr;
		};
		info.UiPopupLowerRoot = find("LowerBase");
		info.UiPopupModalRoot = find("ModalBase");
		info.UiPopupTopModalRoot = find("TopModalBase");
	});
	for(const auto &[type, other] : _uiRootInfos)
		if(other.UiRoot)
			other.UiRoot->SetActive(type == sceneType);
	currentSceneRoot->SetupScreenScaleModeInSceneRoot();
}

const UiRootInfo *UIManager::FindRootInfo(SceneType sceneType) const
{
	auto found = _uiRootInfos.find(OrCurrent(sceneType));
	return found == _uiRootInfos.end() ? nullptr : &found->second;
}

Ref<Object> UIManager::GetRootCanvas(UILayer layer, SceneType sceneType) const
{
	auto ownerOf = [](const Ref<Canvas> &canvas) -> Ref<Object> { return canvas ? &canvas->Owner() : nullptr; };
	if(layer == UILayer::TopNetworkLayer) {
		Ref<Tavro::TopNetworkLayer> top = Tavro::TopNetworkLayer::Instance();
		return top ? ownerOf(top->UiPopupTopNetworkRoot) : nullptr;
	}
	const UiRootInfo *info = FindRootInfo(sceneType);
	if(!info)
		return {};
	switch(layer) {
	case UILayer::SceneLayer:
		return info->UiSceneRoot;
	case UILayer::LowerLayer:
		return ownerOf(info->UiPopupLowerRoot);
	case UILayer::ModalLayer:
		return ownerOf(info->UiPopupModalRoot);
	case UILayer::TopModalLayer:
		return ownerOf(info->UiPopupTopModalRoot);
	default:
		return info->UiPopupRoot;
	}
}

Ref<Canvas> UIManager::GetRootCanvasComponent(UILayer layer) const
{
	Ref<Object> root = GetRootCanvas(layer);
	return root ? root->Get<Canvas>() : nullptr;
}

void UIManager::EnableRootCanvasLowerThan(bool enable, UILayer criteriaLayer, SceneType sceneType)
{
	for(int layer = int(criteriaLayer) - 1; layer >= int(UILayer::SceneLayer); --layer)
		GetRootCanvas(UILayer(layer), sceneType).If([=](Object &root) { root.SetActive(enable); });
}

Sprite UIManager::GetSprite(const std::string &atlasName, const std::string &spriteName)
{
	return SpriteAtlas(atlasName).Find(spriteName);
}

// The stacks

UIManager::Stack *UIManager::GetModalStack(SceneType sceneType, UILayer layer)
{
	auto &stacks = layer == UILayer::TopModalLayer ? _topModalStacks : _modalStacks;
	auto found = stacks.find(OrCurrent(sceneType));
	return found == stacks.end() ? nullptr : &found->second;
}

/// Those that are there, the uppermost first. They may come and go meanwhile.
static std::vector<Ref<ModalPopup>> FromTop(const UIManager::Stack *stack)
{
	std::vector<Ref<ModalPopup>> present;
	if(stack)
		std::copy_if(stack->rbegin(), stack->rend(), std::back_inserter(present), [](const auto &entry) { return bool(entry); });
	return present;
}

int UIManager::ModalCount()
{
	const Stack *stack = ModalStack();
	return stack ? int(stack->size()) : 0;
}

bool UIManager::ModalOpened()
{
	return std::ranges::any_of(FromTop(ModalStack()), [](const auto &entry) { return entry->Owner().IsActive(); });
}

bool UIManager::FullCover()
{
	return std::ranges::any_of(FromTop(ModalStack()),
	                           [](const auto &entry) { return entry->FullCover && entry->Owner().IsActive(); });
}

bool UIManager::IsPopupOpened(std::string_view popupName)
{
	return std::ranges::any_of(FromTop(ModalStack()),
	                           [=](const auto &entry) { return entry->Owner().Name.find(popupName) != std::string::npos; });
}

static bool HasClass(const Object &object, std::string_view className)
{
	return std::ranges::any_of(object.Components(),
	                           [=](const auto &component) { return ComponentClass::Of(*component).name == className; });
}

Ref<Object> UIManager::FindModal(std::string_view className, SceneType sceneType, UILayer layer, bool activeOnly)
{
	for(const Ref<ModalPopup> &entry : FromTop(GetModalStack(sceneType, layer)))
		if(HasClass(entry->Owner(), className) && (!activeOnly || entry->Owner().IsActive()))
			return entry->Owner();
	return {};
}

Ref<Object> UIManager::GetParentPopup(Ref<Object> child)
{
	const Stack *stack = ModalStack();
	if(!stack)
		return {};
	if(!child) {
		TavroLog::LogError("Null popup object");
		return {};
	}
	Ref<ModalPopup> modal = child->Get<ModalPopup>();
	if(!modal) {
		TavroLog::LogError("Object {0} is not a ModalPopup.", child->Name);
		return {};
	}
	const auto position = stack->rend() - std::find(stack->rbegin(), stack->rend(), modal) - 1;
	if(position >= 2 && (*stack)[position - 1])
		return (*stack)[position - 1]->Owner();
	World::Warn(child->Name + " lies on no other popup");
	return {};
}

/// The scene's own screen is off while a popup covers it whole.
void UIManager::RefreshSceneUi(SceneType sceneType)
{
	const auto covers = [](const auto &entry) { return entry->FullCover && entry->Owner().IsActiveSelf(); };
	if(const UiRootInfo *info = FindRootInfo(sceneType))
		info->UiSceneRoot.If([&](Object &root) {
			root.SetActive(std::ranges::none_of(FromTop(GetModalStack(sceneType, UILayer::ModalLayer)), covers));
		});
}

// Popups

std::string UIManager::GetPopupPath(std::string_view className)
{
	return (className.ends_with("Tooltip") ? "UI/Common/" : "UI/Popup/") + std::string(className);
}

Ref<Object> UIManager::OpenPopup(const std::string &assetName, UILayer layer, SceneType sceneType,
                                 bool (*isRight)(const Object &))
{
	Ref<Object> parent = GetRootCanvas(layer, sceneType);
	if(!parent) {
		TavroLog::LogError("Cannot create root canvas");
		return {};
	}
	Ref<Object> made = ResourceManager::Instance()->Instantiate(assetName, false, parent);
	if(made && !isRight(*made))
		made->DestroyNow();
	if(!made) {
		TavroLog::LogError("Cannot instantiate {0}", assetName);
		return {};
	}
	if(Ref<ModalPopup> modal = made->Get<ModalPopup>())
		modal->Open(layer, sceneType);
	else if(Ref<TavroPopup> popup = made->Get<TavroPopup>())
		popup->Open(layer);
	DispatchPopupOpenEvent(assetName);
	return made;
}

void UIManager::BringToTop(Component &popup, SceneType sceneType, UILayer layer)
{
	popup.Owner().PlaceLast();
	popup.Owner().Get<ModalPopup>().If([&](ModalPopup &modal) {
		Stack &stack = *GetModalStack(sceneType, layer);
		std::erase(stack, Ref(modal));
		stack.push_back(modal);
		// One that covers the screen may have switched it off.
		modal.HideOut(false);
	});
}

void UIManager::PopupOpen(ModalPopup &modal)
{
	Stack *stack = GetModalStack(modal.SceneType, modal.Layer);
	if(!stack)
		return;
	if(modal.Layer != UILayer::TopModalLayer && !stack->empty()) {
		stack->back().If([](ModalPopup &top) { top.PushDown(); });
		if(modal.FullCover)
			for(const Ref<ModalPopup> &entry : Stack(*stack))
				entry.If([](ModalPopup &covered) { covered.HideOut(true); });
	}
	modal.ModalIndex = int(stack->size());
	stack->push_back(modal);
	RefreshSceneUi(modal.SceneType);
	LogInfo("Popup UI Added : " + modal.Owner().Name);
}

void UIManager::PopupClosed(ModalPopup &modal)
{
	Stack *stack = GetModalStack(modal.SceneType, modal.Layer);
	if(!stack)
		return;
	std::erase_if(*stack, [&](const auto &entry) { return !entry || entry.Get() == &modal; });
	LogInfo(TavroString::Format("Pop {0} [Modal Stack : {1}]", modal.Owner().Name, stack->size()));
	if(modal.FullCover && modal.Layer != UILayer::TopModalLayer) {
		// Down to the next one that covers everything.
		const std::vector<Ref<ModalPopup>> below = FromTop(stack);
		for(size_t i = 0; i < below.size(); ++i) {
			if(i == 0)
				below[i]->PopToTop();
			else
				below[i]->HideOut(false);
			if(below[i]->FullCover)
				break;
		}
	}
	GlobalEventManager::TriggerEvent(ShortEventType::ModalPopupCleared);
	RefreshSceneUi(modal.SceneType);
}

void UIManager::OnModalPopupDisabled(ModalPopup &modal)
{
	if(!modal.FullCover)
		return;
	const std::vector<Ref<ModalPopup>> all = FromTop(GetModalStack(modal.SceneType, UILayer::ModalLayer));
	for(size_t i = std::ranges::find(all, Ref(modal)) - all.begin() + 1; i < all.size(); ++i) {
		all[i]->Owner().SetActive(true);
		if(all[i]->FullCover)
			break;
	}
	RefreshSceneUi(modal.SceneType);
}

void UIManager::ClosePopup(const Component &component)
{
	DispatchPopupCloseEvent(component);
	ClosePopup(Ref(component.Owner()));
}

void UIManager::ClosePopup(Ref<Object> object)
{
	if(!object)
		return;
	if(Ref<ModalPopup> modal = object->Get<ModalPopup>())
		modal->HandleClose();
	else
		ResourceManager::Destroy(object);
}

void UIManager::CloseModalPopup(const std::string &popupType)
{
	ClosePopup(FindModal(popupType, SceneType::None, UILayer::ModalLayer, true));
}

void UIManager::CloseAllOpenedPopups()
{
	for(const Ref<ModalPopup> &entry : FromTop(ModalStack()))
		entry.If([](ModalPopup &modal) { modal.Close(); });
	for(const Ref<ModalPopup> &entry : FromTop(TopModalStack()))
		if(entry && HasClass(entry->Owner(), "ItemAcquirementPopup")) {
			TavroLog::LogError("CloseAllOpenedPopups - TopMost : {0} (ItemAcquirementPopup)", entry->Owner().Name);
			entry->Close();
		}
}

void UIManager::CloseAllModalPopups()
{
	for(const Stack *stack : {ModalStack(), TopModalStack()})
		for(const Ref<ModalPopup> &entry : FromTop(stack))
			entry.If([](ModalPopup &modal) { modal.HideFinished(); });
}

/// By the last part of its path.
static void DispatchPopupEvent(GuideEventType type, std::string_view assetName)
{
	if(!assetName.empty())
		GuideManager::Instance().DispatchGuideEvent(type, {std::string(assetName.substr(assetName.rfind('/') + 1))});
}

void UIManager::DispatchPopupOpenEvent(std::string_view assetName)
{
	DispatchPopupEvent(GuideEventType::UiOpen, assetName);
}
void UIManager::DispatchPopupCloseEvent(std::string_view assetName)
{
	DispatchPopupEvent(GuideEventType::UiClose, assetName);
}
void UIManager::DispatchPopupCloseEvent(const Component &component)
{
	DispatchPopupCloseEvent(ComponentClass::Of(component).name);
}

Routine UIManager::WaitForGuidePopupClose(SceneType sceneType)
{
	do
		co_await TavroGameHelper::WaitForOneHalfSecond;
	while(FindModal("GuideViewPopup", sceneType, UILayer::TopModalLayer, true));
}

// Questions and notices

template <class T> Ref<T> UIManager::OpenBox(std::string_view operation, std::initializer_list<std::string_view> words)
{
	Ref<T> box = OpenPopup<T>(UILayer::TopModalLayer);
	if(!box) {
		std::string line = "Failed to " + std::string(operation) + " : ";
		for(std::string_view word : words)
			line += std::string(&word == words.begin() ? "" : " / ") + std::string(word);
		TavroLog::LogError(line);
	}
	return box;
}

Ref<MessagePopup> UIManager::ShowMessageBox(const std::string &title, const std::string &message, MessagePopupCallback handler,
                                            bool forceToAnswer)
{
	Ref<MessagePopup> box = OpenBox<MessagePopup>("ShowMessageBox", {title, message});
	box.If([&](MessagePopup &popup) { popup.InvalidateDual(title, "", message, std::move(handler), forceToAnswer); });
	return box;
}

Ref<MessagePopup> UIManager::ShowMessageBoxWithLangKey(Key titleKey, Key messageKey, MessagePopupCallback handler,
                                                       bool forceToAnswer)
{
	Ref<MessagePopup> box = OpenBox<MessagePopup>("ShowMessageBoxWithLangKey", {titleKey.Text, messageKey.Text});
	box.If([&](MessagePopup &popup) {
		popup.InvalidateDual(TextDataManager::GetText(titleKey), "", TextDataManager::GetText(messageKey), std::move(handler),
		                     forceToAnswer);
	});
	return box;
}

Ref<MessagePopup> UIManager::ShowRetryPopup(const std::string &title, const std::string &message, MessagePopupCallback handler,
                                            bool forceToAnswer)
{
	Ref<MessagePopup> box = ShowMessageBox(title, message, std::move(handler), forceToAnswer);
	box.If([](MessagePopup &popup) { popup.SetDualButtonLabelKey(1, "lang.network.reconnect"); });
	return box;
}

void UIManager::ShowMessagePopup(const std::string &title, const std::string &message, const std::string &warning,
                                 MessagePopupCallback handler, bool forceToAnswer)
{
	OpenBox<MessagePopup>("ShowDialogPopup", {title, message, warning}).If([&](MessagePopup &popup) {
		popup.InvalidateWarningDual(title, message, warning, std::move(handler), forceToAnswer);
	});
}

void UIManager::ShowDialogPopup(const std::string &title, const std::string &message, MessagePopupCallback handler,
                                bool forceToAnswer)
{
	OpenBox<MessagePopup>("ShowDialogPopup", {title, message}).If([&](MessagePopup &popup) {
		popup.InvalidateSingle(title, "", message, std::move(handler), forceToAnswer);
	});
}

void UIManager::ShowDialogPopup(const std::string &title, const std::string &message, const std::string &warning,
                                MessagePopupCallback handler, bool forceToAnswer)
{
	OpenBox<MessagePopup>("ShowDialogPopup", {title, message, warning}).If([&](MessagePopup &popup) {
		popup.InvalidateWarning(title, "", message, warning, std::move(handler), forceToAnswer);
	});
}

void UIManager::ShowDialogPopupWithLangKey(Key titleKey, Key messageKey, MessagePopupCallback handler, bool forceToAnswer)
{
	OpenBox<MessagePopup>("ShowDialogPopupWithLangKey", {titleKey.Text, messageKey.Text}).If([&](MessagePopup &popup) {
		popup.InvalidateSingle(TextDataManager::GetText(titleKey), "", TextDataManager::GetText(messageKey), std::move(handler),
		                       forceToAnswer);
	});
}

void UIManager::ShowCurrencyMessagePopup(const std::string &title, const PriceList &currencies, const std::string &message,
                                         MessagePopupCallback handler, bool forceToAnswer)
{
	OpenBox<CurrencyMessagePopup>("ShowMessagePopup", {title, message}).If([&](CurrencyMessagePopup &popup) {
		popup.InvalidateCurrencyDual(title, currencies, message, std::move(handler), forceToAnswer);
	});
}

void UIManager::ShowSlotMessageBox(const std::string &title, const PriceList &currencies, const std::string &message,
                                   const std::shared_ptr<GenericItemData> &slotData, MessagePopupCallback handler)
{
	OpenBox<SlotMessagePopup>("ShowSlotMessageBox", {title, message}).If([&](SlotMessagePopup &popup) {
		popup.InvalidateDual(title, "", &currencies, message, slotData, std::move(handler));
	});
}

void UIManager::ShowSlotDialogBox(const std::string &title, const PriceList &currencies, const std::string &message,
                                  const std::shared_ptr<GenericItemData> &slotData, MessagePopupCallback handler)
{
	OpenBox<SlotMessagePopup>("ShowSlotDialogBox", {title}).If([&](SlotMessagePopup &popup) {
		popup.InvalidateSingle(title, "", &currencies, message, slotData, std::move(handler));
	});
}

void UIManager::ShowNoteWritePopup(const std::string &characterId)
{
	OpenPopup<NoteWritePopup>().If([&](NoteWritePopup &popup) { popup.Invalidate(characterId, {}); });
}

void UIManager::ShowHelpPopup(const std::string &title, const std::string &message, const std::string &warning)
{
	OpenBox<HelpMessagePopup>("HelpMessagePopup", {title, message}).If([&](HelpMessagePopup &popup) {
		popup.Invalidate(title, message, warning);
	});
}

void UIManager::ShowExitPopup()
{
	ShowMessageBox(TextDataManager::GetText("lang.common.info.name", "Alerts"),
	               TextDataManager::GetText("lang.common.desc.exit.popup", "Are you sure you want to quit the game?"),
	               [](MessagePopupResult result) {
		               if(result == MessagePopupResult::Yes)
			               Device::Get().Quit();
	               });
}

// Toasts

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
		co_await TavroGameHelper::WaitForSeconds(delay);
	OpenPopup<RibbonToastPopup>().If([&](RibbonToastPopup &toast) { toast.Invalidate(message, popupType, duration); });
}

void UIManager::ShowMissionToastPopup(const std::string &missionDesc)
{
	if(!missionDesc.empty())
		ShowRibbonToastPopup(TextDataManager::GetFormattedText("lang.mission.complete", missionDesc),
		                     RibbonToastPopupType::Mission);
}

void UIManager::OpenCharacterInfoPopup(const std::shared_ptr<Protocol::UserCharacterInfo> &info)
{
	OpenPopup<UserInfoPopup>().If([&info](UserInfoPopup &popup) { popup.Invalidate(info); });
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
	_tooltip.If([](TooltipPopup &tooltip) { tooltip.Owner().SetActive(false); });
}

void UIManager::OpenGemShop()
{
	PackageShopPopup::OpenShop(false);
}

// Waiting for the server

bool UIManager::IsWaiting() const
{
	return NetworkManager::Instance().Busy || (_waitIndicator && _waitIndicator->IsActive());
}

void UIManager::HideWaitIndicator()
{
	_waitIndicator.If([](Object &indicator) { indicator.SetActive(false); });
}

void UIManager::ShowWaitIndicator(bool show)
{
	if(!show && !NetworkManager::Instance().Busy)
		HideWaitIndicator();
	if(!show || BlockWaitIndicator)
		return;
	Ref<Object> root = GetRootCanvas(UILayer::TopNetworkLayer);
	if(!root)
		return WritePlatformLog(LogChannel::Error, "Cannot Get UI root canvas");
	if(_waitIndicator)
		_waitIndicator->SetActive(true);
	else
		_waitIndicator = ResourceManager::Instance()->Instantiate("UI/Common/WaitIndicator", false, root);
	if(!_waitIndicator)
		return WritePlatformLog(LogChannel::Error, "Cannot load wait indicator asset");
	_waitIndicator->Get<WaitIndicator>().If([](WaitIndicator &indicator) { indicator.Init(); });
	_waitIndicator->PlaceLast();
}

/// "lang.error_code.er_server_error" for ER_SERVER_ERROR; a number belongs to the word before it.
static Key ErrorKey(ErrorCode errorCode)
{
	static std::string key;
	key = "lang.error_code.";
	const std::string name = NameOf(errorCode);
	for(size_t i = 0; i < name.size(); ++i)
		if(name[i] != '_' || i + 1 == name.size() || !IsDigit(name[i + 1]))
			key += ToLower(name[i]);
	return key;
}

constexpr auto Restart = [](MessagePopupResult) { SettingManager::RestartGame(); };

std::string UIManager::GetErrorText(ErrorCode errorCode)
{
	return TextDataManager::Instance().LangDataReady ? TextDataManager::GetText(ErrorKey(errorCode))
	                                                 : TextDataManager::GetStaticText("lang.error_code.er_server_error");
}

void UIManager::OnServerError(const PacketInfo &packetInfo, ErrorCode errorCode)
{
	if(!Device::Get().IsNetworkReachable) {
		StartRoutine(WaitForInternetAccess());
		return;
	}
	TavroLog::LogError("OnServerError : {0} / {1}", NameOf(errorCode), packetInfo.Api);
	ShowDialogPopup(TextDataManager::GetText("lang.common.error"), TextDataManager::GetText(ErrorKey(errorCode)), Restart, true);
}

void UIManager::OnNetworkError(const PacketInfo &packetInfo, ErrorCode errorCode)
{
	if(!Device::Get().IsNetworkReachable) {
		ConnectSceneRoot::Instance.If([](ConnectSceneRoot &overlay) { overlay.Hide(); });
		StartRoutine(WaitForInternetAccess());
		return;
	}
	TavroLog::LogError("OnNetworkError : {0} / {1}", NameOf(errorCode), packetInfo.Api);
	ShowDialogPopup(TextDataManager::GetText("lang.common.info.name"), TextDataManager::GetText(ErrorKey(errorCode)), Restart,
	                true);
}

void UIManager::OnTavroError(const PacketInfo &packetInfo, ErrorCode errorCode)
{
	using Protocol::ResponseInfo;
	TavroLog::LogError("OnTavroError : {0} / {1}", NameOf(errorCode), packetInfo.Api);
	if(errorCode == ResponseInfo::ER_NO_AUTH || errorCode == ResponseInfo::ER_AUTH_NOT_MATCH)
		OnAuthError(packetInfo, errorCode);
	else if(errorCode >= ResponseInfo::ER_FRIEND_COUNT_MAX && errorCode <= ResponseInfo::ER_FRIEND_ALREADY_REQUESTED)
		ShowToastPopup(TextDataManager::Instance().LangDataReady ? TextDataManager::GetText("lang.toast.friend.add.fail")
		                                                         : NameOf(errorCode));
	else if(errorCode >= ResponseInfo::ER_CHARACTER_DELETE_PARTY && errorCode <= ResponseInfo::ER_CHARACTER_DELETE_TIME)
		OpenPopup<CharacterDeletePopup>().If([=](CharacterDeletePopup &popup) { popup.ShowErrorPopup(errorCode); });
	else
		ShowDialogPopup(TextDataManager::GetStaticText("lang.common.info.name"), GetErrorText(errorCode), {}, true);
}

void UIManager::OnAuthError(const PacketInfo &packetInfo, ErrorCode errorCode)
{
	Ref<SystemMessagePopup> box = OpenPopup<SystemMessagePopup>(UILayer::TopModalLayer);
	if(!box)
		return TavroLog::LogError("OnAuthError - can't find a SystemMessagePopup : {0} / {1}", NameOf(errorCode), packetInfo.Api);
	box->InvalidateSingle(TextDataManager::GetStaticText("lang.common.info.name"), "", GetErrorText(errorCode), Restart, true);
}

Routine UIManager::WaitForInternetAccess()
{
	while(!Device::Get().IsNetworkReachable) {
		bool isAnswered = false;
		Ref<MessagePopup> box = OpenBox<MessagePopup>("ShowDialogPopup", {"WaitForInternetAccess"});
		if(box)
			box->InvalidateSingle(TextDataManager::GetText("lang.network.fail"), "",
			                      TextDataManager::GetText("lang.desc.network.reconnect.fail"),
			                      {this, [&isAnswered](MessagePopupResult) { isAnswered = true; }}, true);
		do
			co_await NextFixedStep();
		while(box && !isAnswered);
	}
	UserManager::Instance()->CheckCombatServerConnection();
}

// Keys and touches

void UIManager::RegisterBackKey(Tavro::HandleBackKey &handler)
{
	_backKeyList.push_back(handler);
}
void UIManager::UnregisterBackKey(Tavro::HandleBackKey &handler)
{
	std::erase(_backKeyList, Ref(handler));
}

void UIManager::HandleBackKey()
{
	// A popup that is closed now would never hear the answer that the player may have paid for.
	if(IsWaiting())
		return;
	const std::vector<Ref<ModalPopup>> top = FromTop(TopModalStack());
	for(const Ref<ModalPopup> &entry : top) {
		Ref<MessagePopup> box = entry->Owner().Get<MessagePopup>();
		if(!box)
			break;
		if(!box->IsForceToAnswer)
			return entry->HandleClose();
	}
	if(const std::vector<Ref<ModalPopup>> modal = FromTop(ModalStack()); top.empty() && !modal.empty()) {
		const Object &popup = modal[0]->Owner();
		Ref<MessagePopup> box = popup.Get<MessagePopup>();
		Ref<Tavro::HandleBackKey> handler = popup.Below<Tavro::HandleBackKey>();
		if(box && box->IsForceToAnswer)
			ShowExitView();
		else if(handler)
			handler->Invoke();
		else
			modal[0]->HandleClose();
	}
	else if(_backKeyList.empty())
		ShowExitView();
	else
		_backKeyList.back()->Invoke();
}

void UIManager::ShowTouchEffect()
{
	ShowTouchEffect(Input::Get().PointerPosition());
}

void UIManager::ShowTouchEffect(Vec2 position)
{
	if(TavroTime::UtcNowULong() - _lastTouchTimestamp < TouchEffectTimeGap)
		return;
	Ref<Object> parent = GetRootCanvas(UILayer::TopModalLayer);
	if(!parent)
		return;
	Ref<Object> effect = ResourceManager::Instance()->Instantiate(TouchEffectPath, true, parent);
	if(!effect)
		return;
	effect->SetPosition(position);
	ResourceManager::DestroyAfter(effect, 1);
	_lastTouchTimestamp = TavroTime::UtcNowULong();
}

} // namespace Tavro
