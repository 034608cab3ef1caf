#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace Tavro {

/// The list of a revision's files, in the order in which they are loaded. Sizes and checksums have the same index as their file;
/// a list may lack them.
struct GameDataListFile {
	uint32_t Revision = 0;
	std::vector<std::string> FileList, FileSize, Checksum;

	/// Nothing when the file is missing or isn't such a list.
	static std::optional<GameDataListFile> LoadFromFile(std::string_view folder, std::string_view filename);
	static std::optional<GameDataListFile> CreateFromJson(std::string_view json);
};

} // namespace Tavro
