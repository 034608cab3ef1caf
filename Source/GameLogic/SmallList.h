/*
 * A list that keeps its first N elements inside the object and moves them all to the heap when one
 * more arrives. `data()` picks the storage in use, and the other accessors go through it. Growth
 * therefore invalidates pointers and iterators, and so does moving the object, which copies
 * because only copy operations are declared.
 */
#pragma once

#include <cstdint>
#include <cstring>
#include <initializer_list>
#include <memory>
#include <utility>

namespace Tavro {

/// A vector that allocates memory only for more than N elements.
template <class T, uint32_t N> class SmallList {
public:
	SmallList() = default;
	SmallList(std::initializer_list<T> list)
	{
		for(const T &one : list)
			push_back(one);
	}
	SmallList(const SmallList &other) { *this = other; }
	SmallList &operator=(const SmallList &other)
	{
		if(this != &other) {
			clear();
			for(const T &one : other)
				push_back(one);
		}
		return *this;
	}

	// Takes a copy, so an element of this same list can be pushed even when the list grows.
	void push_back(T value)
	{
		if(_size == _capacity) {
			auto more = std::make_unique<T[]>(_capacity * 2);
			// Has to run before `_more` is replaced, because `begin()` still leads to the old
			// storage. With N = 12 the capacity goes from 12 to 24, then 48.
			std::move(begin(), end(), more.get());
			_more = std::move(more);
			_capacity *= 2;
		}
		data()[_size++] = std::move(value);
	}
	void erase(const T *at)
	{
		// Closes the gap and keeps the order; `at` must point to an existing element. The freed
		// last slot is reset so that it holds on to nothing.
		std::move(const_cast<T *>(at) + 1, end(), const_cast<T *>(at));
		data()[--_size] = T{};
	}
	void clear()
	{
		// Resets the elements but keeps the heap block for reuse.
		for(T &one : *this)
			one = T{};
		_size = 0;
	}
	uint32_t size() const { return _size; }
	bool empty() const { return !_size; }
	T *data() { return _more ? _more.get() : _own; }
	const T *data() const { return _more ? _more.get() : _own; }
	T *begin() { return data(); }
	T *end() { return data() + _size; }
	const T *begin() const { return data(); }
	const T *end() const { return data() + _size; }
	T &operator[](uint32_t i) { return data()[i]; }
	const T &operator[](uint32_t i) const { return data()[i]; }

private:
	T _own[N]{};
	std::unique_ptr<T[]> _more;
	uint32_t _size = 0, _capacity = N;
};

} // namespace Tavro
