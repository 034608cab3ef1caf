#include "GameDataManager/Tables/GameDataTables.h"

#include <mutex>
#include <unordered_map>

namespace Tavro {

size_t GameDataTables::IndexOf(const google::protobuf::Descriptor *type)
{
	// Fights on several threads may be the first to ask for a type.
	static std::mutex mutex;
	static std::unordered_map<const google::protobuf::Descriptor *, size_t> indices;
	const std::lock_guard lock(mutex);
	return indices.emplace(type, indices.size()).first->second;
}

GameDataTable &GameDataTables::Make(size_t index)
{
	if(index >= _tables.size())
		_tables.resize(index + 1);
	if(!_tables[index])
		_tables[index] = std::make_unique<GameDataTable>();
	return *_tables[index];
}

size_t GameDataTables::CountRecords() const
{
	size_t count = 0;
	for(const auto &table : _tables)
		count += table ? table->Count() : 0;
	return count;
}

} // namespace Tavro
