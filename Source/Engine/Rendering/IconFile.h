#pragma once

#include "Engine/Rendering/Relief.h"

#include <fstream>
#include <map>
#include <mutex>

namespace Tavro {

/// The icons of the game in one file: the drawings of all of them, and the reliefs of those that the content names.
/// Downloaded tables may name other icons: their reliefs are made when they are read. Opening the file reads only its index. Any
/// thread may read.
class IconFile {
public:
	/// A missing or broken file is logged, and holds no icons.
	explicit IconFile(const std::string &path);

	bool Has(std::string_view name) const { return _entries.contains(name); }
	/// Whether the build has made the relief; otherwise `Read` takes some milliseconds.
	bool IsBaked(std::string_view name, bool asFigure) const;
	Relief Read(std::string_view name, bool asFigure) const;

	/// One icon to be written to the file. Empty reliefs are left out.
	struct Icon {
		std::string Drawing;
		Relief Raised, Figure;
	};
	static void Write(const std::string &path, const std::map<std::string, Icon> &icons);

private:
	struct Part {
		uint32_t Offset = 0, Length = 0;
	};
	struct Entry {
		Part Drawing, Raised, Figure;
	};
	std::string Read(const Part &part) const;

	std::map<std::string, Entry, std::less<>> _entries;
	mutable std::ifstream _file;
	mutable std::mutex _reading;
};

} // namespace Tavro
