#pragma once

#include "Players/Veteran.h"

#include "Client/Game/User/UserManager/UserManager.h"

#include <gmock/gmock.h>

namespace Tavro {

/// A veteran who is about to `Arrive`. Whatever he meets must be without blemish.
struct VisitTest : testing::Test {
	/// With a folder for pictures, his screens are drawn.
	explicit VisitTest(std::filesystem::path pictures = {}) : Player(TAVRO_WORLD, std::move(pictures)) {}
	void TearDown() override
	{
		Player.Picture("the end");
		EXPECT_THAT(Player.Blemishes, testing::IsEmpty());
	}
	static UserManager &User() { return *UserManager::Instance(); }

	Veteran Player;
};

} // namespace Tavro
