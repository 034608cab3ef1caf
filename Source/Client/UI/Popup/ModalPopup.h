#pragma once

#include "Client/SceneManagement/SceneType.h"
#include "Client/UI/Popup/UILayer.h"
#include "Engine/UI/Button.h"
#include "Utils/TavroType.h"

namespace Tavro {

/// Makes its object a popup: it takes its place on a stack of the interface, keeps the finger off what lies behind it,
/// and goes as it came. What the popup shows is the business of the component beside it.
class ModalPopup : public Component {
public:
	void Describe(Description &d) override;

	void Open(UILayer layer, SceneType sceneType = SceneType::None);
	/// For the player's wish, which a popup can refuse.
	void HandleClose()
	{
		if(UseHandleClose)
			Hide();
	}
	void Close() { Hide(); }
	/// Takes no more touches, and is gone when its way out has ended.
	void Hide();
	/// What a clip calls at the end of the way in.
	void ShowFinished();
	/// Gone at once. A second time does nothing.
	void HideFinished();

	/// Another one lies on it now; it is the uppermost again.
	void PushDown() { _isTop = false; }
	void PopToTop();
	/// A popup that covers the whole screen switches off those below it.
	void HideOut(bool hide);

	bool Top() const { return _isTop; }
	bool IsClosing() const { return _hidingAnimation; }

	void OnCreate() override;
	void OnDisable() override;
	void OnDestroy() override;

	/// It covers the whole screen.
	bool FullCover = false;
	/// The dark behind the popup.
	Ref<Button> Background;
	bool EnableBackgroundTouch = true;
	/// Whether the player can close it without giving an answer.
	bool UseHandleClose = true;

	/// The way in has ended; the way out has ended, and whoever hears of it says when to go on.
	Event<> OnShow;
	Event<const TavroType::FunctionNoParam &> OnHide;
	Event<ModalPopup &> OnClosed;
	TavroType::FunctionNoParam OnPopToTop;
	/// Its place in its stack when it was opened.
	int ModalIndex = 0;

private:
	void FinishHide();

	UILayer _layer = UILayer::ModalLayer;
	SceneType _sceneType = SceneType::None;
	bool _isTop = false, _hidingAnimation = false, _destroyed = false, _activeInStack = false;
};

} // namespace Tavro
