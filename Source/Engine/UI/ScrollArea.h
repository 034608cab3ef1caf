#pragma once

#include "Engine/Objects/Binding.h"
#include "Engine/Time/Tween.h"
#include "Engine/UI/EventSystem.h"
#include "Engine/UI/Glide.h"
#include "Engine/UI/Widget.h"

#include <optional>

namespace Tavro {

/// A scroll view. Its content is the child without a placement of its own; that is as large as it needs to be, and no smaller
/// than the viewport.
class ScrollArea : public Widget, public DragListener {
public:
	void Describe(Description &d) override;
	void OnFrame(float) override;
	void OnDisable() override;
	Vec2 Measure(float width) override;
	bool PlacesChildren() const override { return true; }
	void Arrange(Rect inside) override;
	void PrepareContent(Painter::Scope &scope) override;
	void DrawOver(Painter &painter) override;
	bool IsSolid(Vec2 point) const override { return Owner().Area.Contains(point); }
	bool IsOpen(Vec2 point) const override { return Owner().Area.Contains(point); }

	bool WantsDrag(const PointerEvent &event) override;
	bool Catch(const PointerEvent &event) override;
	void OnBeginDrag(const PointerEvent &event) override;
	void OnDrag(const PointerEvent &event) override;
	void OnEndDrag(const PointerEvent &event) override;
	bool OnWheel(float notches) override;

	/// From 0 at the left end or at the bottom to 1 at the right end or at the top; beyond that while it is pulled past
	/// an end. Content that fits shows its top and its left end.
	Vec2 NormalizedPosition() const;
	/// Applied after the next layout, so that a list can be filled and scrolled to its end in one frame.
	void SetNormalizedPosition(Vec2 position);
	void SetVerticalPosition(float position) { SetNormalizedPosition({NormalizedPosition().x, position}); }
	void SetHorizontalPosition(float position) { SetNormalizedPosition({position, NormalizedPosition().y}); }
	/// The scroll offset to the left and up, in units.
	Vec2 Pushed() const { return {_across.Position(), _down.Position()}; }
	void SetPushed(Vec2 by);
	void GlideTo(Vec2 pushed, float seconds, Ease ease = Ease::OutCubic, Callback<> done = {});
	void Stop();

	bool Horizontal = false, Vertical = true;
	/// Scrolls without bounds, as for a map.
	bool Endless = false;
	/// False disables scrolling by touch.
	bool Interactable = true;
	/// The width of the fade at an edge that has more content behind it.
	float Fade = 0;
	/// Raised when the player scrolls, not when code does.
	BoundEvent<> Scrolled;

protected:
	/// The area within the padding, as it was last laid out.
	Rect View() const { return _view; }
	void SetView(Rect view) { _view = view; }
	/// The content has this size now.
	void SetContentSize(Vec2 size);

private:
	Rect _view;
	Glide _across, _down;
	std::optional<Vec2> _wanted;
	Tween _gliding;
};

} // namespace Tavro
