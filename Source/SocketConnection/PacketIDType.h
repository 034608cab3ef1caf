#pragma once

#include <cstdint>
#include <string_view>

namespace Tavro {

/// The second field of a frame: which packet it is.
struct PacketIDType {
	static constexpr int32_t SizeofEnum = 4, INVALID_PACKET_ENUM = -1;
	static constexpr std::string_view INVALID_PACKET_NAME = "InvalidPacket";

	/// The name is not looked up.
	static PacketIDType CreatePacketID(int32_t number) { return {number}; }
	static PacketIDType CreateInvalidPacketID() { return {}; }
	bool IsValid() const { return Enum != INVALID_PACKET_ENUM; }

	int32_t Enum = INVALID_PACKET_ENUM;
	std::string_view Name = INVALID_PACKET_NAME;
};

} // namespace Tavro
