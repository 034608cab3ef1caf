/*
 * Scrolls through any number of entries with row objects for just those in view. Relayout notes in
 * _tops where each line begins, and Update, run at every late frame, uses it to find the visible
 * entries. Rows that leave go to _spare and are used again before the template is cloned; stale
 * ones are filled anew. Arrange then gives the rows their areas from the same _tops, so a change
 * of heights or columns needs Relayout first.
 */
#include "RecyclingList.h"

#include "Engine/Objects/World.h"

#include <algorithm>
#include <utility>

namespace Tavro {

DESCRIBE(RecyclingList, ScrollArea, Columns, Gap, ColumnGap, CellHeight)

void RecyclingList::OnCreate()
{
	Template().If([](Object &row) { row.SetActive(false); });
}

void RecyclingList::Show(int count, int first)
{
	_count = std::max(0, count);
	// LineCount divides by Columns, so this has to come before Relayout.
	Columns = std::max(1, Columns);
	Relayout();
	for(Shown &shown : _shown)
		shown.stale = true;
	if(first >= 0)
		JumpTo(first, 0);
	Update();
}

void RecyclingList::RecycleAll()
{
	Show(0, 0);
}

void RecyclingList::Refresh()
{
	for(Shown &shown : _shown)
		shown.stale = true;
	Update();
}

void RecyclingList::Relayout()
{
	// Three lines of 100 with a gap of 10 give 0, 110, 220, 330. The last value includes a gap
	// after the last line, which is why readers subtract Gap.
	_tops.assign(1, 0);
	for(int line = 0; line < LineCount(); ++line)
		_tops.push_back(_tops.back() + HeightOf(line) + Gap);
}

float RecyclingList::HeightOf(int line) const
{
	// Asked only for the first entry of a line, whose height then holds for all its cells.
	if(RowHeight)
		return RowHeight(line * Columns);
	if(CellHeight > 0)
		return CellHeight;
	Ref<Object> row = Template();
	return row && row->Height.kind == Length::Units ? row->Height.units + row->Margin.top + row->Margin.bottom : 100;
}

void RecyclingList::ScrollTo(int index, float seconds, Ease ease, float place, Callback<> done)
{
	if(View().h <= 0 && Owner().IsActive())
		Layout::Now(Owner());
	if(View().h <= 0) {
		// Without a height there is nowhere to scroll to yet. The next Update with an active owner
		// jumps there without gliding, while done is called right away.
		_jump = {index, place};
		return done();
	}
	int line = std::clamp(index / Columns, 0, std::max(0, LineCount() - 1));
	float height = _tops.size() > 1 ? _tops[line + 1] - Gap - _tops[line] : 0;
	// In a view of 500, a row of 100 with place 0.5 gets 200 above it. Near the ends the clamp
	// below wins over place.
	float top = _tops.empty() ? 0 : _tops[line] - (View().h - height) * place;
	float content = _tops.empty() ? 0 : _tops.back() - Gap;
	SetContentSize({View().w, content});
	GlideTo({0, std::clamp(top, 0.f, std::max(0.f, content - View().h))}, seconds, ease, std::move(done));
}

Ref<Object> RecyclingList::RowOf(int index) const
{
	auto shown = std::ranges::find(_shown, index, &Shown::index);
	return shown == _shown.end() ? Ref<Object>() : shown->row;
}

void RecyclingList::OnLateFrame()
{
	Update();
}

/// Sees to it that there is a filled row for every entry in view, and none for the others.
void RecyclingList::Update()
{
	// A row may change the list while it is filled: that waits for the next frame.
	if(_updating || !Owner().IsActive() || _tops.empty())
		return;
	_updating = true;
	if(View().h <= 0)
		Layout::Now(Owner());
	// Emptied before the call, because JumpTo stores the request again if the view still has no
	// height.
	if(auto jump = std::exchange(_jump, {}))
		JumpTo(jump->first, jump->second);
	SetContentSize({View().w, std::max(0.f, _tops.back() - Gap)});
	float top = Pushed().y, bottom = top + View().h;
	int first = int(std::ranges::upper_bound(_tops, top) - _tops.begin()) - 1;
	int last = int(std::ranges::lower_bound(_tops, bottom) - _tops.begin()) - 1;
	int from = std::max(0, first) * Columns, to = std::min(_count, (std::max(0, last) + 1) * Columns);

	std::erase_if(_shown, [&](const Shown &shown) {
		bool leaves = shown.index < from || shown.index >= to;
		if(leaves && shown.row)
			_spare.push_back(shown.row);
		return leaves || !shown.row;
	});
	// _count is read again at each step, since filling a row may have shortened the list.
	for(int index = from; index < std::min(to, _count); ++index) {
		auto shown = std::ranges::find(_shown, index, &Shown::index);
		if(shown == _shown.end()) {
			Ref<Object> row;
			while(!_spare.empty() && !row) {
				row = _spare.back();
				_spare.pop_back();
			}
			if(!row && Template())
				row = Template()->Clone();
			if(!row)
				break;
			shown = _shown.insert(_shown.end(), {index, row, true});
		}
		// Cleared before filling, so that a Refresh called from Fill marks the row for the next
		// frame.
		if(std::exchange(shown->stale, false)) {
			Ref<Object> row = shown->row;
			row->SetActive(true);
			World::Guard(*this, "a row", [&] { Fill(index, *row); });
		}
	}
	// Only now, so that a row used again above is not switched off in between.
	for(const Ref<Object> &row : _spare)
		row.If([](Object &row) { row.SetActive(false); });
	_updating = false;

	// Goes through a copy: _updating is off again, so Place may lead to another Update that
	// changes _shown.
	for(const Shown &shown : std::vector(_shown))
		if(shown.row && shown.index < _count && View().h > 0) {
			int line = shown.index / Columns;
			float middle = (_tops[line] + _tops[line + 1] - Gap) / 2;
			World::Guard(*this, "a row", [&] { Place(*shown.row, (middle - Pushed().y) / View().h); });
		}
}

Vec2 RecyclingList::Measure(float width)
{
	return {width, _tops.empty() ? 0 : std::max(0.f, _tops.back() - Gap)};
}

void RecyclingList::Arrange(Rect inside)
{
	SetView(inside);
	float width = (inside.w - ColumnGap * (Columns - 1)) / Columns;
	// After a Relayout with fewer lines, rows beyond the end remain until the next Update and must
	// not read past _tops.
	for(const Shown &shown : _shown)
		if(shown.row && shown.index / Columns + 1 < int(_tops.size())) {
			int line = shown.index / Columns;
			float height = _tops[line + 1] - Gap - _tops[line];
			Layout::Arrange(*shown.row, {inside.x + shown.index % Columns * (width + ColumnGap),
			                             inside.Top() - _tops[line] - height + Pushed().y, width, height});
		}
}

} // namespace Tavro
