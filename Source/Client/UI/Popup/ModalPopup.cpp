#include "ModalPopup.h"

#include "Client/Managers/ResourceManager.h"
#include "Client/Managers/UIManager.h"
#include "Client/SceneManagement/TavroSceneManager.h"
#include "Engine/Animation/Animator.h"
#include "Engine/Rendering/Drawing.h"
#include "Engine/Time/GameTime.h"
#include "Engine/Time/Tween.h"
#include "Engine/UI/CanvasGroup.h"
#include "Engine/UI/Image.h"
#include "Utils/PlatformLog.h"

namespace Tavro {

DESCRIBE(ModalPopup, Component, FullCover, UseHandleClose, HandleClose, ShowFinished)

/// The popup's first child, when that is an image in the theme's colour "dim".
static Ref<Image> FindBackdrop(const Object &popup)
{
	const Ref<Image> image = popup.ChildCount() ? popup.Child(0)->Get<Image>() : nullptr;
	Color dim;
	ReadValue(dim, "dim");
	return image && image->Tint == dim ? image : nullptr;
}

void ModalPopup::Open(UILayer layer, Tavro::SceneType sceneType)
{
	Layer = layer;
	SceneType = sceneType == Tavro::SceneType::None ? TavroSceneManager::Instance().CurrentSceneType : sceneType;
	UIManager::Instance().If([this](UIManager &ui) { ui.PopupOpen(*this); });
	AwaitSight();
	Drawing::Get().Painter.AwaitWords();
	if(HasClip("show"))
		return;
	if(!FullCover) {
		Owner().Scale = {.92f, .92f};
		Owner().Alpha = 0;
		Tween::Scale(Owner(), 1, ShowTime).SetEase(Ease::OutBack);
		Tween::Alpha(Owner(), 1, ShowTime / 2);
	}
	Tween::Call(Owner(), ShowTime, {this, [this] { ShowFinished(); }});
}

void ModalPopup::AwaitSight()
{
	CanvasGroup::AwaitSight(Owner());
}

bool ModalPopup::IsSeen() const
{
	return Owner().Require<CanvasGroup>().IsSeen();
}

void ModalPopup::ShowFinished()
{
	if(_isHiding)
		return;
	_isTop = true;
	OnShow();
}

void ModalPopup::Hide()
{
	if(_isHiding)
		return;
	_isHiding = true;
	// Whoever still waits to ask the server would pay for what nobody sees.
	for(const Ref<Component> &part : Owner().AllBelow<Component>())
		part->StopRoutines();
	// A second tap must not buy a second time.
	Owner().Require<CanvasGroup>().Interactable = false;
	if(HasClip("hide")) {
		Owner().Get<Animator>()->SetBool("hide", true);
		_hideEnd = GameTime::Now + LongestHideTime;
		return InvokeRepeating(&ModalPopup::WaitForClip, 0, GameTime::FixedStep);
	}
	Tween::Cancel(Owner());
	// Invisible, the backdrop still keeps a second tap from the screen below.
	FindBackdrop(Owner()).If([](Image &backdrop) { backdrop.Color.a = 0; });
	Tween::Alpha(Owner(), 0, HideTime);
	Tween::Scale(Owner(), .5f, HideTime).SetEase(Ease::InQuad);
	Tween::Call(Owner(), HideTime, {this, [this] { FinishHide(); }});
}

bool ModalPopup::HasClip(const char *name) const
{
	Ref<Animator> animator = Owner().Get<Animator>();
	return animator && animator->HasParameter(name);
}

void ModalPopup::WaitForClip()
{
	const Animator &animator = *Owner().Get<Animator>();
	if(Owner().IsActive() && !(animator.State() == "hide" && animator.StateTime() >= 1) && GameTime::IsBefore(_hideEnd))
		return;
	CancelInvoke(&ModalPopup::WaitForClip);
	FinishHide();
}

void ModalPopup::FinishHide()
{
	TavroType::FunctionNoParam finish{this, [this] { HideFinished(); }};
	if(OnHide.IsEmpty())
		finish();
	else
		OnHide(finish);
}

void ModalPopup::HideFinished()
{
	if(_isFinished)
		return;
	_isFinished = _isHiding = true;
	UIManager::Instance().If([this](UIManager &ui) { ui.PopupClosed(*this); });
	WritePlatformLog(LogChannel::Info, "ModalPopup Closed " + Owner().Name);
	OnClosed(*this);
	ResourceManager::Destroy(Owner());
}

void ModalPopup::PopToTop()
{
	_wasActive = false;
	Owner().SetActive(true);
	_isTop = true;
	OnPopToTop();
}

void ModalPopup::HideOut(bool hide)
{
	if(!hide && std::exchange(_wasActive, false))
		Owner().SetActive(true);
	else if(hide && Owner().IsActiveSelf()) {
		_wasActive = true;
		Owner().SetActive(false);
	}
}

void ModalPopup::OnDisable()
{
	// A scene that is left takes its popups with it, and brings them back.
	if(_isTop && !_isHiding && !Owner().IsActiveSelf() && UIManager::IsLoaded())
		UIManager::Instance()->OnModalPopupDisabled(*this);
}

void ModalPopup::OnDestroy()
{
	if(!_isFinished && UIManager::IsLoaded())
		UIManager::Instance().If([this](UIManager &ui) { ui.PopupClosed(*this); });
}

} // namespace Tavro
