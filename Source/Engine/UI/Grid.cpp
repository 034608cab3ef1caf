#include "Engine/UI/Grid.h"

#include "Engine/Objects/Object.h"

#include <algorithm>

namespace Tavro {

DESCRIBE(Grid, Widget, Columns, Gap, RowGap, CellWidth, CellHeight)

Grid::Cells Grid::Fit(float width) const
{
	Cells cells{Columns, {CellWidth, CellHeight}, {Gap, RowGap < 0 ? Gap : RowGap}};
	if(cells.columns <= 0)
		cells.columns = std::max(1, int((width + Gap) / (std::max(1.f, CellWidth) + Gap)));
	if(cells.size.x <= 0)
		cells.size.x = std::max(0.f, (width - Gap * (cells.columns - 1)) / cells.columns);
	if(cells.size.y <= 0)
		cells.size.y = cells.size.x;
	return cells;
}

Vec2 Grid::Measure(float width)
{
	Cells cells = Fit(width);
	auto &all = Owner().ChildrenInPlace();
	int count = int(std::count_if(all.begin(), all.end(), [](const auto &child) { return Layout::IsOrdered(*child); }));
	int rows = (count + cells.columns - 1) / cells.columns;
	return {cells.columns * (cells.size.x + Gap) - Gap, std::max(0.f, rows * (cells.size.y + cells.gap.y) - cells.gap.y)};
}

void Grid::Arrange(Rect in)
{
	Cells cells = Fit(in.w);
	int i = 0;
	for(const auto &child : Owner().ChildrenInPlace())
		if(Layout::IsOrdered(*child)) {
			int column = i % cells.columns, row = i / cells.columns;
			Layout::Arrange(*child, {in.x + column * (cells.size.x + cells.gap.x),
			                         in.Top() - cells.size.y - row * (cells.size.y + cells.gap.y), cells.size.x, cells.size.y});
			++i;
		}
}

} // namespace Tavro
