#include "ModalPopup.h"

#include "Client/Managers/ResourceManager.h"
#include "Client/Managers/UIManager.h"
#include "Client/SceneManagement/TavroSceneManager.h"
#include "Engine/Time/Tween.h"
#include "Engine/UI/CanvasGroup.h"
#include "Utils/PlatformLog.h"

namespace Tavro {

DESCRIBE(ModalPopup, Component, FullCover, UseHandleClose, ShowFinished)

void ModalPopup::Open(UILayer layer, Tavro::SceneType sceneType)
{
	Layer = layer;
	SceneType = sceneType == Tavro::SceneType::None ? TavroSceneManager::Instance().CurrentSceneType : sceneType;
	UIManager::Instance().If([this](UIManager &ui) { ui.PopupOpen(*this); });
	if(!FullCover)
	{
		Owner().Scale = {.92f, .92f};
		Owner().Alpha = 0;
		Tween::Scale(Owner(), 1, ShowTime).SetEase(Ease::OutBack);
		Tween::Alpha(Owner(), 1, ShowTime / 2);
	}
	Tween::Call(Owner(), ShowTime, {this, [this] { ShowFinished(); }});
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
	// A second tap must not buy a second time.
	Owner().Require<CanvasGroup>().Interactable = false;
	Tween::Cancel(Owner());
	Tween::Alpha(Owner(), 0, HideTime);
	Tween::Scale(Owner(), .5f, HideTime).SetEase(Ease::InQuad).OnComplete({this, [this] {
		TavroType::FunctionNoParam finish{this, [this] { HideFinished(); }};
		OnHide.IsEmpty() ? finish() : OnHide(finish);
	}});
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
	else if(hide && Owner().IsActiveSelf())
	{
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
