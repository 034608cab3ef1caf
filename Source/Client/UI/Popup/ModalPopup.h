#pragma once

#include "Client/SceneManagement/SceneType.h"
#include "Client/UI/Popup/UILayer.h"
#include "Engine/Objects/Object.h"
#include "Utils/TavroType.h"

namespace Tavro {

/// Makes its object a popup: it takes its place on a stack of the interface, comes and goes with a small movement, and
/// tells when it is gone. An animator beside it may have clips of its own for that: "show", whose end calls
/// `ShowFinished`, and "hide". What the popup shows is the business of the component beside it.
class ModalPopup : public Component {
public:
	void Describe(Description &d) override;

	void Open(UILayer layer, Tavro::SceneType sceneType = Tavro::SceneType::None);
	void Close() { Hide(); }
	/// As the player wishes, which a popup can refuse.
	void HandleClose()
	{
		if(UseHandleClose)
			Hide();
	}
	/// From now on it is deaf, and it is gone when its way out has ended.
	void Hide();
	/// The way in has ended.
	void ShowFinished();
	/// Gone at once. A second time does nothing.
	void HideFinished();

	/// Another one lies on it now; it is the uppermost again.
	void PushDown() { _isTop = false; }
	void PopToTop();
	/// One that covers the whole screen switches off those below it, and on again.
	void HideOut(bool hide);
	bool Top() const { return _isTop; }
	bool IsHiding() const { return _isHiding; }

	void OnDisable() override;
	void OnDestroy() override;

	/// It covers the whole screen.
	bool FullCover = false;
	/// False: it stays until its own code closes it.
	bool UseHandleClose = true;

	/// It has come; it has gone, and whoever hears of that says when to go on; it is closed.
	Event<> OnShow;
	Event<const TavroType::FunctionNoParam &> OnHide;
	Event<ModalPopup &> OnClosed;
	/// It is the uppermost again.
	TavroType::FunctionNoParam OnPopToTop;

	/// Where it was opened, and its place in the stack then.
	UILayer Layer = UILayer::ModalLayer;
	Tavro::SceneType SceneType = Tavro::SceneType::None;
	int ModalIndex = 0;

private:
	static constexpr float ShowTime = .16f, HideTime = .1f, LongestHideTime = 2;

	bool HasClip(const char *name) const;
	void WaitForClip();
	void FinishHide();

	double _hideEnd = 0;
	bool _isTop = false, _isHiding = false, _isFinished = false;
	/// Before it was hidden out.
	bool _wasActive = false;
};

} // namespace Tavro
