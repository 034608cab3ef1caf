#include "GameDataManager/Tables/GameDataTables.h"

#include <google/protobuf/descriptor.h>

namespace Tavro {

bool GameDataTable::Add(uint64_t uid, const google::protobuf::Message &record)
{
	if(!_byUid.emplace(uid, &record).second)
		return false;
	_records.push_back(&record);
	return true;
}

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
