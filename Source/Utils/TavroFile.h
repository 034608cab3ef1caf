#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace Tavro {

/// Reads and writes whole files. Bytes are passed as std::string.
class TavroFile {
public:
	/// The writable data folder. Set by the device at start-up, or by a test.
	static inline std::string DataFolder = ".";
	/// The read-only files that came with the program.
	static inline std::string StreamingPath = "Content";

	/// Empty when there is no such file.
	static std::optional<std::string> ReadFile(std::string_view path, std::string_view filename);
	/// Reads and decrypts a local file; one that cannot be decrypted is returned as it is.
	static std::optional<std::string> ReadEncryptedFile(std::string_view path, std::string_view filename);
	/// Replaces the file atomically, since a phone may kill the program at any moment. Throws std::system_error on failure.
	static void WriteFile(std::string_view path, std::string_view filename, std::string_view data);

	template <class T> static T Clone(const T &source) { return source; }
};

} // namespace Tavro
