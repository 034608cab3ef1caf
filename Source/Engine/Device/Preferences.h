#pragma once

#include <filesystem>
#include <map>
#include <string>
#include <string_view>

namespace Tavro {

/// Small texts that the game remembers on this device, by key. They reach the disk with `Save`, with the end
/// of the program at the latest, and as a whole: a full disk or a crash leaves the former file.
class Preferences {
public:
	/// Without a file they last as long as the program.
	explicit Preferences(std::filesystem::path file = {});
	~Preferences();
	Preferences(const Preferences &) = delete;
	Preferences &operator=(const Preferences &) = delete;

	bool Has(std::string_view key) const { return _texts.contains(key); }
	std::string Text(std::string_view key, std::string_view otherwise = "") const;
	void SetText(std::string_view key, std::string_view text);
	void Remove(std::string_view key);
	/// False when the disk refused; the texts stay, and the next save tries again.
	bool Save();

private:
	std::filesystem::path _file;
	std::map<std::string, std::string, std::less<>> _texts;
	bool _changed = false;
};

} // namespace Tavro
