#include "Players/Restless.h"
#include "Players/BarePlayer.h"
#include "Players/Visits/Town.h"
#include "Players/Visits/World.h"

#include "Engine/Objects/World.h"
#include "Engine/Templates/Template.h"

#include <gmock/gmock.h>

namespace Tavro {
namespace {

/// For a longer hunt: TAVRO_SEED=7 TAVRO_ROUNDS=40 test-endtoend --gtest_filter='RestlessPlayer.*'
struct RestlessPlayer : testing::Test {
	static int Setting(const char *name, int usual) { return std::getenv(name) ? std::atoi(std::getenv(name)) : usual; }

	void Fidget(int seed)
	{
		const int mistakes = Template::mistakes, failures = World::failures;
		Restless hands(Player, Setting("TAVRO_SEED", 0) * 10 + seed);
		try {
			for(int round = Setting("TAVRO_ROUNDS", 12); round > 0; --round) {
				hands.Play(80);
				hands.FindBack();
			}
		}
		catch(const AutoPlayer::Stuck &stuck) {
			ADD_FAILURE() << stuck.what() << hands.Trail();
		}
		for(const auto &[kind, fault] : hands.Faults)
			ADD_FAILURE() << fault;
		EXPECT_EQ(World::failures, failures);
		EXPECT_EQ(Template::mistakes, mistakes);
		EXPECT_THAT(std::exchange(Template::plain, {}), testing::IsEmpty());
		EXPECT_GT(hands.Tried.size(), 50u);
	}

	Veteran Player{PackedWorld()};
};

TEST_F(RestlessPlayer, AtHisDesk)
{
	Player.Arrive([&](StandIn::Hero &hero) {
		Protocol::ReqCharacterNew second;
		second.SetUid(UidOf("character.pc.", 2));
		second.SetNickname("Theodosius");
		BarePlayer account{Player.Server, Player.Server.Game.Ledger.Accounts.at(hero.State.Character().UserId()).State.Token()};
		ShowAround(Player.Server.Game.Ledger.Heroes.at(account.Ask(second).Character().Dbid()));
	});
	Fidget(1);
}

TEST_F(RestlessPlayer, OnHisPhone)
{
	Player.Phone();
	Player.Arrive([](StandIn::Hero &hero) {
		GiveRiftStones(hero);
		DoSomeMissions(hero);
		StayAway(hero, 3, 1);
	});
	Fidget(2);
}

TEST_F(RestlessPlayer, WithEmptyBags)
{
	ShowAround(BarePlayer{Player.Server}.Begin("Hilde", "Bramwell", 1 + Setting("TAVRO_SEED", 2) % 4));
	Player.Start();
	Fidget(3);
}

TEST_F(RestlessPlayer, AmongGuides)
{
	Player.Arrive([](StandIn::Hero &hero) { hero.State.MutableTutorialProcesses()->Clear(); });
	Fidget(4);
}

} // namespace
} // namespace Tavro
