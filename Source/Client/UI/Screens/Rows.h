#pragma once

#include "Engine/Objects/Object.h"

namespace Tavro {

/// The rows of a short list: copies of a template that stays hidden among them. Long lists are a `RecyclingList`.
///
///     _rows.Rebuild(Prefab, missions, [&](MissionElem &row, const auto &mission) { row.Invalidate(mission); });
///
/// A row may have the list rebuilt while its own handler runs.
template <class Row> class Rows {
public:
	/// One row for each entry, in place of the former ones. Each is active when it is filled.
	void Rebuild(const Ref<Row> &prefab, const auto &entries, const auto &fill, const Ref<Object> &parent = {})
	{
		Clear(prefab);
		for(const auto &entry : entries)
			if(const Ref<Row> row = Add(prefab, parent))
				fill(*row, entry);
	}
	/// Appends a row, under the template's parent unless another is given. Absent without a template.
	Ref<Row> Add(const Ref<Row> &prefab, const Ref<Object> &parent = {})
	{
		if(!prefab)
			return {};
		ObjectOf(*prefab).SetActive(false);
		const Ref<Row> row = Clone(prefab, parent.Get());
		ObjectOf(*row).SetActive(true);
		_rows.push_back(row);
		return row;
	}
	/// Destroys the rows immediately, and hides the template.
	void Clear(const Ref<Row> &prefab = {})
	{
		if(prefab)
			ObjectOf(*prefab).SetActive(false);
		for(const Ref<Row> &row : std::exchange(_rows, {}))
			if(row)
				ObjectOf(*row).DestroyNow();
	}

	auto begin() const { return _rows.begin(); }
	auto end() const { return _rows.end(); }
	size_t size() const { return _rows.size(); }
	bool empty() const { return _rows.empty(); }
	/// Absent when the index is out of range.
	Ref<Row> operator[](size_t index) const { return index < _rows.size() ? _rows[index] : Ref<Row>(); }

private:
	static Object &ObjectOf(Object &row) { return row; }
	static Object &ObjectOf(Component &row) { return row.Owner(); }

	std::vector<Ref<Row>> _rows;
};

} // namespace Tavro
