#pragma once

#include "Utils/EnumNames.h"
#include "Utils/TavroType.h"

namespace Tavro {

/// What a player answers to a message box: its one button, or one of two. The close button counts as no.
NAMED_ENUM(MessagePopupResult, Ok = 0, Yes = 1, No = 2)

using MessagePopupCallback = TavroType::FunctionParam<MessagePopupResult>;

} // namespace Tavro
