/*
 * Stacks its ordered children downwards, with y growing upwards. Arrange first subtracts fixed
 * heights and gaps from its own height, then shares the rest among the fill children or, without
 * any, shifts the stack by Side.
 */
#include "Engine/UI/Column.h"

#include "Engine/Objects/Object.h"

#include <algorithm>

namespace Tavro {

DESCRIBE(Column, Widget, Gap, Side)

Vec2 Column::Measure(float width)
{
	// Starting at -Gap cancels one gap too many: heights 10 and 20 with Gap 5 give 35.
	Vec2 need{0, -Gap};
	for(const auto &child : Owner().ChildrenInPlace())
		if(Layout::IsOrdered(*child)) {
			Vec2 size = Layout::Measure(*child, width);
			need = {std::max(need.x, size.x), need.y + size.y + Gap};
		}
	return {need.x, std::max(0.f, need.y)};
}

void Column::Arrange(Rect in)
{
	int sharing = 0;
	float rest = in.h + Gap, top = in.Top();
	for(const auto &child : Owner().ChildrenInPlace())
		if(Layout::IsOrdered(*child)) {
			rest -= Gap;
			if(child->Height.kind == Length::Fill)
				++sharing;
			else
				rest -= Layout::Measure(*child, in.w).y;
		}
	if(!sharing)
		top -= rest * Side;
	for(const auto &child : Owner().ChildrenInPlace())
		if(Layout::IsOrdered(*child)) {
			float height = child->Height.kind == Length::Fill ? std::max(0.f, rest / sharing) : Layout::Measure(*child, in.w).y;
			Layout::Arrange(*child, {in.x, top - height, in.w, height});
			top -= height + Gap;
		}
}

} // namespace Tavro
