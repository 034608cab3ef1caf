/*
 * Lays out children side by side: those with a width of their own are measured first, and the
 * others share the rest equally. Measure and Arrange both get that rest from the same function, so
 * their shares agree for the same width.
 */
#include "Engine/UI/Row.h"

#include "Engine/Objects/Object.h"

#include <algorithm>

namespace Tavro {

DESCRIBE(Row, Widget, Gap, Side)

static bool Shares(const Object &child)
{
	return child.Width.kind == Length::Default || child.Width.kind == Length::Fill;
}

/// The width that is left for the children that share it.
static float Rest(const Object &row, float width, float gap, int &sharing)
{
	int count = 0;
	for(const auto &child : row.ChildrenInPlace())
		if(Layout::IsOrdered(*child)) {
			++count;
			if(Shares(*child))
				++sharing;
			else
				width -= Layout::Measure(*child, width).x;
		}
	// Of 500, a child of 180 and two gaps of 10 leave 300, or 150 for each of two that share.
	return width - gap * std::max(0, count - 1);
}

Vec2 Row::Measure(float width)
{
	int sharing = 0;
	float rest = Rest(Owner(), width, Gap, sharing);
	// Begins one gap short because every child adds one; an empty row ends at 0.
	Vec2 need{-Gap, 0};
	for(const auto &child : Owner().ChildrenInPlace())
		if(Layout::IsOrdered(*child)) {
			Vec2 size = Layout::Measure(*child, Shares(*child) ? rest / sharing : width);
			need = {need.x + size.x + Gap, std::max(need.y, size.y)};
		}
	return {std::max(0.f, need.x), need.y};
}

void Row::Arrange(Rect in)
{
	int sharing = 0;
	float rest = Rest(Owner(), in.w, Gap, sharing);
	// Sharing children use up the rest, so Side matters only without them.
	if(!sharing)
		in.x += rest * Side;
	for(const auto &child : Owner().ChildrenInPlace())
		if(Layout::IsOrdered(*child)) {
			float width = Shares(*child) ? std::max(0.f, rest / sharing) : Layout::Measure(*child, in.w).x;
			Layout::Arrange(*child, {in.x, in.y, width, in.h});
			in.x += width + Gap;
		}
}

} // namespace Tavro
