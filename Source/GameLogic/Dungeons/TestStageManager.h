#pragma once

#include "Utils/Singleton.h"

namespace Tavro {

/// The place kept for stages that developers make up. It holds nothing.
class TestStageManager : public Singleton<TestStageManager> {};

} // namespace Tavro
