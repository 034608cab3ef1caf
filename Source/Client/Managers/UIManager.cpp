#include "UIManager.h"

#include "Client/Managers/GlobalEventManager.h"
#include "Client/Managers/GuideManager.h"
#include "Client/Managers/ResourceManager.h"
#include "Client/SceneManagement/TavroSceneManager.h"
#include "Client/UI/Input/HandleBackKey.h"
#include "Client/UI/Packages/PackageShopPopup.h"
#include "Client/UI/Popup/MessagePopup.h"
#include "Client/UI/Popup/TavroPopup.h"
#include "Client/UI/Popup/ToastPopup.h"
#include "Client/UI/Popup/TopNetworkLayer.h"
#include "Client/UI/Screens/Fill.h"
#include "Client/UI/Social/UserInfoPopup.h"
#include "Engine/Assets/SpriteAtlas.h"
#include "Engine/Time/TavroGameHelper.h"
#include "Engine/UI/Input.h"
#include "HttpConnection/NetworkManager.h"
#include "Utils/PlatformLog.h"
#include "Utils/TavroTime.h"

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

void UIManager::OnPreReload()
{
	// It lies on a canvas that stays. The end of a pending request would reach only the next manager.
	_waitIndicator.If([](Object &indicator) { indicator.DestroyNow(); });
}

static void LogInfo(const std::string &line)
{
	WritePlatformLog(LogChannel::Info, line);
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
	for(const auto &[type, other] : _uiRootInfos) {
		if(!other.UiRoot)
			continue;
		other.UiRoot->SetActive(type == sceneType);
		// A toast ends when its scene is left, and doesn't go on after a return. A cut-scene only covers the scene.
		if(type != sceneType && !currentSceneRoot->IsAssistanceScene())
			for(const Ref<ToastPopup> &toast : other.UiRoot->AllBelow<ToastPopup>(true))
				toast->ClosePopup();
	}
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
		SetActive(GetRootCanvas(UILayer(layer), sceneType), enable);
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

/// The live popups, topmost first. A copy, since popups may open and close during the loop.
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

/// Hides the scene's own screen while a popup covers it completely.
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
		modal.AwaitSight();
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

void UIManager::OpenCharacterInfoPopup(const std::shared_ptr<Protocol::UserCharacterInfo> &info)
{
	OpenPopup<UserInfoPopup>().If([&info](UserInfoPopup &popup) { popup.Invalidate(info); });
}

void UIManager::OpenGemShop()
{
	PackageShopPopup::OpenShop(false);
}

// Keys and touches

void UIManager::OnFrame(float)
{
	const Input &input = Input::Get();
	if(input.DidBackKeyGoDown())
		HandleBackKey();
	else if(input.DidPointerGoDown())
		ShowTouchEffect();
}

void UIManager::RegisterBackKey(Tavro::HandleBackKey &handler)
{
	_backKeyList.push_back(handler);
}
void UIManager::UnregisterBackKey(Tavro::HandleBackKey &handler)
{
	std::erase(_backKeyList, Ref(handler));
}

/// Like a touch, a key in its first half second was meant for the screen before. A question may be declined at once.
static bool IsUnseen(const ModalPopup &popup)
{
	const Ref<MessagePopup> box = popup.Owner().Get<MessagePopup>();
	const bool isAsking = box && box->DualButtonSection && box->DualButtonSection->IsActive();
	return !isAsking && !popup.IsSeen() && popup.Owner().IsActive();
}

void UIManager::HandleBackKey()
{
	// A popup closed now would miss an answer that the player may have paid for.
	if(IsWaiting())
		return;
	const std::vector<Ref<ModalPopup>> top = FromTop(TopModalStack());
	if(!top.empty()) {
		const Ref<MessagePopup> box = top[0]->Owner().Get<MessagePopup>();
		// What lies behind a box that wants an answer is not to be pressed.
		if(box && box->IsForceToAnswer)
			return ShowExitView();
		if(IsUnseen(*top[0]))
			return;
		if(box)
			return top[0]->HandleClose();
	}
	if(const std::vector<Ref<ModalPopup>> modal = FromTop(ModalStack()); top.empty() && !modal.empty()) {
		const Object &popup = modal[0]->Owner();
		Ref<MessagePopup> box = popup.Get<MessagePopup>();
		Ref<Tavro::HandleBackKey> handler = popup.Below<Tavro::HandleBackKey>();
		if(box && box->IsForceToAnswer)
			ShowExitView();
		else if(IsUnseen(*modal[0]))
			return;
		else if(handler)
			handler->Invoke();
		else
			modal[0]->HandleClose();
	}
	else if(_backKeyList.empty())
		ShowExitView();
	else if(const Ref<ModalPopup> popup = _backKeyList.back()->Owner().Above<ModalPopup>(); !popup || !IsUnseen(*popup))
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
