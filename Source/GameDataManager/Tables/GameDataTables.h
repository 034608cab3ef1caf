#pragma once

#include "GameDataManager/Tables/GameDataLang.h"
#include "GameDataManager/Tables/UidTable.h"

#include <google/protobuf/arena.h>
#include <google/protobuf/message.h>

#include <iterator>
#include <memory>

namespace Tavro {

/// The records of one type. Of duplicate uids the first wins.
using GameDataTable = UidTable<const google::protobuf::Message *>;

/// A read-only view of a table, valid while nothing is added. To sort it, copy it: std::vector(begin(), end()).
template <class T> class GameDataList {
public:
	class Iterator {
	public:
		using iterator_category = std::random_access_iterator_tag;
		using value_type = const T *;
		using difference_type = std::ptrdiff_t;
		using pointer = const value_type *;
		using reference = value_type;

		Iterator() = default;
		explicit Iterator(const GameDataTable::Entry *at) : _at(at) {}

		const T *operator*() const { return static_cast<const T *>(_at->Value); }
		const T *operator[](difference_type i) const { return *(*this + i); }
		Iterator &operator++() { return *this += 1; }
		Iterator operator++(int) { return Iterator(_at++); }
		Iterator &operator--() { return *this += -1; }
		Iterator operator--(int) { return Iterator(_at--); }
		Iterator &operator+=(difference_type n)
		{
			_at += n;
			return *this;
		}
		Iterator &operator-=(difference_type n) { return *this += -n; }
		friend Iterator operator+(Iterator i, difference_type n) { return i += n; }
		friend Iterator operator+(difference_type n, Iterator i) { return i += n; }
		friend Iterator operator-(Iterator i, difference_type n) { return i -= n; }
		friend difference_type operator-(Iterator a, Iterator b) { return a._at - b._at; }
		auto operator<=>(const Iterator &) const = default;

	private:
		const GameDataTable::Entry *_at = nullptr;
	};

	GameDataList() = default;
	explicit GameDataList(const GameDataTable &table) : _begin(table.begin()), _end(table.end()) {}

	Iterator begin() const { return _begin; }
	Iterator end() const { return _end; }
	size_t size() const { return _end - _begin; }
	bool empty() const { return _begin == _end; }
	const T *operator[](size_t i) const { return _begin[i]; }
	const T *back() const { return _end[-1]; }

private:
	Iterator _begin, _end;
};

/// The result of one load of the game data: owns the tables and their records.
class GameDataTables {
public:
	/// The table index of a record type; constant while the program runs.
	static size_t IndexOf(const google::protobuf::Descriptor *type);

	const GameDataTable *Find(size_t index) const { return index < _tables.size() ? _tables[index].get() : nullptr; }
	GameDataTable &Make(size_t index);
	bool IsEmpty() const { return _tables.empty(); }
	/// Of all tables.
	size_t CountRecords() const;

	google::protobuf::Arena &Memory() { return _memory; }
	/// The descriptions of skills and relics, ready for filling in.
	UidTable<GameDataLang> Descriptions;

private:
	google::protobuf::Arena _memory;
	std::vector<std::unique_ptr<GameDataTable>> _tables;
};

} // namespace Tavro
