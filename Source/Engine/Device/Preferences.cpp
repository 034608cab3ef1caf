#include "Engine/Device/Preferences.h"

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
	std::error_code error;
	std::filesystem::create_directories(_file.parent_path(), error);
	const std::filesystem::path beside = _file.string() + ".new";
	std::ofstream out(beside, std::ios::binary | std::ios::trunc);
	out << json(_texts).dump(1, '\t', false, json::error_handler_t::replace) << '\n';
	out.close();
	if(out)
		std::filesystem::rename(beside, _file, error);
	if(!out || error) {
		std::filesystem::remove(beside, error);
		return false;
	}
	_changed = false;
	return true;
}

} // namespace Tavro
