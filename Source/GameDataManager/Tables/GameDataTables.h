#pragma once

#include "GameDataManager/Tables/GameDataLang.h"
#include "Utils/Find.h"

#include <google/protobuf/arena.h>
#include <google/protobuf/message.h>

#include <cstdint>
#include <iterator>
#include <memory>
#include <unordered_map>

namespace Tavro {

/// The records of one type: in the order in which they were loaded, and by uid.
class GameDataTable {
public:
	/// False when the uid is taken: its first record stays.
	bool Add(uint64_t uid, const google::protobuf::Message &record);
	const google::protobuf::Message *Find(uint64_t uid) const
	{
		const auto *record = FindIn(_byUid, uid);
		return record ? *record : nullptr;
	}
	const std::vector<const google::protobuf::Message *> &Records() const { return _records; }

private:
	std::vector<const google::protobuf::Message *> _records;
	std::unordered_map<uint64_t, const google::protobuf::Message *> _byUid;
};

/// A table as its readers walk it. It stays valid as long as the records themselves.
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
		explicit Iterator(const google::protobuf::Message *const *at) : _at(at) {}

		const T *operator*() const { return static_cast<const T *>(*_at); }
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
		const google::protobuf::Message *const *_at = nullptr;
	};

	GameDataList() = default;
	explicit GameDataList(const GameDataTable &table) : _first(table.Records().data()), _size(table.Records().size()) {}

	Iterator begin() const { return Iterator(_first); }
	Iterator end() const { return Iterator(_first + _size); }
	size_t size() const { return _size; }
	bool empty() const { return _size == 0; }
	const T *operator[](size_t i) const { return begin()[i]; }
	const T *back() const { return (*this)[_size - 1]; }

private:
	const google::protobuf::Message *const *_first = nullptr;
	size_t _size = 0;
};

/// What one load of the game data brought: the tables, the records in them, and the memory of all that.
class GameDataTables {
public:
	/// The record type's place among the tables; the same for the whole run.
	static size_t IndexOf(const google::protobuf::Descriptor *type);

	const GameDataTable *Find(size_t index) const { return index < _tables.size() ? _tables[index].get() : nullptr; }
	GameDataTable &Make(size_t index);
	bool IsEmpty() const { return _tables.empty(); }

	google::protobuf::Arena &Memory() { return _memory; }
	/// The descriptions of skills and relics, ready for filling in.
	std::unordered_map<uint64_t, GameDataLang> Descriptions;

private:
	google::protobuf::Arena _memory;
	std::vector<std::unique_ptr<GameDataTable>> _tables;
};

} // namespace Tavro
