#pragma once

#include <cstddef>
#include <cstdint>
#include <iterator>
#include <new>

namespace Tavro {

class CombatLogNode;

/// The memory of all log nodes of one step. A node can hang in two places of a tree and point to a parent that
/// doesn't hold it, so no node owns another: the step owns them all and frees them together. Blocks are kept for
/// the next step, and a running fight asks nobody for memory.
class NodeArena {
public:
	NodeArena() = default;
	NodeArena(const NodeArena &) = delete;
	NodeArena &operator=(const NodeArena &) = delete;
	~NodeArena();

	void *Allocate(size_t size)
	{
		size = (size + 15) & ~size_t(15);
		if(size > size_t(_end - _at))
			return AllocateInNewBlock(size);
		void *result = _at;
		_at += size;
		return result;
	}
	/// Remembers a node that lives here, to end it with the step.
	void Adopt(CombatLogNode &node);

private:
	struct Block;
	void *AllocateInNewBlock(size_t size);

	std::byte *_at = nullptr, *_end = nullptr;
	Block *_blocks = nullptr;
	CombatLogNode *_nodes = nullptr;
};

/// For std::allocate_shared of what comes and goes with every step: each thread keeps the memory for the next.
template <class T> struct StepAllocator {
	using value_type = T;

	StepAllocator() = default;
	template <class U> StepAllocator(const StepAllocator<U> &) {}
	bool operator==(const StepAllocator &) const { return true; }

	T *allocate(size_t)
	{
		if(!_kept.Count)
			return static_cast<T *>(::operator new(sizeof(T)));
		return static_cast<T *>(_kept.Memory[--_kept.Count]);
	}
	void deallocate(T *memory, size_t)
	{
		if(_kept.Count < std::size(_kept.Memory))
			_kept.Memory[_kept.Count++] = memory;
		else
			::operator delete(memory);
	}

private:
	struct Kept {
		void *Memory[16];
		size_t Count = 0;
		~Kept()
		{
			while(Count)
				::operator delete(Memory[--Count]);
		}
	};
	static inline thread_local Kept _kept;
};

} // namespace Tavro
