#include "GameDataManager/Tables/GameDataTables.h"

#include <unordered_map>

namespace Tavro {

size_t GameDataTables::IndexOf(const google::protobuf::Descriptor *type)
{
	static std::unordered_map<const google::protobuf::Descriptor *, size_t> indices;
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

} // namespace Tavro
