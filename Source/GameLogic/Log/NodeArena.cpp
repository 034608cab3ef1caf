#include "GameLogic/Log/NodeArena.h"

#include "GameLogic/Log/CombatLogNode.h"

#include <new>
#include <utility>

namespace Tavro {

namespace {

constexpr size_t BlockSize = 16 * 1024;
/// The largest number of free blocks that a thread keeps for its next steps.
constexpr int MostKept = 64;

} // namespace

struct NodeArena::Block {
	Block *Next;
	size_t Size;

	/// The free blocks of one thread.
	struct Free {
		Block *First = nullptr;
		int Count = 0;
		~Free()
		{
			while(First)
				::operator delete(std::exchange(First, First->Next));
		}
	};
	static thread_local Free Kept;
};
thread_local NodeArena::Block::Free NodeArena::Block::Kept;

NodeArena::~NodeArena()
{
	while(_nodes)
		std::exchange(_nodes, _nodes->_nextInArena)->~CombatLogNode();
	while(_blocks) {
		Block *block = std::exchange(_blocks, _blocks->Next);
		Block::Free &kept = Block::Kept;
		if(block->Size == BlockSize && kept.Count < MostKept) {
			block->Next = std::exchange(kept.First, block);
			++kept.Count;
		}
		else
			::operator delete(block);
	}
}

void *NodeArena::AllocateInNewBlock(size_t size)
{
	constexpr size_t header = (sizeof(Block) + 15) & ~size_t(15);
	const size_t wanted = header + size > BlockSize ? header + size : BlockSize;
	Block::Free &kept = Block::Kept;
	Block *block = nullptr;
	if(wanted == BlockSize && kept.First) {
		block = std::exchange(kept.First, kept.First->Next);
		--kept.Count;
	}
	else
		block = static_cast<Block *>(::operator new(wanted));
	block->Size = wanted;
	block->Next = std::exchange(_blocks, block);
	std::byte *start = reinterpret_cast<std::byte *>(block) + header;
	// A large node has a block of its own, and the present block stays in use.
	if(wanted > BlockSize)
		return start;
	_at = start + size;
	_end = reinterpret_cast<std::byte *>(block) + BlockSize;
	return start;
}

void NodeArena::Adopt(CombatLogNode &node)
{
	node._nextInArena = std::exchange(_nodes, &node);
}

} // namespace Tavro
