#pragma once

#include "Engine/Objects/Binding.h"
#include "Engine/Time/Tween.h"
#include "Engine/UI/EventSystem.h"
#include "Engine/UI/Widget.h"

namespace Tavro {

/// Lets the player drag its children into another order; the others make room at once. It stands beside the column
/// that places them.
class ReorderableList : public Widget, public DragListener {
public:
	void Describe(Description &d) override;
	void OnDisable() override;
	void DrawOver(Painter &painter) override;

	bool WantsDrag(const PointerEvent &event) override;
	void OnBeginDrag(const PointerEvent &event) override;
	void OnDrag(const PointerEvent &event) override;
	void OnEndDrag(const PointerEvent &event) override;

	/// Lets go of the row under the finger: its rows are about to be replaced.
	void Refresh();

	bool IsDraggable = true;
	/// A row was taken from the first place to the second, counted among all children, hidden ones too.
	Event<int, int> Dropped;

private:
	Ref<Object> RowAt(Vec2 point) const;
	void MoveTo(int index);

	Ref<Object> _row;
	int _from = 0;
	/// Where the finger holds it.
	float _grip = 0;
};

} // namespace Tavro
