#pragma once

#include "Utils/Singleton.h"

namespace Tavro {

/// A placeholder for developers' test stages. It has no state.
class TestStageManager : public Singleton<TestStageManager> {};

} // namespace Tavro
