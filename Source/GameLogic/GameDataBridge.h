#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace google::protobuf {
class Descriptor;
class Message;
} // namespace google::protobuf

namespace Tavro {

/// Where the texts about a fight get their names from: records of the game data and localized texts.
struct IGameDataBridge {
	virtual ~IGameDataBridge() = default;

	/// None when there is no such record.
	template <class T> const T *GetSpec(uint64_t uid) const { return static_cast<const T *>(FindSpec(*T::descriptor(), uid)); }
	template <class T> const T *GetSpec(std::string_view key) const
	{
		return static_cast<const T *>(FindSpec(*T::descriptor(), key));
	}
	virtual std::string GetString(std::string_view key) const = 0;

protected:
	virtual const google::protobuf::Message *FindSpec(const google::protobuf::Descriptor &type, uint64_t uid) const = 0;
	virtual const google::protobuf::Message *FindSpec(const google::protobuf::Descriptor &type, std::string_view key) const = 0;
};

} // namespace Tavro
