#pragma once

#include "Engine/UI/ScrollArea.h"

namespace Tavro {

/// A list of any length that only has objects for what is in view. Its first child is the template of a row, or of a
/// cell when it has several columns; it stays hidden, and copies of it are filled again and again as the list moves.
class RecyclingList : public ScrollArea {
public:
	void Describe(Description &d) override;
	void OnCreate() override;
	void OnLateFrame() override;
	Vec2 Measure(float width) override;
	void Arrange(Rect inside) override;

	/// Sets the number of entries and scrolls `first` to the top; without `first` the scroll position is kept.
	void Show(int count, int first = -1);
	/// Empties the list.
	void RecycleAll();
	/// Fills everything in view again.
	void Refresh();
	/// Heights, gaps or the number of columns have changed.
	void Relayout();

	int Count() const { return _count; }
	/// The row that shows an entry; absent while it is out of view.
	Ref<Object> RowOf(int index) const;
	/// `place`: where in the view it comes to rest, from 0 at the top to 1 at the bottom.
	void ScrollTo(int index, float seconds, Ease ease = Ease::InOutQuint, float place = .5f, Callback<> done = {});
	void JumpTo(int index, float place = .5f) { ScrollTo(index, 0, Ease::Linear, place); }

	/// Fills a row with an entry. Rows are reused, so it must overwrite everything that an earlier entry set.
	Callback<int, Object &> FillRow;
	/// The height of an entry's row; if unset, the template's height.
	std::function<float(int)> RowHeight;

	int Columns = 1;
	/// Between the rows, and between the cells of one.
	float Gap = 0, ColumnGap = 0;
	/// 0: as high as the template says.
	float CellHeight = 0;

protected:
	virtual void Fill(int index, Object &row) { FillRow(index, row); }
	/// Called for a visible row, with the normalized position of its centre in the view.
	virtual void Place(Object &, float) {}
	/// The row template.
	virtual Ref<Object> Template() const { return Owner().Child(0); }

private:
	struct Shown {
		int index;
		Ref<Object> row;
		/// Must be filled again.
		bool stale = false;
	};
	int LineCount() const { return (_count + Columns - 1) / Columns; }
	float HeightOf(int line) const;
	void Update();

	int _count = 0;
	/// Where each line begins, and the end of the last.
	std::vector<float> _tops;
	std::vector<Shown> _shown;
	std::vector<Ref<Object>> _spare;
	bool _updating = false;
	/// A scroll request made before the first layout.
	std::optional<std::pair<int, float>> _jump;
};

} // namespace Tavro
