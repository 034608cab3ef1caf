#include "Client/Game/Dungeon/DungeonProxy.h"

#include "Client/Game/User/Loadouts/CombatSettingManager.h"
#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/SceneManagement/TavroSceneManager.h"
#include "GameDataManager/Tables/GameDataManager.h"
#include "GameLogic/Dungeons/DungeonArena.h"
#include "GameLogic/Dungeons/DungeonTutorial.h"
#include "GameLogic/Dungeons/MessageRecord.h"
#include "GameLogic/Log/RecordJson.h"
#include "GameLogic/Units/Character.h"
#include "Utils/TavroException.h"
#include "Utils/TavroLog.h"

#include <protocol.pb.h>

namespace Tavro {

DungeonProxy::~DungeonProxy() = default;

FightFeed *DungeonProxy::Feed(DungeonType kind)
{
	// The developers' dungeon is watched as an instance.
	const int index = int(kind == DungeonType::Test ? DungeonType::Instance : kind) - int(DungeonType::Adventure);
	return index >= 0 && size_t(index) < _feeds.size() ? &_feeds[index] : nullptr;
}

DungeonProxy::Step DungeonProxy::UpdateState(DungeonType kind)
{
	FightFeed *feed = Feed(kind);
	if(!feed)
		return nullptr;
	if(Dungeon *dungeon = FindDungeon(kind))
		feed->Push(UpdateState(*dungeon));
	Step step = feed->Pop();
	feed->UpdateSnapshot(step, kind == DungeonType::Arena ? SharedInstanceCategory::Arena : SharedInstanceCategory::Dungeon);
	return step;
}

void DungeonProxy::NotSupported(const char *operation)
{
	throw TavroException("{0} is not supported here", operation);
}

void DungeonProxy::JoinInstance2(const std::string &, const std::string &, const InstanceSettings &)
{
	NotSupported("JoinInstance2");
}
void DungeonProxy::JoinWorldBoss(const std::string &, const std::string &, const std::string &)
{
	NotSupported("JoinWorldBoss");
}
void DungeonProxy::JoinRift(const std::string &, const std::string &, const std::string &)
{
	NotSupported("JoinRift");
}
void DungeonProxy::JoinArena(const std::string &, const std::string &, const std::string &, const std::string &)
{
	NotSupported("JoinArena");
}
void DungeonProxy::JoinTest(const nlohmann::json &, bool)
{
	NotSupported("JoinTest");
}
void DungeonProxy::StopTest(const std::string &, uint64_t, uint64_t, OnInstanceStop)
{
	NotSupported("StopTest");
}
void DungeonProxy::StopTestArena(const std::string &, const std::string &)
{
	NotSupported("StopTestArena");
}

std::string DungeonProxy::GetUnitName(DungeonType dungeonType, const std::string &unitId)
{
	const bool isNamed = dungeonType == DungeonType::Adventure || dungeonType == DungeonType::Instance;
	const SharedInstance *snapshot = isNamed ? Feed(dungeonType)->Snapshot.get() : nullptr;
	if(snapshot)
		for(const SharedCharacter &character : snapshot->SharedCharacters)
			if(character.dbId == unitId)
				return character.GetName(*this);
	return {};
}

// The party on the device

static void LoadDeck(Unit &character, const std::unique_ptr<Deck> &deck)
{
	if(!static_cast<Character &>(character).LoadCombatSetting(deck.get()))
		throw TavroException("invalid character deck info");
}

std::vector<UnitPtr> DungeonProxy::CreateParty(Dungeon &dungeon, const std::optional<std::string> &onlyId)
{
	Members.clear();
	for(const auto &member : UserManager::Instance()->MemberInfos)
		Members.push_back(std::make_shared<SharedMemberInfo>(FromMessage<SharedMemberInfo>(*member)));
	std::vector<UnitPtr> party;
	for(const auto &member : Members) {
		if(onlyId && (!member->character || member->character->dbId != *onlyId))
			continue;
		UnitPtr unit = dungeon.CreateCharacter(*member);
		if(!unit)
			throw TavroException("invalid character info");
		LoadDeck(*unit, dungeon.GetCurrentDeck(*unit));
		party.push_back(std::move(unit));
	}
	return party;
}

/// The loadout as it was saved, whatever a screen has edited since.
static std::shared_ptr<CombatSetting> GetSavedLoadout(CombatSettingType type, const Unit &unit)
{
	return CombatSettingManager::Instance().GetCombatSetting(type, unit.DbId, true);
}

std::unique_ptr<Deck> DungeonProxy::GetPersonalDeck(Unit &owner)
{
	// The manager knows only the player's own personal loadout; the other members' come with their records.
	const bool isPlayer = owner.DbId == CombatSettingManager::Instance().MyCharacterId;
	const auto loadout = isPlayer ? GetSavedLoadout(CombatSettingType::MyOwn, owner) : nullptr;
	return loadout ? GetDeck(*loadout, owner) : RecordHost::GetPersonalDeck(owner);
}

std::unique_ptr<Deck> DungeonProxy::GetCoPartyDeck(Unit &owner)
{
	return GetLoadoutDeck(GetSavedLoadout(CombatSettingType::CoParty, owner).get(), owner);
}

std::unique_ptr<Deck> DungeonProxy::GetSoloPartyDeck(const std::string &, Unit &unit)
{
	// The only solo-party loadout on the device is the player's, and each member has a place of its own in it.
	return GetLoadoutDeck(GetSavedLoadout(CombatSettingType::SoloParty, unit).get(), unit);
}

std::unique_ptr<Deck> DungeonProxy::GetLoadoutDeck(const CombatSetting *loadout, Unit &unit)
{
	return loadout ? GetDeck(*loadout, unit) : GetPersonalDeck(unit);
}

std::unique_ptr<Deck> DungeonProxy::GetDeck(const CombatSetting &loadout, Unit &owner)
{
	const auto usable = [](std::shared_ptr<Skill> skill) { return skill && skill->IsUsable() ? skill : nullptr; };
	auto deck = std::make_unique<Deck>();
	deck->CharacterId = owner.DbId;
	for(int i = 0; i < DeckSlots; ++i) {
		const auto slot = loadout.GetSkillSlot(i);
		deck->SkillSlots.push_back(slot ? GameLogic::SkillSlot::Create(*slot) : GameLogic::SkillSlot());
		const auto skill = loadout.GetSkill(i);
		deck->ActiveSkills.push_back(skill ? usable(Skill::Create(*skill, owner, &deck->SkillSlots.back())) : nullptr);
		const auto relic = loadout.GetRelic(i);
		const auto *spec = relic ? GameDataManager::GetData<GameData::RelicInfoSpec>(relic->Uid()) : nullptr;
		if(relic)
			deck->Relics.push_back(spec ? relic->Uid() : 0);
		deck->RelicSkills.push_back(spec ? usable(Skill::Create(spec->SkillUid(), owner)) : nullptr);
	}
	return deck;
}

std::unique_ptr<Deck> DungeonProxy::GetSoloDefenceDeck(const SharedMemberInfo *owner, Unit &unit) const
{
	if(!owner)
		return nullptr;
	const DeckPlace *place = FindPlace(owner->characterSoloPartySetting, unit);
	return MakeDeck(place ? *place : DeckPlace(), unit, owner->skills, owner->relics);
}

std::vector<std::shared_ptr<BindingStone>> DungeonProxy::GetBindingStones(Character &owner)
{
	const UserManager &user = *UserManager::Instance();
	// An opponent in the test arena brings its own.
	if(!user.GetMember(owner.DbId))
		return RecordHost::GetBindingStones(owner);
	std::vector<std::shared_ptr<BindingStone>> stones;
	for(const auto &record : user.BindingStones)
		if(auto stone = BindingStone::Create(*record))
			stones.push_back(std::move(stone));
	return stones;
}

std::shared_ptr<SharedCharInfo> DungeonProxy::GetCharInfo(const std::string &characterId)
{
	const auto member = UserManager::Instance()->GetMember(characterId);
	if(!member || !member->HasCharacter())
		return nullptr;
	auto info = std::make_shared<SharedCharInfo>();
	info->uid = member->Character().Uid();
	info->nickname = member->Character().Nickname();
	return info;
}

// Fights on the device

Dungeon *DungeonProxy::FindDungeon(DungeonType kind)
{
	if(kind == DungeonType::Tutorial)
		return _dungeonTutorial.get();
	return kind == DungeonType::Arena ? _arenaDungeon.get() : nullptr;
}

void DungeonProxy::BeginFeed(DungeonType kind, const Step &entered)
{
	FightFeed &feed = *Feed(kind);
	feed.Clear();
	feed.Snapshot = entered ? entered->SharedInstance : nullptr;
}

void DungeonProxy::LoadFightScene(SceneType scene)
{
	TavroSceneManager &scenes = TavroSceneManager::Instance();
	scenes.ResetPrimarySceneRoot();
	scenes.LoadScene(scene, Scene::Single, true);
}

void DungeonProxy::JoinTutorial(const std::string &ownerId, uint64_t dungeonUid)
{
	auto tutorial = std::make_shared<DungeonTutorial>(*this);
	std::vector<UnitPtr> units = CreateParty(*tutorial);
	for(const UnitPtr &unit : units)
		if(unit->DbId == ownerId)
			tutorial->SetOwner(unit.get());
	if(!tutorial->Load(dungeonUid))
		return TavroLog::LogError("cant create dungeon : {0}", dungeonUid);
	// Until its first step is shown, the tutorial stands where instances do.
	BeginFeed(DungeonType::Instance, tutorial->EnterDungeon(std::move(units), 0));
	_dungeonTutorial = std::move(tutorial);
	LoadFightScene(SceneType::Combat);
}

void DungeonProxy::ResumeTutorial()
{
	if(_dungeonTutorial)
		_dungeonTutorial->Resume();
}

void DungeonProxy::JoinTestArena(const std::string &characterId, const std::string &jsonData)
{
	const nlohmann::json data = nlohmann::json::parse(jsonData, nullptr, false);
	if(!data.is_object() || !data.contains("members") || !data["members"].is_array())
		throw TavroException("invalid member info for Arena");
	const std::string leaderId = data.contains("character") ? FromJson<SharedCharInfo>(data["character"]).dbId : "";
	if(leaderId.empty())
		throw TavroException("failed to DeSerialize UserInfo. enemy is null or is empty. characterId[{0}]", characterId);

	auto arena = std::make_shared<DungeonArena>(*this);
	arena->CharacterId = characterId;
	std::vector<UnitPtr> party = CreateParty(*arena), enemies;
	// The opponents are hosted like the party, so their skills and equipment are found the same way.
	const size_t partySize = Members.size();
	for(const nlohmann::json &entry : data["members"])
		if(!entry.empty())
			Members.push_back(std::make_shared<SharedMemberInfo>(FromJson<SharedMemberInfo>(entry)));
	const SharedMemberInfo *leader = nullptr;
	for(size_t i = partySize; i < Members.size(); ++i)
		if(Members[i]->character && Members[i]->character->dbId == leaderId)
			leader = Members[i].get();
	for(size_t i = partySize; i < Members.size(); ++i) {
		if(Members[i]->user.dbId.empty())
			throw TavroException(
			    "failed to DeSerialize UserInfo. memberinfo is null or memberInfo.user.dbId is empty. characterId[{0}]",
			    characterId);
		UnitPtr enemy = arena->CreateCharacter(*Members[i]);
		if(!enemy) {
			TavroLog::LogError("invalid character info");
			continue;
		}
		enemy->CombatSideType = CombatSideType::Enemy;
		LoadDeck(*enemy, GetSoloDefenceDeck(leader, *enemy));
		enemies.push_back(std::move(enemy));
	}
	BeginFeed(DungeonType::Arena, arena->EnterArena(std::move(party), std::move(enemies)));
	_arenaDungeon = std::move(arena);
	LoadFightScene(SceneType::Arena);
}

} // namespace Tavro
