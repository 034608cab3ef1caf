#include "SettingsFile.h"

#include "Engine/Device/Device.h"
#include "Utils/PlatformLog.h"
#include "Utils/TavroFile.h"
#include "Utils/TavroSecurity.h"

namespace Tavro {

namespace {

// The bytes are wrapped in a legacy serialization frame: a header, one byte array and an end marker.
constexpr std::string_view Header("\0\1\0\0\0\xff\xff\xff\xff\1\0\0\0\0\0\0\0\x0f\1\0\0\0", 22), BytesFollow("\2", 1),
    End("\x0b", 1);

std::string Frame(std::string_view bytes)
{
	std::string frame(Header);
	for(int i = 0; i < 4; ++i)
		frame += static_cast<char>(bytes.size() >> 8 * i);
	return frame.append(BytesFollow).append(bytes).append(End);
}

std::optional<std::string> Unframe(std::string_view frame)
{
	// Nothing in the frame but the bytes can differ, so it is right when it is the one that would be written.
	const size_t rest = Header.size() + 4 + BytesFollow.size() + End.size();
	if(frame.size() < rest)
		return std::nullopt;
	std::string bytes(frame.substr(Header.size() + 4 + BytesFollow.size(), frame.size() - rest));
	return Frame(bytes) == frame ? std::optional(std::move(bytes)) : std::nullopt;
}

} // namespace

std::string SettingsPath(std::string_view id, std::string_view filename)
{
	const std::string &folder = Device::Get().DataFolder();
	if(folder.empty() || id.find_first_of("/\\:") != id.npos || id.find("..") != id.npos || id.find('\0') != id.npos)
		return {};
	return folder + "/" + (id.empty() ? "" : std::string(id) + "_") + std::string(filename);
}

std::optional<std::string> ReadSettings(const std::string &path)
{
	if(path.empty())
		return std::nullopt;
	try {
		const auto file = TavroFile::ReadFile(TavroString::PathOnly(path), TavroString::GetFilename(path));
		if(!file)
			return std::nullopt;
		// A file that cannot be decrypted is taken as plain text.
		if(const auto bytes = Unframe(*file))
			return TavroSecurity::DecryptData(*bytes, false);
		WritePlatformLog(LogChannel::Error, "Cannot load file " + path);
	}
	catch(const std::exception &error) {
		TavroLog::LogError(error);
	}
	return std::nullopt;
}

bool WriteSettings(const std::string &path, std::string_view json)
{
	if(path.empty())
		return false;
	try {
		const auto bytes = TavroSecurity::EncryptData(json);
		if(!bytes)
			throw std::runtime_error("can't encipher");
		TavroFile::WriteFile(TavroString::PathOnly(path), TavroString::GetFilename(path), Frame(*bytes));
		return true;
	}
	catch(const std::exception &error) {
		WritePlatformLog(LogChannel::Error, "Cannot write file " + path + ": " + error.what());
		return false;
	}
}

} // namespace Tavro
