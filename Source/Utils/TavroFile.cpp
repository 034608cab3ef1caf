#include "Utils/TavroFile.h"

#include "Utils/TavroSecurity.h"

#include <cerrno>
#include <filesystem>
#include <fstream>
#include <system_error>

namespace Tavro {

namespace {

std::filesystem::path Join(std::string_view path, std::string_view filename)
{
	return std::string(path).append("/").append(filename);
}

[[noreturn]] void Fail(const std::filesystem::path &file)
{
	throw std::system_error(errno ? errno : EIO, std::generic_category(), file.string());
}

} // namespace

std::optional<std::string> TavroFile::ReadFile(std::string_view path, std::string_view filename)
{
	const auto file = Join(path, filename);
	if(!std::filesystem::is_regular_file(file))
		return {};
	errno = 0;
	std::ifstream in(file, std::ios::binary | std::ios::ate);
	if(!in)
		Fail(file);
	std::string data(static_cast<size_t>(in.tellg()), '\0');
	if(!in.seekg(0).read(data.data(), static_cast<std::streamsize>(data.size())))
		Fail(file);
	return data;
}

std::optional<std::string> TavroFile::ReadEncryptedFile(std::string_view path, std::string_view filename)
{
	auto data = ReadFile(path, filename);
	return data ? TavroSecurity::DecryptData(*std::move(data), false) : data;
}

void TavroFile::WriteFile(std::string_view path, std::string_view filename, std::string_view data)
{
	const auto file = Join(path, filename);
	auto beside = file;
	beside += ".new";
	errno = 0;
	std::ofstream out(beside, std::ios::binary | std::ios::trunc);
	out.write(data.data(), static_cast<std::streamsize>(data.size()));
	out.close();
	if(!out) {
		const int reason = errno;
		std::error_code ignored;
		std::filesystem::remove(beside, ignored);
		errno = reason;
		Fail(file);
	}
	std::filesystem::rename(beside, file);
}

} // namespace Tavro
