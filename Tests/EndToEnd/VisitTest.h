#pragma once

#include "Players/Veteran.h"

#include "Client/Game/Dungeon/DungeonManager.h"
#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/Managers/RedDotManager.h"
#include "Client/Managers/UIManager.h"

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
	static DungeonManager &Fights() { return DungeonManager::Instance(); }
	static bool IsLit(RedDotTag tag)
	{
		const TagStatus *status = RedDotManager::Instance()->GetStatus(tag);
		return status && status->Check(false, 0);
	}
	/// Taps a control, and waits for the server's answer.
	void Press(const std::string &name, int place = 0)
	{
		Player.Tap(name, place);
		Player.Run(.5f);
	}
	void Press(std::initializer_list<const char *> names)
	{
		for(const char *name : names)
			Press(name);
	}
	/// Taps on until a slow answer has come, and a little longer.
	void TapImpatiently(Vec2 place)
	{
		const auto tap = [&] {
			Player.TapAtOnce(place);
			Player.Run(.15f);
		};
		do
			tap();
		while(UIManager::Instance()->IsWaiting());
		tap();
		tap();
		Player.Net.Delay = 0;
		Player.Run(2);
	}
	void WaitForWords(const std::string &words, float seconds)
	{
		Player.WaitUntil(
		    words, [&] { return Player.Words().find(words) != std::string::npos; }, seconds);
	}

	Veteran Player;
};

} // namespace Tavro
