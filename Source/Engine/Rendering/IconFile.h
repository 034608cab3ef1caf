#pragma once

#include "Engine/Rendering/Relief.h"

#include <fstream>
#include <map>

namespace Tavro {

/// The baked icons of the game in one file. Opening it reads only the list; an icon is read when somebody sees it.
class IconFile {
public:
	/// A missing or broken file is logged, and holds no icons.
	explicit IconFile(const std::string &path);

	/// How many pixels wide it is; 0 when it isn't here.
	int SizeOf(std::string_view name) const;
	bool IsFigure(std::string_view name) const;
	Relief Read(std::string_view name) const;
	size_t Count() const { return _entries.size(); }

	static void Write(const std::string &path, const std::map<std::string, Relief> &icons);

private:
	struct Entry {
		uint32_t Offset, Length;
		uint16_t Size;
		uint8_t IsFigure, NameLength;
	};
	std::map<std::string, Entry, std::less<>> _entries;
	mutable std::ifstream _file;
};

} // namespace Tavro
