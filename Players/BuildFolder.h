#pragma once

#include <filesystem>

namespace Tavro {

/// The build's folder, where this program lies in `bin`.
inline std::filesystem::path BuildFolder()
{
	return std::filesystem::read_symlink("/proc/self/exe").parent_path().parent_path();
}

/// The packed sample world: GameData and Lang.
inline std::string PackedWorld()
{
	return BuildFolder() / "world";
}

} // namespace Tavro
