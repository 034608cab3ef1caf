#include "Client/Game/Dungeon/DungeonProxy.h"

#include "Client/Game/User/UserManager.h"
#include "Client/SceneManagement/TavroSceneManager.h"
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

static void NotSupported(const char *operation)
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

// On the device

void DungeonProxy::TakeMembers()
{
	Members.clear();
	for(const auto &member : UserManager::Instance()->MemberInfos)
		Members.push_back(std::make_shared<SharedMemberInfo>(FromMessage<SharedMemberInfo>(*member)));
}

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
	TakeMembers();
	std::vector<UnitPtr> units = CreateUnitList(*tutorial);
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

	TakeMembers();
	auto arena = std::make_shared<DungeonArena>(*this);
	arena->CharacterId = characterId;
	std::vector<UnitPtr> party = CreateUnitList(*arena), enemies;
	// The opponents are hosted like the party, so their skills and equipment are found the same way.
	const size_t partySize = Members.size();
	for(const nlohmann::json &entry : data["members"])
		Members.push_back(std::make_shared<SharedMemberInfo>(FromJson<SharedMemberInfo>(entry)));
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
		enemy->CombatSide = CombatSideType::Enemy;
		static_cast<Character &>(*enemy).LoadCombatSetting(GetSoloPartyDeck(leaderId, *enemy).get());
		enemies.push_back(std::move(enemy));
	}
	BeginFeed(DungeonType::Arena, arena->EnterArena(std::move(party), std::move(enemies)));
	_arenaDungeon = std::move(arena);
	LoadFightScene(SceneType::Arena);
}

} // namespace Tavro
