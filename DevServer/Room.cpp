#include "DevServer/Room.h"

#include "DevServer/CombatServer.h"
#include "DevServer/Requests/Requests.h"
#include "GameLogic/Dungeons/MessageRecord.h"
#include "GameLogic/Log/TakeSnapshot.h"

namespace Tavro::StandIn {

Room::Room(GameServer &game, std::string partyId) : PartyHost(game, std::move(partyId))
{
	Chat.Initialize(ChattingType::Party, RoomId, 0, 100);
	Enter();
}

const Hero *PartyHost::AnyMember() const
{
	for(const auto &[id, hero] : _game.Ledger.Heroes)
		if(hero.PartyId() == RoomId)
			return &hero;
	return nullptr;
}

bool PartyHost::TakeMembers()
{
	const Hero *any = AnyMember();
	if(!any)
		return false;
	std::string bytes;
	Members.clear();
	for(const Hero *hero : _game.Ledger.PartyOf(*any)) {
		Protocol::MemberInfo info = _game.Describe(*hero);
		// These change after every fight but have no effect on the next, so they don't count as a change of the party.
		info.MutableCharacter()->clear_exp();
		info.MutableCharacter()->clear_gold();
		info.AppendToString(&bytes);
		auto member = std::make_shared<SharedMemberInfo>(FromMessage<SharedMemberInfo>(info));
		member->characterSoloPartySetting = FromMessage<SharedPartySettingInfo>(hero->State.CharacterSoloPartySetting());
		member->characterSoloOffenceSetting = FromMessage<SharedPartySettingInfo>(hero->State.CharacterSoloOffenceSetting());
		member->characterSoloDefenceSetting = FromMessage<SharedPartySettingInfo>(hero->State.CharacterSoloDefenceSetting());
		for(const DBSchema::DBBindingStone &stone : hero->State.BindingStones()) {
			member->bindingStones.push_back(FromMessage<SharedBindingStone>(stone));
			stone.AppendToString(&bytes);
		}
		Members.push_back(std::move(member));
	}
	auto party = std::make_shared<SharedPartyInfo>();
	party->characterCoPartySetting = FromMessage<SharedPartySettingInfo>(any->State.CharacterCoPartySetting());
	CoParty = std::move(party);
	return std::exchange(_memberBytes, bytes) != bytes;
}

void PartyHost::PassOverSleep(Dungeon &dungeon)
{
	constexpr uint64_t longestGap = 60'000;
	const uint64_t now = TavroTime::UtcNowULong(), missed = ElapsedMs(now, std::exchange(_lastUpdate, now));
	if(missed < longestGap)
		return;
	dungeon.Pause(0, nullptr);
	for(uint64_t step = 0; step < missed / Dungeon::StepTime; ++step)
		dungeon.UpdateState(now);
	dungeon.Resume();
}

void Room::Enter()
{
	TakeMembers();
	const Hero *any = AnyMember();
	if(!any)
		throw Refusal{Protocol::ResponseInfo::ER_PARTY_NOT_EXISTS};
	const auto former = std::exchange(_adventure, std::make_unique<DungeonAdventure>(*this));
	_adventure->IsLocal = false;
	if(!_adventure->Load(any->State.Party().DungeonUid()))
		throw Refusal{Protocol::ResponseInfo::ER_CANNOT_ENTER_DUNGEON};
	if(former)
		_adventure->ContinueChallenges(*former);
	// Whoever joined after the hunt has no record of its wind.
	uint64_t buffEnd = 0;
	for(const Hero *member : _game.Ledger.PartyOf(*any))
		buffEnd = std::max(buffEnd, member->State.BuffEndTimestamp());
	if(buffEnd > TavroTime::UtcNowULong())
		_adventure->UpdateAutoHuntingBuff(buffEnd);
	_firstStep = _adventure->EnterDungeon(CreateUnitList(*_adventure), any->State.Party().StageUid());
}

LogNodes Room::Update()
{
	PassOverSleep(*_adventure);
	const Hero *any = AnyMember();
	if(any && any->State.Party().DungeonUid() != _adventure->Uid && _adventure->State() == DungeonState::Exploration) {
		Enter();
		_isOnNewRoad = true;
	}
	Answer();
	LogNodes steps;
	if(_firstStep)
		steps.push_back(std::exchange(_firstStep, nullptr));
	for(auto &step : UpdateState(*_adventure))
		steps.push_back(std::move(step));
	return steps;
}

std::shared_ptr<SharedDungeon> Room::Snapshot() const
{
	auto snapshot = std::make_shared<SharedDungeon>();
	TakeSnapshot(*_adventure, *snapshot);
	return snapshot;
}

/// The characters of one snapshot that the other lacks. Companions have no dbId, so uids are compared too.
static std::vector<SharedCharacter> OnlyIn(const SharedDungeon &one, const SharedDungeon &other)
{
	std::vector<SharedCharacter> only;
	for(const SharedCharacter &character : one.SharedCharacters)
		if(std::ranges::none_of(other.SharedCharacters, [&](const SharedCharacter &same) {
			   return same.dbId == character.dbId && same.uid == character.uid;
		   }))
			only.push_back(character);
	return only;
}

void Room::UpdateUnitList(Dungeon &dungeon)
{
	if(!TakeMembers())
		return;
	const auto before = Snapshot();
	dungeon.UpdateCharList(CreateUnitList(dungeon));
	const auto after = Snapshot();
	const auto left = OnlyIn(*before, *after), joined = OnlyIn(*after, *before);
	for(size_t i = 0; i < std::min(left.size(), joined.size()); ++i)
		_reliefs.push_back({joined[i], left[i].objectId.Text()});
}

void Room::OnReport(Dungeon &, const FightReport &report)
{
	const bool isChallenge = report.Type == FightReport::Kind::Challenge;
	uint64_t next = SettleStage(_game, RoomId, report.StageUid, report.IsWin, isChallenge);
	CombatServer &combat = *_game.Combat;
	if(const Hero *challenger = isChallenge && report.IsWin ? _game.Ledger.FindHero(report.CharacterId) : nullptr)
		combat.Log(*challenger, PartyLogType::BattleChallenge, report.StageUid);
	if(!isChallenge && !report.IsWin)
		combat.Log(RoomId, {PartyLogType::BattleStageLose, "", report.StageUid});
	// Each chapter has a dungeon of its own. `Update` enters it after this one has been answered, with its old stage.
	if(const int32_t change = _adventure->IsChapterChanged(next)) {
		combat.Log(RoomId, {change > 0 ? PartyLogType::PartyChapterRise : PartyLogType::PartyChapterDrop, "", next});
		next = report.StageUid;
	}
	_answer = {TavroTime::UtcNowULong(), next, isChallenge};
}

void Room::Answer()
{
	const bool isWaiting = _adventure->State() == DungeonState::Win || _adventure->State() == DungeonState::Lose;
	// Unsigned, so that a clock that was set back ends the pause.
	if(!_answer || TavroTime::UtcNowULong() - _answer->ReportTime < CheerTime)
		return;
	const auto [reportTime, next, isChallenge] = *std::exchange(_answer, {});
	if(isWaiting && isChallenge)
		_adventure->OnChallengeCompleted(next);
	else if(isWaiting)
		_adventure->OnStageCompleted(next);
}

} // namespace Tavro::StandIn
