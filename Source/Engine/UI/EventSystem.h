#pragma once

#include "Engine/Objects/Object.h"
#include "Engine/UI/Input.h"

#include <vector>

namespace Tavro {

/// One finger on its way over the interface.
struct PointerEvent {
	int Id = 0;
	Vec2 Position, Start, Delta;
	/// What lies on top under the finger, and what lay there when it came down.
	Ref<Object> Over, Pressed;
	bool IsDragging = false;
};

/// A component that wants to know of fingers on its object, or on anything in it that has no ears of its own.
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

	/// Asked when a finger on the object has moved far enough; what says no leaves the drag to those above it.
	virtual bool WantsDrag(const PointerEvent &) { return true; }
	/// A finger came down. True: this only stopped what was still rolling, and presses nothing.
	virtual bool Catch(const PointerEvent &) { return false; }
	virtual void OnBeginDrag(const PointerEvent &) {}
	virtual void OnDrag(const PointerEvent &) {}
	virtual void OnEndDrag(const PointerEvent &) {}
	/// False leaves the wheel to those above.
	virtual bool OnWheel(float) { return false; }
};

/// Leads every touch to the one component that it is meant for. It runs once a frame before everything else, so
/// that the game sees a click in the same frame as the touch behind it. A press belongs to the object on which it
/// began. A drag takes the press away from it: a list that scrolls never presses its rows.
class EventSystem : public Facility<EventSystem> {
public:
	void Frame();

	/// Whether the first finger, or the mouse, is over anything of the interface.
	bool IsPointerOverUI() const;

	/// What was touched last and keeps the keyboard.
	Ref<Object> Selected() const { return _selected; }
	void Select(Ref<Object> object) { _selected = object; }

	/// False: the whole interface is deaf.
	bool IsEnabled = true;

private:
	struct Finger {
		PointerEvent Event;
		/// Whose press it is, whether the finger is still on it, and who is dragged.
		Ref<Object> Press, Drag;
		bool IsInside = false;
	};
	void Begin(Finger &finger);
	void Move(Finger &finger);
	void End(Finger &finger, bool canceled);
	void Leave(Finger &finger);

	std::vector<Finger> _fingers;
	Ref<Object> _selected;
};

} // namespace Tavro
