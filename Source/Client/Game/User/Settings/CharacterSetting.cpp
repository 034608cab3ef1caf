#include "CharacterSetting.h"

namespace Tavro {

const KeyValueData &CharacterSetting::Get(std::string_view key) const
{
	static const KeyValueData none;
	const auto found = std::find_if(DataList.rbegin(), DataList.rend(), [key](const auto &entry) { return entry.Key == key; });
	return key.empty() || found == DataList.rend() ? none : *found;
}

KeyValueData &CharacterSetting::Make(std::string_view key)
{
	const auto found = std::find_if(DataList.rbegin(), DataList.rend(), [key](const auto &entry) { return entry.Key == key; });
	return found == DataList.rend() ? DataList.emplace_back(KeyValueData{.Key = std::string(key), .Value = {}}) : *found;
}

} // namespace Tavro
