#pragma once

#include "Client/UI/Widgets/TavroView.h"
#include "Engine/Animation/Animator.h"

namespace Tavro {

class GuideCommand;

/// Darkens the screen but for one control, and points at it. It follows the control wherever that goes, and waits for one
/// that is not there yet.
class GuideHighlightSection : public TavroView {
public:
	void Describe(Description &d) override;
	void OnLateFrame() override;

	using TavroView::Invalidate;
	void Invalidate(const GuideCommand &command);
	/// Whether the highlight is visible on its control.
	bool IsOnTarget() const { return !IsHidden() && HighlightSectionTrans && HighlightSectionTrans->IsActive(); }

	/// The frame around the hole, and the finger inside.
	Ref<Object> HighlightSectionTrans, FingerTrans;
	Ref<Animator> FingerAnimator;
	Ref<Object> TouchTextGo;

private:
	/// False while the control is not on the screen.
	bool UpdatePosition();

	std::string _shortCutTag;
	/// The size of the hole; 0 for the size of the control.
	Vec2 _size;
	/// In degrees from pointing down; negative for no finger.
	float _fingerAngle = -1;
	/// Whether the command names an operation for a touch.
	bool _hasOperation = false;
};

} // namespace Tavro
