#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace Tavro {

/// Whole files, as the data stores and settings keep them. Bytes travel as std::string.
class TavroFile {
public:
	/// Where the program may write. The device says so at the start, a test whenever it likes.
	static inline std::string DataFolder = ".";
	/// The read-only files that came with the program.
	static inline std::string StreamingPath = "Content";

	/// Nothing when there is no such file.
	static std::optional<std::string> ReadFile(std::string_view path, std::string_view filename);
	/// The same for a file in the local cipher; one that can't be deciphered is handed out as it is.
	static std::optional<std::string> ReadEncryptedFile(std::string_view path, std::string_view filename);
	/// Replaces the whole file or leaves it as it was: a phone may end the program at any moment. Throws
	/// std::system_error when it can't be written.
	static void WriteFile(std::string_view path, std::string_view filename, std::string_view data);

	template <class T> static T Clone(const T &source) { return source; }
};

} // namespace Tavro
