#pragma once

#include "Players/Veteran.h"

#include "Client/Game/User/UserManager/UserManager.h"

#include <gmock/gmock.h>

namespace Tavro {

/// A veteran who is about to `Arrive`. The test fails if any of the screens has a defect.
struct VisitTest : testing::Test {
	/// Screens are only drawn if there is a folder for pictures.
	explicit VisitTest(std::filesystem::path pictures = {}) : Player(PackedWorld(), std::move(pictures)) {}
	void TearDown() override
	{
		Player.Picture("the end");
		EXPECT_THAT(Player.Blemishes, testing::IsEmpty());
	}
	static UserManager &User() { return *UserManager::Instance(); }

	Veteran Player;
};

} // namespace Tavro
