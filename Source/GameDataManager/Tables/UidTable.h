#pragma once

#include <bit>
#include <cstddef>
#include <cstdint>
#include <utility>
#include <vector>

namespace Tavro {

/// A hash table by uid, for data that is filled once and read constantly. Entries are contiguous and iterate in insertion order:
/// with a hundred thousand of them, look-ups are bound by cache misses.
template <class V> class UidTable {
public:
	struct Entry {
		uint64_t Uid;
		V Value;
	};

	V *Find(uint64_t uid) { return const_cast<V *>(std::as_const(*this).Find(uid)); }
	const V *Find(uint64_t uid) const
	{
		if(_slots.empty())
			return nullptr;
		const uint32_t at = _slots[SlotOf(uid)];
		return at ? &_entries[at - 1].Value : nullptr;
	}
	/// False, and nothing changes, when the uid is taken.
	bool Add(uint64_t uid, V value)
	{
		Reserve(_entries.size() + 1);
		uint32_t &slot = _slots[SlotOf(uid)];
		if(slot)
			return false;
		_entries.push_back({uid, std::move(value)});
		slot = static_cast<uint32_t>(_entries.size());
		return true;
	}
	/// Replaces what the uid had.
	void Set(uint64_t uid, V value)
	{
		if(V *old = Find(uid))
			*old = std::move(value);
		else
			Add(uid, std::move(value));
	}
	/// Makes room for this many, so that adding them moves nothing.
	void Reserve(size_t count)
	{
		if(2 * count <= _slots.size())
			return;
		_slots.assign(std::bit_ceil(2 * count), 0);
		_entries.reserve(_slots.size() / 2);
		for(size_t i = 0; i < _entries.size(); ++i)
			_slots[SlotOf(_entries[i].Uid)] = static_cast<uint32_t>(i + 1);
	}

	size_t Count() const { return _entries.size(); }
	const Entry *begin() const { return _entries.data(); }
	const Entry *end() const { return _entries.data() + _entries.size(); }
	Entry *begin() { return _entries.data(); }
	Entry *end() { return _entries.data() + _entries.size(); }

private:
	/// The slot that holds the uid, or the free slot where it would go.
	size_t SlotOf(uint64_t uid) const
	{
		// Keys that differ in their last digit have adjacent uids: the multiplication scatters them.
		size_t slot = uid * 0x9e3779b97f4a7c15 >> (64 - std::countr_zero(_slots.size()));
		while(_slots[slot] && _entries[_slots[slot] - 1].Uid != uid)
			slot = (slot + 1) & (_slots.size() - 1);
		return slot;
	}

	std::vector<Entry> _entries;
	/// Always a power of two and at most half full; 0 is free, else the entry's place counted from 1.
	std::vector<uint32_t> _slots;
};

} // namespace Tavro
