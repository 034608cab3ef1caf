#pragma once

#include <functional>
#include <list>
#include <string>
#include <string_view>
#include <unordered_map>

namespace Tavro {

/// A map that iterates in insertion order. Inventories, friend lists and tie-breaks show that order to the player. Assigning to a
/// key keeps its position; references stay valid until their entry is erased.
template <class K, class V> class OrderedMap {
public:
	using value_type = std::pair<const K, V>;
	using const_iterator = typename std::list<value_type>::const_iterator;
	/// Text keys are looked up without making a string.
	using Look = std::conditional_t<std::is_same_v<K, std::string>, std::string_view, K>;

	OrderedMap() = default;
	OrderedMap(std::initializer_list<value_type> entries)
	{
		for(const auto &[key, value] : entries)
			Add(key, value);
	}
	OrderedMap(const OrderedMap &other)
	{
		for(const auto &[key, value] : other)
			Add(key, value);
	}
	OrderedMap(OrderedMap &&other) noexcept { Swap(other); }
	OrderedMap &operator=(OrderedMap other)
	{
		Swap(other);
		return *this;
	}

	/// Null when the key is missing.
	V *Find(const Look &key)
	{
		const auto found = _places.find(key);
		return found == _places.end() ? nullptr : &found->second->second;
	}
	const V *Find(const Look &key) const { return const_cast<OrderedMap *>(this)->Find(key); }
	bool Contains(const Look &key) const { return Find(key); }
	/// A missing key is appended.
	V &operator[](const Look &key)
	{
		if(V *value = Find(key))
			return *value;
		Add(K(key), V());
		return _entries.back().second;
	}
	/// False, and nothing changes, when the key is there already.
	bool Add(K key, V value)
	{
		if(Contains(key))
			return false;
		_entries.emplace_back(std::move(key), std::move(value));
		_places.emplace(_entries.back().first, std::prev(_entries.end()));
		return true;
	}
	bool Remove(const Look &key)
	{
		const auto found = _places.find(key);
		if(found == _places.end())
			return false;
		const auto entry = found->second;
		_places.erase(found);
		_entries.erase(entry);
		return true;
	}
	/// Removes every entry for which `isUnwanted(key, value)` holds.
	void RemoveIf(const std::predicate<const K &, const V &> auto &isUnwanted)
	{
		for(auto entry = _entries.begin(); entry != _entries.end();) {
			const auto next = std::next(entry);
			if(isUnwanted(entry->first, entry->second)) {
				_places.erase(entry->first);
				_entries.erase(entry);
			}
			entry = next;
		}
	}
	void Clear()
	{
		_places.clear();
		_entries.clear();
	}

	size_t Count() const { return _entries.size(); }
	bool IsEmpty() const { return _entries.empty(); }
	auto begin() { return _entries.begin(); }
	auto end() { return _entries.end(); }
	auto begin() const { return _entries.begin(); }
	auto end() const { return _entries.end(); }

private:
	void Swap(OrderedMap &other)
	{
		_entries.swap(other._entries);
		_places.swap(other._places);
	}

	std::list<value_type> _entries;
	/// A string key here is a view of the entry's own key.
	std::unordered_map<Look, typename std::list<value_type>::iterator> _places;
};

} // namespace Tavro
