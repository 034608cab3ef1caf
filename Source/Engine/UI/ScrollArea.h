#pragma once

#include "Engine/Objects/Binding.h"
#include "Engine/Time/Tween.h"
#include "Engine/UI/EventSystem.h"
#include "Engine/UI/Glide.h"
#include "Engine/UI/Widget.h"

#include <optional>

namespace Tavro {

/// Shows a part of its content and lets it be pushed about. The content is the child that has no place of its own; it
/// is as large as it needs to be, and no smaller than the area.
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
	/// Holds for the content as the next layout finds it: fill a list, then send it to its end.
	void SetNormalizedPosition(Vec2 position);
	void SetVerticalPosition(float position) { SetNormalizedPosition({NormalizedPosition().x, position}); }
	void SetHorizontalPosition(float position) { SetNormalizedPosition({position, NormalizedPosition().y}); }
	/// How far the content is pushed to the left and up, in units.
	Vec2 Pushed() const { return {_across.Position(), _down.Position()}; }
	void SetPushed(Vec2 by);
	void GlideTo(Vec2 pushed, float seconds, Ease ease = Ease::OutCubic, Callback<> done = {});
	void Stop();

	bool Horizontal = false, Vertical = true;
	/// The content may be pushed anywhere: a map.
	bool Endless = false;
	/// False: it stays put, whatever the finger does.
	bool Interactable = true;
	/// So far from an edge with more behind it the content sinks into the dark.
	float Fade = 0;
	/// The player moved it; what code does is not told.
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
