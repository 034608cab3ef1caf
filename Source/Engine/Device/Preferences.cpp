#include "Engine/Device/Preferences.h"

#include "Utils/PlatformLog.h"
#include "Utils/TavroFile.h"

#include <nlohmann/json.hpp>

#include <fstream>

namespace Tavro {

using nlohmann::json;

Preferences::Preferences(std::filesystem::path file) : _file(std::move(file))
{
	std::ifstream in(_file, std::ios::binary);
	const json texts = json::parse(in, nullptr, false);
	if(texts.is_object())
		for(const auto &[key, text] : texts.items())
			if(text.is_string())
				_texts[key] = text.get<std::string>();
}

Preferences::~Preferences()
{
	Save();
}

std::string Preferences::Text(std::string_view key, std::string_view otherwise) const
{
	const auto found = _texts.find(key);
	return found == _texts.end() ? std::string(otherwise) : found->second;
}

void Preferences::SetText(std::string_view key, std::string_view text)
{
	const auto [entry, isNew] = _texts.try_emplace(std::string(key), text);
	_changed |= isNew || entry->second != text;
	entry->second = text;
}

void Preferences::Remove(std::string_view key)
{
	const auto found = _texts.find(key);
	if(found == _texts.end())
		return;
	_texts.erase(found);
	_changed = true;
}

bool Preferences::Save()
{
	if(!_changed || _file.empty())
		return true;
	try {
		std::filesystem::create_directories(_file.parent_path());
		const std::string texts = json(_texts).dump(1, '\t', false, json::error_handler_t::replace);
		TavroFile::WriteFile(_file.parent_path().string(), _file.filename().string(), texts + "\n");
	}
	catch(const std::exception &error) {
		WritePlatformLog(LogChannel::Error, std::string("The preferences were not saved: ") + error.what());
		return false;
	}
	_changed = false;
	return true;
}

} // namespace Tavro
