/*
 * Tests the game and combat servers from the outside and through their records: requests, saved
 * players, parties, leagues, rifts, arenas and broken input. Most tests sign in through the
 * fixture, then read or change the ledger directly to reach a state that would take long to play.
 * The client's network layer is signed in as one player at a time, so each Begin switches to the
 * newest one, while combat connections made earlier stay open. Time passes just by frames and by
 * explicit jumps of the clock, which makes days of absence cheap and exact times comparable.
 */
#include "HeadlessTest.h"

#include "DevServer/Requests/Company.h"
#include "DevServer/Requests/Requests.h"
#include "GameDataManager/Tables/GameDataManager.h"
#include "GameLogic/Definitions.h"
#include "GameLogic/Log/SkillLogNodes.h"
#include "HttpConnection/WebText.h"
#include "Players/BarePlayer.h"
#include "Rules/Growth.h"
#include "Utils/TavroTime.h"

namespace Tavro {
namespace {

using namespace Protocol;
using namespace std::chrono_literals;
using ServersTest = HeadlessTest;

TEST_F(ServersTest, EveryPathIsAnswered)
{
	// Goes past the client and hands the raw text to the server. If the answer can't be decoded,
	// "x" takes its place: as a message it is a field's tag without a value, so parsing fails and
	// the test notices.
	const auto post = [&](const std::string &path, const std::string &body) {
		ResMultiItems envelope;
		EXPECT_TRUE(envelope.ParseFromString(FromWebText(Server.Serve({Server.Address() + path, body}).Body).value_or("x")))
		    << path;
		// The clock stands still between frames, so the times can be compared exactly.
		EXPECT_EQ(envelope.ResInfo().ResTimestamp(), TavroTime::UtcNowULong());
		EXPECT_TRUE(envelope.Responses().empty());
		return int(envelope.ResInfo().errorcode());
	};
	// An unknown path and an empty one get an envelope without an error.
	EXPECT_EQ(post("/api/nobody/knows", ToWebText(ReqUserExists().SerializeAsString())), 0);
	EXPECT_EQ(post("/api/", ""), 0);
	EXPECT_NE(post("/api/user/exists", "no Base64"), 0);
	// This body decodes well, but what comes out is not a message. The line above fails one step
	// earlier, at the decoding.
	EXPECT_NE(post("/api/user/exists", ToWebText("no message")), 0);
	EXPECT_EQ(post("/api/character/select", ""), ResponseInfo::ER_NO_AUTH);
	ReqCharacterSelect stolen;
	// After the second Begin the client is signed in as Corvin, so the request carries his token
	// with Ysolde's character.
	stolen.SetCharacterId(Begin("Ysolde").Character().Dbid());
	Begin("Corvin");
	Ask(stolen);
	EXPECT_EQ(Refused, ResponseInfo::ER_AUTH_NOT_MATCH);
}

TEST_F(ServersTest, ARequestThatComesAgainChangesNothing)
{
	ReqUserSignUp signUp;
	signUp.SetNickname("Ysolde");
	signUp.MutableReqInfo()->SetTransactionId("00112233445566778899AABBCCDDEEFF");
	const auto send = [&] {
		return Server.Serve({Server.Address() + "/api/user/signup", ToWebText(signUp.SerializeAsString())}).Body;
	};
	const std::string first = send();
	// A newly made answer would have a later timestamp, so equal bytes show that the first answer
	// was given again.
	DeviceClock::Advance(std::chrono::seconds(1));
	EXPECT_EQ(send(), first);
	// The same deed with an id of its own is refused: the name is taken.
	signUp.MutableReqInfo()->SetTransactionId("FF112233445566778899AABBCCDDEEFF");
	ResMultiItems refusal;
	refusal.ParseFromString(FromWebText(send()).value_or(""));
	EXPECT_NE(refusal.ResInfo().errorcode(), ResponseInfo::ER_OK);
}

TEST_F(ServersTest, NoNameLooksLikeAnothers)
{
	Begin("Hilde");
	ReqCharacterNew birth;
	birth.SetUid(UidOf("character.pc.1"));
	// The name itself, a blank after it, one before it, a wide East Asian space, and nothing but
	// blanks: each must be refused.
	for(const char *name : {"Hilde", "Hilde ", " Hilde", "Hilde\u3000", "   "}) {
		birth.SetNickname(name);
		Ask(birth);
		EXPECT_NE(Refused, ResponseInfo::ER_OK) << name;
	}
}

TEST_F(ServersTest, NoRequestIsTooStrange)
{
	const std::string id = Begin("Ysolde").Character().Dbid();
	// The messages are listed from their descriptors, so a request added to this file later is
	// tried without a change here.
	const auto *file = ReqUserExists::descriptor()->file();
	for(int i = 0; i < file->message_type_count(); ++i) {
		const auto *type = file->message_type(i);
		// Deleting the user or the character would take away what the requests after it need.
		if(!type->name().starts_with("Req") || !type->FindFieldByName("reqInfo") || type->name() == "ReqUserDelete" ||
		   type->name() == "ReqCharacterDelete")
			continue;
		// New passes ownership to the caller. The generated factory makes objects of the real
		// message classes, which the cast to RequestInfo below relies on.
		const std::unique_ptr<google::protobuf::Message> request(
		    google::protobuf::MessageFactory::generated_factory()->GetPrototype(type)->New());
		const auto &reflection = *request->GetReflection();
		static_cast<RequestInfo *>(reflection.MutableMessage(request.get(), type->FindFieldByName("reqInfo")))
		    ->SetToken(Server.Game.Ledger.Accounts.begin()->second.State.Token());
		// First only the character is set, then every number has an extreme value.
		for(const bool isWild : {false, true}) {
			// The second round fills the same message again, so the character id stays set while
			// the numbers become extreme, such as 4294967295 for 32 bits.
			for(int n = 0; n < type->field_count(); ++n) {
				const auto *field = type->field(n);
				if(field->name() == "characterId")
					reflection.SetString(request.get(), field, id);
				else if(isWild && !field->is_repeated() && field->cpp_type() == field->CPPTYPE_UINT32)
					reflection.SetUInt32(request.get(), field, UINT32_MAX);
				else if(isWild && !field->is_repeated() && field->cpp_type() == field->CPPTYPE_UINT64)
					reflection.SetUInt64(request.get(), field, UINT64_MAX);
			}
			const std::string path = HttpConnectionHandler::ApiFromPacketName(type->name());
			ResMultiItems envelope;
			ASSERT_TRUE(envelope.ParseFromString(
			    FromWebText(Server.Serve({Server.Address() + "/api" + path, ToWebText(request->SerializeAsString())}).Body)
			        .value_or("x")));
			// A refusal is a good answer here. What must not happen is an exception while the
			// request is handled.
			EXPECT_NE(envelope.ResInfo().errorcode(), ResponseInfo::ER_EXCEPTION) << path;
		}
	}
}

TEST_F(ServersTest, TheShelfHasTheWorldAndNothingElse)
{
	const auto get = [&](const std::string &path) { return Server.Serve({Server.Address() + path}); };
	const ResRevisionInfo revisions = Ask(ReqRevisionInfo(), false);
	ASSERT_FALSE(revisions.FileList().empty());
	for(const std::string &name : revisions.FileList())
		EXPECT_FALSE(Server.Serve({revisions.Path() + "/" + name}).Body.empty()) << name;
	EXPECT_EQ(get("/lang/text_file_list_ko.json").Status, 200);
	EXPECT_THAT(get("/connect/connect_dev.xml").Body, testing::HasSubstr(Server.Address()));
	// Paths that climb out of the folder, name an absolute file or stop at a folder have to look
	// the same as files that don't exist.
	for(const char *path : {"/data/../packed", "/data//etc/hostname", "/data/..", "/data/", "/packed", "/", ""})
		EXPECT_EQ(get(path).Status, 404) << path;
}

TEST_F(ServersTest, PlayersAreKept)
{
	const auto file = std::filesystem::temp_directory_path() / "tavro-players";
	// A file left by an earlier run would be loaded by Keep and bring its players along.
	std::filesystem::remove(file);
	EXPECT_TRUE(Server.Keep(file));
	const std::string id = Begin("Bramwell").Character().Dbid();
	StandIn::Invite(Server.Game.Ledger, *Server.Game.Ledger.FindHero(id), "P1");
	StandIn::Apply(Server.Game.Ledger, *Server.Game.Ledger.FindHero(id), "P2");
	ReqPackageBuy purchase;
	purchase.SetCharacterId(id);
	purchase.SetUid(UidOf("shop_gem.1"));
	purchase.SetPurchaseBypassInfo("receipt");
	Ask(purchase);
	// A second ledger reads the file as a restarted server would, while the first one stays in
	// use.
	StandIn::Ledger ledger;
	ASSERT_TRUE(ledger.Load(file));
	EXPECT_TRUE(ledger.Receipts.contains({purchase.Uid(), purchase.PurchaseBypassInfo()})) << "it would pay again";
	// This refers to the live record, so the comparison in the loop is with the stage the party
	// has just reached.
	EXPECT_EQ(ledger.FindHero(id)->State.Equips().size(), 6);
	// A party may advance while none of its players is there to report it. The clock may be set back, and the disk be full.
	const DBSchema::DBParty &party = Server.Game.Ledger.FindHero(id)->State.Party();
	// A folder of this name stands in the way of the save, as a full disk would.
	const std::filesystem::path obstacle = file.string() + ".new";
	for(const bool isFull : {false, true}) {
		StandIn::SettleStage(Server.Game, party.Dbid(), party.StageUid(), true, true);
		if(isFull)
			std::filesystem::create_directory(obstacle);
		// The first update runs with the clock an hour back, and in the second round its save
		// fails too. One minute later, with the obstacle gone, the next update must have written
		// the new stage in both cases.
		DeviceClock::Advance(-60min);
		Server.Update();
		if(isFull)
			std::filesystem::remove(obstacle);
		DeviceClock::Advance(1min);
		Server.Update();
		ASSERT_TRUE(ledger.Load(file));
		EXPECT_EQ(ledger.FindHero(id)->State.Party().StageUid(), party.StageUid());
	}
	// The same ledger has been loaded three times by now, so a count of one also shows that
	// loading replaces the old content instead of adding to it.
	EXPECT_EQ(ledger.FindHero(id)->Invites.size(), 1u);
	EXPECT_EQ(ledger.FindHero(id)->Applications.size(), 1u);
	// Tokens are not kept, so players have to sign in again after a restart.
	EXPECT_TRUE(ledger.Accounts.begin()->second.State.Token().empty());
	// A new id must not be that of a hero who came from the file.
	EXPECT_FALSE(ledger.Heroes.contains(ledger.NewId("C")));
	// With its last byte gone the file has to be rejected as a whole, not loaded in part.
	std::filesystem::resize_file(file, std::filesystem::file_size(file) - 1);
	EXPECT_FALSE(StandIn::Ledger().Load(file));
	std::filesystem::remove(file);
}

TEST_F(ServersTest, AKeptHeroFollowsAChangeOfTheWorld)
{
	const auto file = std::filesystem::temp_directory_path() / "tavro-grown";
	const std::string id = Begin("Bramwell").Character().Dbid();
	ReqAlmanacInfo book;
	book.SetCharacterId(id);
	Ask(book);
	// Claiming the rewards fills the almanac's bonus, which is one of the two values compared
	// below.
	ReqAlmanacReward claim;
	claim.SetCharacterId(id);
	claim.SetType("equipInfo");
	claim.SetRewardAll(true);
	Ask(claim);
	ResCharacterSelect &state = Server.Game.Ledger.FindHero(id)->State;
	const auto worth = [](const ResCharacterSelect &of) {
		return std::pair(of.Equips()[0].MainStat1Value(), of.AlmanacStat().STAttackPower());
	};
	// What the current tables yield is noted before the record is spoiled.
	const auto today = worth(state);
	// The stored values are falsified to look like those of an older world. Loading has to work
	// them out again, so the 1 must not survive.
	state.MutableEquips()->at(0).SetMainStat1Value(1);
	state.MutableAlmanacStat()->SetSTAttackPower(1);
	state.MutableCharacter()->SetLevel(60);
	const int feats = state.Achievements().size();
	// A missing achievement is like one that was added to the world after the save.
	state.MutableAchievements()->RemoveLast();
	ASSERT_TRUE(Server.Game.Ledger.Save(file));
	StandIn::DevServer later(PackedWorld());
	ASSERT_TRUE(later.Keep(file));
	// The players are in memory by now, so the file can go before a failed check ends the test.
	std::filesystem::remove(file);
	StandIn::Hero &hero = *later.Game.Ledger.FindHero(id);
	EXPECT_EQ(worth(hero.State), today);
	// The difference is exactly what lies between the two levels, so the hero must rise from 60 to
	// 61 and no further.
	later.Game.Gifts.AddExp(hero, GetExpBefore(61) - GetExpBefore(60));
	EXPECT_EQ(hero.State.Character().Level(), 61);
	StandIn::Context context{later.Game, later.Game.Ledger, nullptr, &hero};
	// The missing achievement comes back when the hero's day is opened, not on loading.
	StandIn::OpenDay(context);
	EXPECT_EQ(hero.State.Achievements().size(), feats);
}

TEST_F(ServersTest, AFightIsNotCaughtUpOnAfterTheMachineHasSlept)
{
	const ResCharacterSelect hero = Begin("Hilde");
	const std::string room = hero.Party().Dbid(), id = hero.Character().Dbid();
	const auto link = Join(id);
	size_t road = 0, arena = 0;
	link->OnAdventureCombatLog = {this, [&](const std::string &, const auto &come) { road += come.size(); }};
	link->OnArenaCombatLog = {this, [&](const std::string &, const std::string &, const auto &come) { arena += come.size(); }};
	// The same connection is in two rooms at once, the road and an arena, since each could handle
	// the gap in its own way.
	link->CS_JOIN_ARENA(room, id, "arena:" + id, id);
	RunUntil([&] { return road && arena; }, 5);
	// Catching up would mean 144000 steps of 300 ms for each room.
	DeviceClock::Advance(std::chrono::hours(12));
	road = arena = 0;
	// The condition is never true, so this runs for the full 6 seconds. At 300 ms a step that
	// makes 20, and the limits allow two more or fewer.
	RunUntil([] { return false; }, 6);
	for(const size_t steps : {road, arena}) {
		EXPECT_GE(steps, 18u);
		EXPECT_LE(steps, 22u);
	}
}

TEST_F(ServersTest, AFightGoesOnAfterTheClockWasSetBack)
{
	const auto link = Join(Begin("Hilde").Character().Dbid());
	DungeonState state{};
	link->OnAdventureCombatLog = {this, [&](const std::string &, const auto &steps) { state = steps.back()->DungeonState; }};
	ASSERT_TRUE(RunUntil([&] { return state == DungeonState::Win; }, 120));
	DeviceClock::Advance(std::chrono::hours(-1));
	// If the room waited for the old time to come round again, this would take an hour instead of
	// ten seconds.
	EXPECT_TRUE(RunUntil([&] { return state == DungeonState::Exploration; }, 10));
}

TEST_F(ServersTest, MembersOfAPartyFightTogether)
{
	const ResCharacterSelect host = Begin("Hilde");
	const auto first = Join(host.Character().Dbid());
	// What the first member is told is noted in one list, so that the order of the different
	// messages can be checked as well.
	std::vector<std::string> heard;
	first->OnUpdatePartyMember = {this, [&](const std::string &) { heard.push_back("member"); }};
	first->OnUpdatePartyMemberStatus = {
	    this, [&](const std::string &, const PartyMemberStatus &status) { heard.push_back(status.CharacterId); }};
	first->OnRecvChattingMessage = {
	    this, [&](const ChattingMessage &message) { heard.push_back(message.Nickname + ": " + message.Message); }};

	const std::string guest = Begin("Corvin").Character().Dbid();
	ReqPartyJoin join;
	join.SetCharacterId(guest);
	join.SetPartyId(host.Party().Dbid());
	const ResPartyJoin party = Ask(join);
	EXPECT_EQ(party.MemberInfo().size(), 2);
	EXPECT_EQ(party.CombatServerInfo().RoomId(), host.Party().Dbid());
	// Joining the party by request caused the "member" entry; this connection causes the one with
	// the guest's id.
	const auto second = Join(guest);
	second->CS_SEND_CHATTING_MESSAGE(ChattingType::Party, "안녕");
	EXPECT_TRUE(RunUntil([&] { return heard.size() >= 3; }, 5));
	EXPECT_THAT(heard, testing::ElementsAre("member", guest, "Corvin: 안녕"));
	// Both take part in the fight from the next stage on.
	size_t members = 0;
	second->OnAdventureCombatLog = {this, [&](const std::string &, const LogNodes &steps) {
		                                // Counted anew for each batch, from its last step. Units
		                                // without a database id belong to no player and are left
		                                // out.
		                                members = 0;
		                                for(const SharedCharacter &unit : steps.back()->SharedInstance->SharedCharacters)
			                                members += !unit.dbId.empty();
	                                }};
	EXPECT_TRUE(RunUntil([&] { return members == 2; }, 120));

	// The preset names the host's character, so it depends on the party. It must still be there
	// when the guest comes back.
	ReqPresetNew preset;
	preset.SetCharacterId(guest);
	preset.MutableCharacterSkillRelicSet()->SetCharacterId(host.Character().Dbid());
	Ask(preset);
	ReqPartyLeave leave;
	leave.SetCharacterId(guest);
	EXPECT_EQ(Ask(leave).MemberInfo().size(), 1);
	EXPECT_EQ(Server.Game.Ledger.PartyOf(*Server.Game.Ledger.FindHero(host.Character().Dbid())).size(), 1u);
	EXPECT_EQ(Ask(join).CharacterPresets().size(), 1) << "the client has forgotten it";
}

TEST_F(ServersTest, WhoLeavesAPartyIsWhereHeWouldBeWithoutIt)
{
	const ResCharacterSelect host = Begin("Hilde");
	// The host opens a mine before the guest arrives, so there is something of the party's that
	// the guest gains and loses again.
	ReqInstanceCloseAndOpen open;
	open.SetCharacterId(host.Character().Dbid());
	open.SetChapterUid(UidOf("chapter.1"));
	open.set_instancedungeontype(GameData::DCT_Mine);
	Ask(open);
	const std::string guest = Begin("Corvin").Character().Dbid();
	const uint64_t farthest = GameDataManager::GetDataList<GameData::AdventureStageInfoSpec>().back()->Uid();
	ResCharacterSelect &corvin = Server.Game.Ledger.FindHero(guest)->State;
	// The guest's own progress is far ahead of the host's. After leaving he must stand there, and
	// not at the stage of the party.
	corvin.MutableAdventure()->SetMaxStageUid(farthest);
	// A weaker one would lose there.
	corvin.MutableCharacter()->SetLevel(200);
	ReqPartyJoin join;
	join.SetCharacterId(guest);
	join.SetPartyId(host.Party().Dbid());
	EXPECT_EQ(Ask(join).InstanceMines().size(), 1);
	ReqPartyLeave leave;
	leave.SetCharacterId(guest);
	const ResPartyLeave alone = Ask(leave);
	EXPECT_EQ(alone.Party().StageUid(), farthest);
	ASSERT_EQ(alone.InstanceMines().size(), 1);
	// The mine is not just left out of the answer: it is sent with this mark, so that the client
	// can remove its copy.
	EXPECT_EQ(alone.InstanceMines()[0].Proc(), "delete");
}

TEST_F(ServersTest, MembersHearOfANewLevelManagerAndCaptain)
{
	// The client's network layer is signed in as Hilde, so the captain needs a way of his own to
	// send requests.
	BarePlayer captain{Server};
	StandIn::Hero &osric = captain.Begin("Other", "Osric");
	const std::string hilde = Begin("Hilde").Character().Dbid();
	ReqPartyJoin join;
	join.SetCharacterId(hilde);
	join.SetPartyId(osric.PartyId());
	Ask(join);
	const auto link = Join(hilde);
	int told = 0;
	link->OnUpdatePartyMember = {this, [&](const std::string &) { ++told; }};
	// The expected number counts from the start of the test, so each call has to raise it by one.
	const auto expectTold = [&](auto request, int times) {
		request.SetCharacterId(osric.Id());
		captain.Ask(request);
		EXPECT_TRUE(RunUntil([&] { return told == times; }, 1)) << request.GetDescriptor()->name();
	};
	// The results are placed in the record instead of being fought for, so that the finish report
	// has something to settle.
	osric.Results = std::deque<StandIn::Hero::Result>(100, {osric.State.Party().StageUid(), true});
	expectTold(ReqAdventureStageFinish(), 1);
	ReqPartyAppointManager appoint;
	appoint.SetManagerCharacterId(hilde);
	expectTold(appoint, 2);
	ReqPartyDelegateCaptain delegate;
	delegate.SetCaptainCharacterId(hilde);
	expectTold(delegate, 3);
}

TEST_F(ServersTest, WhoHasClosedTheGameIsAwayThoughThePartyPlaysOn)
{
	Server.Neighbours.MoveIn();
	const ResCharacterSelect captain = Begin("Hilde");
	const auto link = Join(captain.Character().Dbid());
	const std::string member = Begin("Corvin").Character().Dbid();
	ReqPartyJoin join;
	join.SetCharacterId(member);
	join.SetPartyId(captain.Party().Dbid());
	Ask(join);
	const auto other = Join(member);
	link->Disconnect();
	// The room lives on through the other member, so being online has to depend on the captain's
	// own connection.
	EXPECT_TRUE(RunUntil([&] { return !Server.Game.Combat->IsOnline(captain.Character().Dbid()); }, 1));
	ReqPartyDelegateEmptyCaptain takeOver;
	takeOver.SetCharacterId(member);
	// The jumps add up: after 6 days the request is refused, and after 2 more, 8 in all, it is
	// granted.
	for(const auto &[days, answer] : {std::pair{6, ResponseInfo::ER_PARTY_NO_AUTH}, {2, ResponseInfo::ER_OK}}) {
		DeviceClock::Advance(std::chrono::hours(24 * days));
		RunUntil([] { return false; }, 2);
		Ask(takeOver);
		EXPECT_EQ(Refused, answer) << days;
	}

	// The member has played on past midnight.
	for(const auto &[name, id] : {std::pair("Corvin", member), {"Hilde", captain.Character().Dbid()}}) {
		// Signing in again makes this player the current one, which the selection below needs.
		ReqUserSignIn back;
		back.SetNickname(name);
		Ask(back, false);
		ReqCharacterSelect select;
		select.SetCharacterId(id);
		const ResCharacterSelect state = Ask(select);
		EXPECT_TRUE(state.IsTodayNewConnect()) << name;
		EXPECT_TRUE(state.Character().Active()) << name;
		// The first selection has used up the new day, so the second on the same day must not
		// report it again.
		EXPECT_FALSE(Ask(select).IsTodayNewConnect()) << name;
	}

	// A new line takes the place of a dead one.
	bool isThere = false;
	other->OnUpdatePartyMemberStatus = {
	    this, [&](const std::string &, const PartyMemberStatus &status) { isThere = status.Connected; }};
	// Both connections belong to one character, and the second displaces the first. The end of the
	// old one must not mark the character as away, so the last status has to say connected.
	const auto dead = Join(captain.Character().Dbid()), fresh = Join(captain.Character().Dbid());
	RunUntil([] { return false; }, 1);
	EXPECT_TRUE(isThere);
}

TEST_F(ServersTest, AHeroLeavesALeagueThatHasEnded)
{
	// Set before the sign-in whose answer lists the leagues.
	Server.Game.HasLeagues = true;
	Begin("Hilde");
	ReqUserSignIn signIn;
	signIn.SetNickname("Hilde");
	ReqCharacterNew birth;
	birth.SetUid(UidOf("character.pc.1"));
	birth.SetNickname("Corvin");
	birth.SetLeagueId(Ask(signIn, false).Leagues().at(0).Dbid());
	ReqCharacterSelect select;
	select.SetCharacterId(Ask(birth).Character().Dbid());
	EXPECT_TRUE(Ask(select).HasLeague());
	ReqMailCheck check;
	check.SetCharacterId(select.CharacterId());
	// This request goes to the game server directly and not through the client, so the token has
	// to be filled in by hand.
	check.MutableReqInfo()->SetToken(Server.Game.Ledger.Accounts.begin()->second.State.Token());
	DeviceClock::Advance(std::chrono::hours(5 * 24));
	// The first check after the league's end brings the reward, and the second must not bring it
	// again.
	for(const int rewards : {1, 0}) {
		ResMultiItems envelope;
		envelope.ParseFromString(
		    FromWebText(Server.Game.Answer("/mail/check", ToWebText(check.SerializeAsString()))).value_or(""));
		EXPECT_EQ(std::ranges::count_if(envelope.Responses(), &Response::HasRankRewardLeague), rewards);
	}
	// With the 5 days from before this makes 20, after which the hero is released from the league.
	DeviceClock::Advance(std::chrono::hours(15 * 24));
	const ResCharacterSelect state = Ask(select);
	EXPECT_FALSE(state.HasLeague());
	EXPECT_TRUE(state.Character().LeagueId().empty());
}

TEST_F(ServersTest, APartyThatTurnsPrivateKeepsItsJoinRule)
{
	ReqPartyEdit edit;
	edit.SetCharacterId(Begin("Hilde").Character().Dbid());
	edit.set_exposetype(GameData::PET_Public);
	edit.set_accepttype(GameData::PPAT_Manual);
	Ask(edit);
	edit.set_exposetype(GameData::PET_Private);
	// None comes along with the change to private and must not overwrite the Manual chosen before.
	edit.set_accepttype(GameData::PPAT_None);
	const DBSchema::DBParty party = Ask(edit).Party();
	EXPECT_EQ(party.ExposeType(), "PET_Private");
	EXPECT_EQ(party.AcceptType(), "PPAT_Manual");
}

TEST_F(ServersTest, AHuntGoesOnInTheNextChapterAndAfterAnAbsence)
{
	const std::string id = Begin("Hilde").Character().Dbid();
	std::vector<PartyLogType> logged;
	bool isHasted = false;
	uint32_t bossesLeft = 0;
	// Used for the first visit and for the return. Both link to the same variables, and clearing
	// the flag makes sure that haste is seen anew.
	const auto join = [&] {
		isHasted = false;
		const auto link = Join(id);
		link->OnUpdatePartyLog = {this,
		                          [&](const std::string &, const PartyLogMessage &line) { logged.push_back(line.LogType); }};
		// A new road resets the flag, so the haste seen afterwards must come from the fight on
		// that road.
		link->OnUpdateDungeonInfo = {this, [&](const auto &road) {
			                             isHasted = false;
			                             bossesLeft = road->ChallengeCount;
		                             }};
		link->OnAdventureCombatLog = {this, [&](const std::string &, const LogNodes &steps) {
			                              // Passive skills are nested inside the combat nodes and
			                              // have to be collected from there. Steps without a fight
			                              // have no such node.
			                              std::vector<SkillPassiveLogNode *> passives;
			                              for(const auto &step : steps)
				                              if(step->CombatLogNode)
					                              step->CombatLogNode->GetCombatLogNodesInChildren(passives);
			                              for(const SkillPassiveLogNode *passive : passives)
				                              isHasted |= passive->PassiveSkillUid == UidOf("skill.common.haste.1");
		                              }};
		return link;
	};
	const auto link = join();
	ReqAdventureAutoHuntingStart hunt;
	hunt.SetCharacterId(id);
	hunt.SetSerialBoss(true);
	// During a boss fight.
	StandIn::Hero &hero = *Server.Game.Ledger.FindHero(id);
	// Started on the server directly, so that the request for the hunt arrives while the boss
	// fight is on.
	EXPECT_TRUE(Server.Game.Combat->StartChallenge(hero, hero.State.Party().StageUid()));
	Ask(hunt);
	RunUntil([&] { return logged.size() >= 2; }, 120);
	EXPECT_THAT(logged, testing::IsSupersetOf({PartyLogType::BattleAutoHunting, PartyLogType::BattleChallenge}));
	EXPECT_TRUE(isHasted);

	// The party is moved to the next chapter by hand. The running room has to notice this and
	// build the new road by itself.
	DBSchema::DBParty &party = *Server.Game.Ledger.FindHero(id)->State.MutableParty();
	party.SetDungeonUid(UidOf("adventure_dungeon.2"));
	party.SetStageUid(UidOf("adventure_stage.chapter2.1"));
	EXPECT_TRUE(RunUntil([&] { return bossesLeft == 4; }, 30));
	EXPECT_TRUE(RunUntil([&] { return isHasted; }, 30));

	link->Disconnect();
	// The return is to meet a newly built room, so the old one must have closed first.
	EXPECT_TRUE(RunUntil([&] { return !Server.Game.Combat->HasRoom(party.Dbid()); }, 300));
	const auto again = join();
	EXPECT_TRUE(RunUntil([&] { return isHasted; }, 60));
}

TEST_F(ServersTest, ANewcomerToARiftIsAnnouncedOnce)
{
	const ResCharacterSelect host = Begin("Hilde");
	const std::string room = host.Party().Dbid(), hilde = host.Character().Dbid();
	const auto first = Join(hilde);
	first->CS_SEND_CHATTING_MESSAGE(ChattingType::Party, "before");
	const std::string corvin = Begin("Corvin").Character().Dbid();
	ReqPartyJoin join;
	join.SetCharacterId(corvin);
	join.SetPartyId(room);
	Ask(join);
	const auto second = Join(corvin);
	// The count was set by the Join just above, from the chat that came with it.
	EXPECT_EQ(ChatOnJoining, 0u) << "what was said before a member came stays with the others";

	const auto *stone = *GameDataManager::GetDataList<GameData::RiftStoneInfoSpec>().begin();
	DBSchema::DBRiftStone &owned = *Server.Game.Ledger.FindHero(corvin)->State.AddRiftStones();
	owned.SetUid(stone->Uid());
	owned.SetCount(1);
	std::vector<PartyLogType> logged;
	first->OnUpdatePartyLog = {this, [&](const std::string &, const PartyLogMessage &line) { logged.push_back(line.LogType); }};
	ReqInstanceRiftOpen open;
	open.SetCharacterId(corvin);
	open.SetRiftStoneUid(stone->Uid());
	Ask(open);
	// Corvin opened the rift, yet its id is read from Hilde's record: the whole party has to get
	// it.
	const std::string rift = Server.Game.Ledger.FindHero(hilde)->State.InstanceRifts().at(0).Dbid();

	int combatSteps = 0;
	std::vector<PartyMemberDungeonEnterLogNode *> arrivals;
	first->OnRiftCombatLog = {this, [&](const std::string &, const std::string &, const LogNodes &steps) {
		                          for(const auto &step : steps)
			                          if(step->DungeonState == DungeonState::InCombat) {
				                          ++combatSteps;
				                          // The nodes belong to their steps, so after the callback
				                          // just the number of these pointers is of use.
				                          step->CombatLogNode->GetCombatLogNodesInChildren(arrivals);
			                          }
	                          }};
	// The key joins the rift's id and the hero's, so both members enter the same rift under keys
	// of their own.
	first->CS_JOIN_RIFT(room, hilde, rift + ":" + hilde);
	second->CS_JOIN_RIFT(room, corvin, rift + ":" + corvin);
	// Several steps have to pass, because an arrival that was announced again in each of them
	// would not show in the first.
	EXPECT_TRUE(RunUntil([&] { return combatSteps >= 5; }, 30));
	EXPECT_EQ(arrivals.size(), 1u);
	EXPECT_THAT(logged, testing::IsSupersetOf({PartyLogType::RiftOpen, PartyLogType::RiftJoin}));
}

TEST_F(ServersTest, AnArenaOpponentIsAMatch)
{
	Server.Neighbours.MoveIn();
	ReqArenaMatch match;
	match.SetCharacterId(Begin("Hilde").Character().Dbid());
	StandIn::Hero &hero = *Server.Game.Ledger.FindHero(match.CharacterId());
	// The levels go up and down, so an opponent kept from the request before would be too far off:
	// from 17 to 60 the distance is 43, and 10 are allowed.
	for(const int level : {17, 60, 200, 95}) {
		hero.State.MutableCharacter()->SetLevel(level);
		EXPECT_NEAR(Ask(match).ArenaTarget().Character().Level(), level, 10);
	}
	// Whoever loses meets weaker ones.
	hero.Arena.MutableArenaInfo()->SetRankingPoint(900);
	EXPECT_LT(Ask(match).ArenaTarget().Character().Level(), 85);
}

TEST_F(ServersTest, ARoomThatCantBeBuiltIsRefused)
{
	const ResCharacterSelect hero = Begin("Hilde");
	// The definitions are shared by the whole process, so this change reaches the server, and
	// would reach later tests if it were not undone below.
	auto &formation = const_cast<FormationDef &>(*Definitions::Current()->GetFormation(UidOf("art_formation.base.4")));
	const auto positions = std::exchange(formation.CharPositions, {});
	Join(hero.Character().Dbid(), TavroErrorCode::DungeonLoadFailed);
	// A failed attempt must leave no room behind, or the second join would find it instead of
	// building a new one.
	EXPECT_FALSE(Server.Game.Combat->HasRoom(hero.Party().Dbid()));
	formation.CharPositions = positions;
	Join(hero.Character().Dbid());
}

TEST_F(ServersTest, ARoomWhoseNextChapterCantBeBuiltIsClosed)
{
	const ResCharacterSelect hero = Begin("Hilde");
	const auto link = Join(hero.Character().Dbid());
	// No road can be built for this id. The room is already running, so the failure comes later,
	// when the party moves on.
	Server.Game.Ledger.FindHero(hero.Character().Dbid())->State.MutableParty()->SetDungeonUid(UidOf("nowhere"));
	EXPECT_TRUE(RunUntil([&] { return !link->IsConnected(); }, 120));
	EXPECT_FALSE(Server.Game.Combat->HasRoom(hero.Party().Dbid()));
}

TEST_F(ServersTest, WhoMakesNoSenseIsSentAway)
{
	const std::string id = Begin("Hilde").Character().Dbid();
	const auto link = Join(id);
	int ends = 0;
	const auto socket = Net.MakeSocket({.Closed = [&] { ++ends; }});
	socket->Connect("127.0.0.1", Server.Game.CombatPort);
	// Two frames give the connection time to come about before anything is sent.
	Frame();
	Frame();
	socket->Send(std::string(64, '\xff'));
	EXPECT_TRUE(RunUntil([&] { return ends == 1; }, 2));
	// The nonsense costs its sender the connection, but the player in the room stays.
	EXPECT_TRUE(link->IsConnected());
	// A second connection of the same character replaces the first.
	const auto again = Join(id);
	EXPECT_TRUE(RunUntil([&] { return !link->IsConnected(); }, 2));
	EXPECT_TRUE(again->IsConnected());
}

} // namespace
} // namespace Tavro
