#pragma once

#include "Engine/Objects/Binding.h"
#include "Engine/Time/Tween.h"
#include "Engine/UI/EventSystem.h"
#include "Engine/UI/Widget.h"

namespace Tavro {

/// Lets the player reorder its children by dragging. Put it on the same object as the column that lays them out.
class ReorderableList : public Widget, public DragListener {
public:
	void Describe(Description &d) override;
	void OnDisable() override;
	void DrawOver(Painter &painter) override;

	bool WantsDrag(const PointerEvent &event) override;
	void OnBeginDrag(const PointerEvent &event) override;
	void OnDrag(const PointerEvent &event) override;
	void OnEndDrag(const PointerEvent &event) override;

	/// Cancels the current drag; call it before replacing the rows.
	void Refresh();

	bool IsDraggable = true;
	/// Raised with a row's old and new sibling index (hidden children count too).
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
