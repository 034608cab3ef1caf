/*
 * Keeps a developer's dungeon setting as JSON in the device's preferences, and runs dungeon and
 * arena fights on the device through a local proxy. A setting has to pass through Init before Save
 * or Reset, because Init gives it the key that both write under. EnterDungeon checks the
 * character, the dungeon and the stage before it touches the user's run record, then hands over to
 * JoinOnDevice, which swaps the proxy and puts the former one back if the join throws. The type of
 * that proxy is also how IsUnderWay and Leave recognise such a fight.
 */
#include "TestFight.h"

#include "Client/Game/Dungeon/DungeonManager.h"
#include "Client/Game/Dungeon/DungeonProxyLocal.h"
#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/Tools/TestDungeonSettingPopup.h"
#include "Client/Tools/TestPvpDungeonSettingPopup.h"
#include "Client/Tools/ToolPreferences.h"
#include "Client/UI/Screens/Popups.h"
#include "GameDataManager/Tables/GameDataManager.h"
#include "Utils/TavroException.h"
#include "Utils/TavroLog.h"

#include <nlohmann/json.hpp>

namespace Tavro {

// ---- The setting

void TestDungeonSetting::Init(const std::string &characterId)
{
	const std::string key = characterId + "_TestDungeonSetting", text = LoadToolPreference(key);
	*this = {};
	// Text that doesn't parse or holds a wrong type throws halfway through Read, so the fields
	// taken before the error are cleared again in the handler.
	try {
		if(!text.empty())
			Read(text);
	}
	catch(const nlohmann::json::exception &error) {
		TavroLog::LogError("{0}\n{1}", error.what(), text);
		*this = {};
	}
	// Set last, because both resets above replace the whole object and would wipe the key.
	_key = key;
}

void TestDungeonSetting::Read(const std::string &text)
{
	nlohmann::json record = nlohmann::json::parse(text);
	// A missing name counts as null, since operator[] on a non-const JSON object inserts it. Null
	// gives T(), which is false, 0 or an empty string, and not the initial value in the class.
	const auto take = [&]<class T>(const std::string &name, T &field) {
		field = record[name].is_null() ? T() : record[name].get<T>();
	};
	take("WithParty", WithParty);
	take("AllowExtermination", AllowExtermination);
	take("CriteriaType", CriteriaType);
	take("StageUid", StageUid);
	take("Grade", Grade);
	take("Level", Level);
	for(size_t i = 0; i < AffixUids.size(); ++i)
		take("AffixUid" + std::to_string(i), AffixUids[i]);
}

void TestDungeonSetting::Save() const
{
	using Json = nlohmann::ordered_json;
	// Read turns the null back into an empty string, so an unset key survives a save and a load.
	const auto orNull = [](const std::string &text) { return text.empty() ? Json() : Json(text); };
	Json record = {{"$type", "TestDungeonSetting"},
	               {"WithParty", WithParty},
	               {"AllowExtermination", AllowExtermination},
	               {"CriteriaType", int(CriteriaType)},
	               {"StageUid", orNull(StageUid)},
	               {"Grade", Grade},
	               {"Level", Level}};
	for(size_t i = 0; i < AffixUids.size(); ++i)
		record["AffixUid" + std::to_string(i)] = orNull(AffixUids[i]);
	SaveToolPreference(_key, record.dump());
}

void TestDungeonSetting::Reset() const
{
	// Only the stored text is replaced. The fields of this object keep their values until the next
	// Init.
	SaveToolPreference(_key, "");
}

// ---- The fights

namespace {

// Adds nothing to its base. It exists as a type of its own so that the dynamic_cast in IsUnderWay
// can tell it from other proxies.
class TestProxy : public DungeonProxyLocal {};

bool HasStage(GameData::DungeonCriteriaType kind, uint64_t uid)
{
	// Each kind has its own table. Any kind but bastion and labyrinth, an unset one included, is
	// looked up among the chapters, which matches the kind that EnterDungeon records for an unset
	// one.
	if(kind == GameData::DCT_Bastion)
		return GameDataManager::GetData<GameData::InstanceBastionInfoSpec>(uid);
	if(kind == GameData::DCT_Labyrinth)
		return GameDataManager::GetData<GameData::InstanceLabyrinthInfoSpec>(uid);
	return GameDataManager::GetData<GameData::InstanceChapterInfoSpec>(uid);
}

void JoinOnDevice(const std::function<void(DungeonManager &)> &join)
{
	DungeonManager &fights = DungeonManager::Instance();
	// This reference keeps the former proxy alive while another is set, so it can be put back on
	// failure or closed on success.
	const std::shared_ptr<DungeonProxy> former = fights.Proxy();
	const DungeonType formerKind = fights.CurDungeonType();
	// Set the new proxy first: listeners of the close would otherwise open another connection.
	fights.SetProxy(std::make_shared<TestProxy>());
	try {
		join(fights);
		if(!fights.Dungeon())
			throw TavroException("cant create dungeon");
	}
	catch(...) {
		// Without a former proxy there is nothing to put back, so the new connection is closed
		// instead. The mode is restored either way, and the caller still gets the exception.
		if(former)
			fights.SetProxy(former);
		else
			fights.ExitAdventure();
		fights.SetMode(formerKind);
		throw;
	}
	// Closed only after the join has succeeded, because until then it may be needed again.
	if(former)
		former->ExitAdventure();
}

} // namespace

void TestFight::AskForDungeon(Callback<const TestDungeonSetting &> onStart)
{
	PopUp<TestDungeonSettingPopup>(onStart);
}

void TestFight::AskForArena()
{
	PopUp<TestPvpDungeonSettingPopup>(Callback<const std::string &>());
}

void TestFight::EnterDungeon(const TestDungeonSetting &setting)
{
	constexpr uint64_t dungeonUid = "instance_dungeon.test.1"_uid;
	UserManager &user = *UserManager::Instance();
	if(!user.GetPartyCharacter(user.CharacterId))
		throw TavroException("invalid character for test dungeon");
	if(!GameDataManager::GetData<GameData::InstanceDungeonInfoSpec>(dungeonUid))
		throw TavroException("invalid dungeon info for test dungeon");
	if(!HasStage(setting.CriteriaType, UidOf(setting.StageUid)))
		throw TavroException("invalid stage for test dungeon : {0}", setting.StageUid);
	std::vector<uint64_t> affixes;
	// An unused place becomes 0 instead of being dropped, so the others keep their positions: a
	// key in the second place alone gives {0, uid, 0, 0}. There are always four entries, which the
	// indexes below rely on.
	for(const std::string &key : setting.AffixUids)
		affixes.push_back(key.empty() || key == TestDungeonSetting::NoAffix ? 0 : UidOf(key));

	// The fight's screens read the place and the opponents from this record.
	const auto run = std::make_shared<DBInstanceProcess>();
	run->SetDungeonUid(dungeonUid);
	run->SetStageUid(UidOf(setting.StageUid));
	run->SetDungeonType(setting.CriteriaType ? setting.CriteriaType : GameData::DCT_Chapter);
	run->SetLevel(setting.Level);
	run->SetAffix1(affixes[0]);
	run->SetAffix2(affixes[1]);
	run->SetAffix3(affixes[2]);
	run->SetAffix4(affixes[3]);
	user.TryingInstanceProcess = run;

	const nlohmann::json dungeonInfo = {{"characterId", user.CharacterId},
	                                    {"allowExtermination", setting.AllowExtermination},
	                                    {"dungeonId", ""},
	                                    {"dungeonUid", dungeonUid},
	                                    {"stageUid", UidOf(setting.StageUid)},
	                                    {"dungeonType", int(setting.CriteriaType)},
	                                    {"grade", setting.Grade},
	                                    {"level", setting.Level},
	                                    {"buffEndTimestamp", user.AutoHuntingBuff.Timestamp},
	                                    {"affix", affixes}};
	// Capturing by reference is fine here, because JoinOnDevice calls the function before it
	// returns.
	JoinOnDevice([&](DungeonManager &fights) { fights.JoinTest(dungeonInfo, setting.WithParty); });
}

void TestFight::EnterArena(const std::string &opponentJson)
{
	JoinOnDevice([&](DungeonManager &fights) { fights.JoinTestArena(UserManager::Instance()->CharacterId, opponentJson); });
}

bool TestFight::IsUnderWay()
{
	// The cast of a null pointer is null, so having no proxy at all also counts as no test fight.
	return dynamic_cast<const TestProxy *>(DungeonManager::Instance().Proxy().get());
}

void TestFight::Leave()
{
	// The next scene finds no connection, and makes one.
	if(IsUnderWay())
		DungeonManager::Instance().ExitAdventure();
}

} // namespace Tavro
