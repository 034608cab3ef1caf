#pragma once

#include "Engine/Objects/Object.h"
#include "Engine/UI/Input.h"

#include <vector>

namespace Tavro {

/// The state of one touch or mouse pointer over the UI.
struct PointerEvent {
	int Id = 0;
	Vec2 Position, Start, Delta;
	/// The topmost object under the pointer, now and when it was pressed.
	Ref<Object> Over, Pressed;
	bool IsDragging = false;
	/// It came as the rest of a double tap: it presses nothing, but may hold the same control.
	bool IsLeftOver = false;
};

/// Receives the pointer events of its object, and of descendants without a listener of their own.
class PointerListener {
public:
	virtual ~PointerListener() = default;

	virtual void OnPointerDown(const PointerEvent &) {}
	virtual void OnPointerUp(const PointerEvent &) {}
	/// Down and up on the same object, without a drag between.
	virtual void OnPointerClick(const PointerEvent &) {}
	virtual void OnPointerEnter(const PointerEvent &) {}
	/// The finger slid off, something new covers the object, or the object is switched off.
	virtual void OnPointerExit(const PointerEvent &) {}
};

/// A component that can be dragged, or that drags what is in it.
class DragListener {
public:
	virtual ~DragListener() = default;

	/// Called once the pointer has passed the drag threshold; false passes the drag on to the ancestors.
	virtual bool WantsDrag(const PointerEvent &) { return true; }
	/// Called on pointer down. Return true if the touch only stopped a fling: it then presses nothing.
	virtual bool Catch(const PointerEvent &) { return false; }
	virtual void OnBeginDrag(const PointerEvent &) {}
	virtual void OnDrag(const PointerEvent &) {}
	virtual void OnEndDrag(const PointerEvent &) {}
	/// Return false to pass the wheel event on to the ancestors.
	virtual bool OnWheel(float) { return false; }
};

/// Dispatches every touch to its target component. It runs once a frame before everything else, so that the game sees a click in
/// the same frame as the touch behind it. A press belongs to the object on which it began. A drag takes the press away from it: a
/// list that scrolls never presses its rows.
class EventSystem : public Facility<EventSystem> {
public:
	void Frame();

	/// Whether a touch at this point would reach the object: nothing covers it, and no group around it is non-interactive.
	static bool Reaches(const Object &object, Vec2 point);
	/// Whether the first finger, or the mouse, is over anything of the interface.
	bool IsPointerOverUI() const;

	/// The object with the keyboard focus.
	Ref<Object> Selected() const { return _selected; }
	void Select(Ref<Object> object) { _selected = object; }

	/// False disables all UI input.
	bool IsEnabled = true;

private:
	struct Finger {
		PointerEvent Event;
		/// The pressed object and the dragged object.
		Ref<Object> Press, Drag;
		bool IsInside = false;
	};
	void Begin(Finger &finger);
	void Press(Finger &finger, Ref<Object> control);
	void Move(Finger &finger);
	void End(Finger &finger, bool canceled);
	void Leave(Finger &finger);
	/// Whether something else lies where the last press was: its screen has closed, a request covers it, or a list has moved up.
	bool IsLastGone() const;
	/// Whether a press here would be the rest of a double tap that has already done its work.
	bool IsLeftOver(Vec2 point) const;

	std::vector<Finger> _fingers;
	/// The last press: where it was, what it pressed, the seconds since, and whether that was gone at any time since.
	Vec2 _lastPlace;
	Ref<Object> _lastPress;
	float _sinceLastPress = 0;
	bool _hasLastGone = false;
	Ref<Object> _selected;
};

} // namespace Tavro
