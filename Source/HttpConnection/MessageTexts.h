#pragma once

#include <google/protobuf/message.h>

#include <string_view>

namespace Tavro {

/// Parses a message, replacing what is no valid UTF-8 in its texts by question marks. The Protocol Buffers library refuses a
/// whole message for one such text, and a nickname or note that a server has cut in the middle of a character must not keep a
/// player from signing in. False when the bytes are no such message.
bool ParseMendingTexts(google::protobuf::Message &message, std::string_view bytes);

} // namespace Tavro
