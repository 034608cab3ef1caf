/*
 * Reads a JSON list of files and reports failures as an empty result rather than an exception.
 */
#include "GameDataManager/Tables/GameDataListFile.h"

#include "Utils/TavroFile.h"

#include <nlohmann/json.hpp>

namespace Tavro {

std::optional<GameDataListFile> GameDataListFile::LoadFromFile(std::string_view folder, std::string_view filename)
{
	const auto text = TavroFile::ReadFile(folder, filename);
	return text ? CreateFromJson(*text) : std::nullopt;
}

std::optional<GameDataListFile> GameDataListFile::CreateFromJson(std::string_view text)
{
	using Names = std::vector<std::string>;
	// With exceptions off, broken JSON yields a discarded value, which the object test rejects.
	const auto json = nlohmann::json::parse(text, nullptr, false);
	if(!json.is_object())
		return std::nullopt;
	// A missing key takes its default, but one of the wrong type makes `value` throw.
	try {
		return GameDataListFile{json.value("revision", 0u), json.value("file_list", Names()), json.value("file_size", Names()),
		                        json.value("checksum", Names())};
	}
	catch(const nlohmann::json::exception &) {
		return std::nullopt;
	}
}

} // namespace Tavro
