/*
 * Adds up the measured heights of a frame's ordered children and makes the sum, with margins and
 * gaps, the frame's height. A column on the same object supplies margins and gap first. The fit
 * then climbs from parent to parent and ends at the first one without this component.
 */
#include "FitToChildren.h"

#include "Engine/UI/Column.h"

namespace Tavro {

DESCRIBE(FitToChildren, Component, TopMargin, BottomMargin, Spacing, Invalidate)

void FitToChildren::Invalidate()
{
	Object &frame = Owner();
	frame.Get<Column>().If([&](Column &column) {
		TopMargin = frame.Padding.top;
		BottomMargin = frame.Padding.bottom;
		Spacing = column.Gap;
	});
	Layout::Need(frame);
	float width = frame.Area.w - frame.Padding.left - frame.Padding.right, total = TopMargin;
	int count = 0;
	// The gap goes before each child but the first: heights of 40 and 60, a gap of 10 and margins
	// of 5 give 120.
	for(const auto &child : frame.ChildrenInPlace())
		if(Layout::IsOrdered(*child))
			total += Layout::Measure(*child, width).y + (count++ ? Spacing : 0);
	// Set before the parent fits itself, because the parent measures this frame.
	frame.Height = total + BottomMargin;
	if(Ref<Object> parent = frame.Parent())
		parent->Get<FitToChildren>().If([](FitToChildren &around) { around.Invalidate(); });
}

} // namespace Tavro
