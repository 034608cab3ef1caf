#pragma once

#include <filesystem>
#include <map>
#include <string>
#include <string_view>

namespace Tavro {

/// A key-value store of small strings on this device. It is written by `Save` and at exit, atomically: a full disk or a crash
/// leaves the former file.
class Preferences {
public:
	/// Without a file the values are kept in memory only.
	explicit Preferences(std::filesystem::path file = {});
	~Preferences();
	Preferences(const Preferences &) = delete;
	Preferences &operator=(const Preferences &) = delete;

	bool Has(std::string_view key) const { return _texts.contains(key); }
	std::string Text(std::string_view key, std::string_view otherwise = "") const;
	void SetText(std::string_view key, std::string_view text);
	void Remove(std::string_view key);
	/// False when the write failed; the values are kept, and the next save tries again.
	bool Save();

private:
	std::filesystem::path _file;
	std::map<std::string, std::string, std::less<>> _texts;
	bool _changed = false;
};

} // namespace Tavro
