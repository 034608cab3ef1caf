#pragma once

#include <cstddef>
#include <cstdint>
#include <iterator>
#include <new>

namespace Tavro {

class CombatLogNode;

/// The memory of all log nodes of one step. A node can be in two places of the tree, and its parent need not have it as a child,
/// so no node owns another: the step owns them all and frees them together. Each thread reuses freed blocks for its next steps,
/// so a running fight allocates no memory from the system.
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
	/// Registers a node that was made in this memory, so that its destructor runs with the step's.
	void Adopt(CombatLogNode &node);

private:
	struct Block;
	void *AllocateInNewBlock(size_t size);

	std::byte *_at = nullptr, *_end = nullptr;
	Block *_blocks = nullptr;
	CombatLogNode *_nodes = nullptr;
};

/// An allocator for std::allocate_shared of objects that exist once for each step: each thread keeps their memory for the next
/// ones.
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
