/*
 * Lets a child be dragged along its column. The row follows the finger through its Offset, while
 * its sibling index changes whenever it passes a neighbour. Each change runs the layout at once,
 * so the next comparison sees the new areas. _row is set only during a drag, and Dropped is raised
 * at the end if the index differs from the first.
 */
#include "ReorderableList.h"

#include "Engine/UI/Interface.h"

#include <utility>

namespace Tavro {

DESCRIBE(ReorderableList, Widget, IsDraggable)

static const float LIFT = 1.03f, SETTLE = .15f;

void ReorderableList::OnDisable()
{
	Refresh();
}

void ReorderableList::Refresh()
{
	// The row keeps the index it was dragged to, and Dropped is not raised.
	std::exchange(_row, nullptr).If([](Object &row) {
		row.Offset = {};
		row.Scale = {1, 1};
		row.Alpha = 1;
	});
}

bool ReorderableList::WantsDrag(const PointerEvent &event)
{
	return IsDraggable && RowAt(event.Start);
}

Ref<Object> ReorderableList::RowAt(Vec2 point) const
{
	point = Owner().ScreenTransform().Inverse() * point;
	for(const auto &child : Owner().ChildrenInPlace())
		if(Layout::IsOrdered(*child) && child->Area.Contains(point))
			return *child;
	return {};
}

void ReorderableList::OnBeginDrag(const PointerEvent &event)
{
	_row = RowAt(event.Start);
	if(!_row)
		return;
	// The row may still be settling from an earlier drop, and that tween would work against the
	// drag.
	Tween::Cancel(*_row);
	_from = _row->Index();
	// Keeps the row from jumping to the finger: held 10 above its middle, it stays 10 below the
	// pointer.
	_grip = event.Start.y - _row->Area.Center().y;
	_row->Scale = {LIFT, LIFT};
}

void ReorderableList::OnDrag(const PointerEvent &event)
{
	if(!_row)
		return;
	float middle = event.Position.y - _grip;
	_row->Offset = {0, middle - _row->Area.Center().y};
	// The row swaps with a neighbour once its middle has passed the neighbour's.
	for(int step : {-1, 1}) {
		int index = _row->Index() + step;
		Ref<Object> next = Owner().Child(index);
		while(next && !Layout::IsOrdered(*next))
			next = Owner().Child(index += step);
		// A lower index lies higher up, where y is greater.
		if(next && (step < 0 ? middle > next->Area.Center().y : middle < next->Area.Center().y))
			return MoveTo(index);
	}
}

void ReorderableList::MoveTo(int index)
{
	auto places = [this] {
		std::vector<std::pair<Ref<Object>, float>> places;
		for(const auto &child : Owner().ChildrenInPlace())
			if(Layout::IsOrdered(*child))
				places.emplace_back(*child, child->Area.y + child->Offset.y);
		return places;
	};
	// Read before the index changes: a row at y 100 that the layout moves to 210 starts with an
	// offset of -110.
	auto before = places();
	_row->SetIndex(index);
	Layout::Now(Owner());
	for(auto &[row, y] : before) {
		// Keep each row where it was on the screen, and let the others glide to their new places.
		row->Offset.y = y - row->Area.y;
		if(row != _row)
			Tween::Offset(*row, {}, SETTLE).SetEase(Ease::OutQuad);
	}
}

void ReorderableList::OnEndDrag(const PointerEvent &)
{
	// Cleared first, so that a Refresh called by a Dropped handler leaves this row to its tweens.
	Ref<Object> row = std::exchange(_row, nullptr);
	if(!row)
		return;
	Tween::Offset(*row, {}, SETTLE).SetEase(Ease::OutQuad);
	Tween::Scale(*row, 1, SETTLE);
	if(row->Index() != _from)
		Dropped(_from, row->Index());
}

/// Draws the dragged row again, on top of all others.
void ReorderableList::DrawOver(Painter &painter)
{
	_row.If([&](Object &row) { Interface::Draw(row, painter); });
}

} // namespace Tavro
