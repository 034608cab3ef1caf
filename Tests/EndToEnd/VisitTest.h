#pragma once

#include "EndToEnd/Veteran.h"

#include "Client/Game/User/UserManager.h"

#include <gmock/gmock.h>

namespace Tavro {

/// A veteran who is about to `Arrive`. Whatever he meets must be without blemish.
struct VisitTest : testing::Test {
	void TearDown() override
	{
		Player.Picture("the end");
		EXPECT_THAT(Player.Blemishes, testing::IsEmpty());
	}
	static UserManager &User() { return *UserManager::Instance(); }

	Veteran Player{TAVRO_WORLD};
};

} // namespace Tavro
