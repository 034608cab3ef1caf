#pragma once

#include "Engine/UI/Widget.h"

namespace Tavro {

/// Places its children in equal cells, row by row.
class Grid : public Widget {
public:
	void Describe(Description &d) override;
	Vec2 Measure(float width) override;
	bool PlacesChildren() const override { return true; }
	void Arrange(Rect inside) override;

	/// 0: as many as fit with `CellWidth`.
	int Columns = 4;
	/// The gaps between cells; a negative `RowGap` means `Gap`.
	float Gap = 0, RowGap = -1;
	/// 0: the cells share the width; and are as high as they are wide.
	float CellWidth = 0, CellHeight = 0;

private:
	struct Cells {
		int columns;
		Vec2 size, gap;
	};
	Cells Fit(float width) const;
};

} // namespace Tavro
