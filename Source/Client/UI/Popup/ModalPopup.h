#pragma once

#include "Client/SceneManagement/SceneType.h"
#include "Client/UI/Popup/UILayer.h"
#include "Engine/Objects/Object.h"
#include "Utils/TavroType.h"

namespace Tavro {

/// Makes its object a popup: puts it on a popup stack, animates it in and out, and raises events. An animator on the same object
/// may supply the clips: "show", whose end calls `ShowFinished`, and "hide". The content is up to another component on the
/// object.
class ModalPopup : public Component {
public:
	void Describe(Description &d) override;

	void Open(UILayer layer, Tavro::SceneType sceneType = Tavro::SceneType::None);
	void Close() { Hide(); }
	/// A close request from the player, which a popup can refuse.
	void HandleClose()
	{
		if(UseHandleClose)
			Hide();
	}
	/// Disables input and starts the hide animation; the popup is destroyed at its end.
	void Hide();
	/// Called when the show animation has ended.
	void ShowFinished();
	/// Removes the popup at once. A second call does nothing.
	void HideFinished();

	/// Called when another popup covers this one, and when it is on top again.
	void PushDown() { _isTop = false; }
	void PopToTop();
	/// Keeps touches from the popup until a person can have seen it: those were meant for the screen before it.
	void AwaitSight();
	/// Deactivates the popup while a full-screen one covers it, or activates it again.
	void HideOut(bool hide);
	bool Top() const { return _isTop; }
	bool IsHiding() const { return _isHiding; }
	/// Whether the player has had time to see it.
	bool IsSeen() const;

	void OnDisable() override;
	void OnDestroy() override;

	/// It covers the whole screen.
	bool FullCover = false;
	/// False: it stays until its own code closes it.
	bool UseHandleClose = true;

	/// Events: the popup is shown; it is hidden (the listener says when to continue); it is closed.
	Event<> OnShow;
	Event<const TavroType::FunctionNoParam &> OnHide;
	Event<ModalPopup &> OnClosed;
	/// Called when the popup is on top again.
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
	/// Whether it was active before `HideOut`.
	bool _wasActive = false;
};

} // namespace Tavro
