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
	/// The player sees it.
	bool IsOnTarget() const { return !IsHidden() && HighlightSectionTrans && HighlightSectionTrans->IsActive(); }

	/// The frame with the hole; the finger in it.
	Ref<Object> HighlightSectionTrans, FingerTrans;
	Ref<Animator> FingerAnimator;
	Ref<Object> TouchTextGo;

private:
	/// False while there is no such control on the screen.
	bool UpdatePosition();

	std::string _shortCutTag;
	/// 0: as large as the control.
	Vec2 _size;
	/// In degrees, from pointing down; less than 0 for no finger.
	float _fingerAngle = -1;
	/// A touch does something of its own.
	bool _hasOperation = false;
};

} // namespace Tavro
