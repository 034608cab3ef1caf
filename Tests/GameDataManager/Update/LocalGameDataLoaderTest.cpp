/*
 * Tests a browser that compares the game data in a local folder with a revision from a data
 * server. The fixture writes local data, answers web requests from inside the process through a
 * loopback network, and notes each request in asked. A test starts one of the loader's routines,
 * turns frames with Run until the answers have arrived, selects a record type and reads the rows
 * that result. The differences between both sides are built into the data: item.a is only local,
 * item.c only on the server, item.b on both.
 */
#include "GameDataManager/Update/LocalGameDataLoader.h"

#include "Engine/Device/Device.h"
#include "Engine/EngineTest.h"
#include "Engine/Net/LoopbackNetwork.h"
#include "Utils/TavroFile.h"
#include "Utils/TavroSecurity.h"

#include <gmock/gmock.h>
#include <nlohmann/json.hpp>

#include <filesystem>
#include <fstream>
#include <thread>

namespace Tavro {

using namespace GameData;
using testing::ElementsAre;
namespace fs = std::filesystem;

/// A folder with local data, and a data server with some revisions of it.
class LocalGameDataLoaderTest : public EngineTest {
protected:
	using Files = std::map<std::string, std::string>;

	// The local data is in rev_0 with the setting 5, the served data has the setting 6. The
	// handler captures this, so the destructor drops the network while the members still exist.
	LocalGameDataLoaderTest()
	{
		Device::Use<Device>(root);
		Device::Get().ContentFolder = root / "package";
		fs::create_directories(root / "rev_0");
		for(const auto &[name, bytes] : Pack({"item.a", "item.b"}, 5))
			TavroFile::WriteFile((root / "rev_0").string(), name, bytes);
		TavroFile::WriteFile(root.string(), "server_setting.json",
		                     R"({"ServerList": [{"Name": "Mine", "Url": "http://data:3000"}]})");
		served = Pack({"item.b", "item.c"}, 6);
		Network::Use<LoopbackNetwork>().Serve("http://data:3000/", [this](const WebRequest &request) { return Answer(request); });
		// The component belongs to its object; the fixture only keeps a pointer to it.
		loader = &Object::Make("browser").Add<LocalGameDataLoader>();
	}
	~LocalGameDataLoaderTest() override
	{
		GameDataManager::Instance().Clear();
		Network::Drop();
		Device::Drop();
		fs::remove_all(root);
	}
	// Makes a complete revision: the list as plain JSON, the uid table and the data table
	// encrypted. The setting with uid 1 is in every pack, so a record with different values exists
	// on both sides.
	static Files Pack(const std::vector<std::string> &keys, int number)
	{
		MsgGameData uids, table;
		for(const std::string &key : keys) {
			MsgUid &uid = *uids.AddUids();
			uid.SetUid(UidOf(key));
			uid.SetStrUid(key);
			table.AddItemInfo()->SetUid(uid.Uid());
		}
		ConfigInfoSpec &setting = *table.AddConfigInfo();
		setting.SetUid(1);
		setting.MutableValue()->SetType(VT_INT);
		setting.MutableValue()->SetIntValue(number);
		return {{"file_list.json", R"({"file_list": ["uid.pb", "table.pb"]})"},
		        {"uid.pb", TavroSecurity::EncryptData(uids.SerializeAsString()).value()},
		        {"table.pb", TavroSecurity::EncryptData(table.SerializeAsString()).value()}};
	}
	WebAnswer Answer(const WebRequest &request)
	{
		asked.push_back(request.Address.substr(request.Address.rfind('/') + 1) + request.Body.value_or(""));
		// Comes after the request is noted, so asked stays complete while the server is broken.
		if(failure)
			return *failure;
		if(asked.back() == R"(change{"revision":10})")
			return {200, "{}"};
		if(asked.back() == "list")
			return {200, R"({"CurrentRevision": 11, "recentRevision": 12, "revisions": [12, 11, 10]})"};
		if(asked.back() == R"(info{"revision":11})")
			return {200,
			        R"({"revisionInfo": {"path": "http://data:3000/11", "fileList": ["file_list.json", "uid.pb", "table.pb"]}})"};
		// Whatever is left is taken for a file name. The folder in the address is not looked at.
		const auto file = served.find(asked.back());
		return file == served.end() ? WebAnswer{404} : WebAnswer{200, file->second};
	}
	// Half a second of game time by default. No sleep is needed, because the answers come from
	// this process.
	void Run(int frames = 30)
	{
		for(int i = 0; i < frames; ++i) {
			World::Frame(1 / 60.f);
			Network::Get().Update(1 / 60.f);
		}
	}
	// The type has to be among GameDataTypes: for an unknown name the index would lie one past the
	// end.
	void Select(std::string_view type)
	{
		const auto &types = loader->GameDataTypes;
		const auto found = std::find_if(types.begin(), types.end(), [type](const auto *one) { return one->name() == type; });
		loader->GameDataSelected = static_cast<int>(found - types.begin());
		loader->UpdateSelectedGameData();
	}
	// Shows on which sides a record exists: a row with both pointers set reads "item.b local
	// server".
	std::vector<std::string> Labels() const
	{
		std::vector<std::string> labels;
		for(const auto &row : loader->Rows)
			labels.push_back(row.Label + (row.Local ? " local" : "") + (row.Server ? " server" : ""));
		return labels;
	}

	const fs::path root = fs::temp_directory_path() / ("browser" + std::to_string(getpid()));
	Files served;
	/// What the server answers to everything while it is broken.
	std::optional<WebAnswer> failure;
	std::vector<std::string> asked;
	LocalGameDataLoader *loader;
};

TEST_F(LocalGameDataLoaderTest, ComparesWithARevisionOfTheServer)
{
	loader->GetServerList();
	EXPECT_THAT(loader->ServerUrls, ElementsAre("로컬", "Mine (data:3000)"));
	loader->StartRoutine(loader->ReloadRevision());
	Run();
	// The brackets mark the recent revision 12 and the star the current one, 11, which is also the
	// one selected.
	EXPECT_THAT(loader->RevisionLabels, ElementsAre(" [12]", "* 11", "  10"));
	EXPECT_EQ(loader->SelectedRevisionIndex, 1);

	loader->ReloadEntireGameData(false);
	Run();
	Select("ItemSpec");
	// The local side counts as the newer one: what only the server has is deleted, what only the
	// folder has is added.
	EXPECT_THAT(Labels(), ElementsAre("<color=RED>item.c</color> [Deleted] server", "item.b local server",
	                                  "<color=#aaaaff><b>item.a</b></color> [Added] local"));
	Select("ConfigInfoSpec");
	ASSERT_EQ(loader->Rows.size(), 1u);
	// The uid table has no entry for uid 1, so the name cannot be resolved and the number is shown
	// instead.
	EXPECT_THAT(loader->GetSettingInfo(*loader->Rows[0].Local).value(), ElementsAre("UNKNOWN UID 1", "Number", "5"));
	EXPECT_THAT(loader->GetSettingInfo(*loader->Rows[0].Server).value(), ElementsAre("UNKNOWN UID 1", "Number", "6"));

	// A folder that is there is used again, unless it is forced.
	asked.clear();
	loader->ReloadEntireGameData(false);
	Run();
	EXPECT_TRUE(asked.empty());
	loader->ReloadEntireGameData(true);
	Run();
	// The question about revision 11 and the three files it names.
	EXPECT_EQ(asked.size(), 4u);

	asked.clear();
	loader->StartRoutine(loader->ReqChangeRevision(10));
	Run();
	// After a change the list is asked for again, because the current revision may be another one
	// now.
	EXPECT_THAT(asked, ElementsAre(R"(change{"revision":10})", "list"));
	EXPECT_EQ(Failures(), 0);
}

TEST_F(LocalGameDataLoaderTest, KeepsTheLocalDataWhenTheServerFails)
{
	loader->GetServerList();
	// An answer with an error status, and no connection at all.
	for(const WebAnswer &answer : {WebAnswer{500}, WebAnswer{0, "", {}, WebResult::ConnectionError}}) {
		failure = answer;
		loader->StartRoutine(loader->ReloadRevision());
		Run();
		loader->ReloadEntireGameData(true);
		Run();
		// Even a forced reload must not clear the local folder before the new data has arrived.
		ASSERT_TRUE(fs::exists(root / "rev_0/table.pb"));
		Select("ItemSpec");
		EXPECT_THAT(Labels(), ElementsAre("item.a local", "item.b local"));
	}
}

TEST_F(LocalGameDataLoaderTest, WorksAloneOnLocalData)
{
	fs::remove(root / "server_setting.json");
	TavroFile::WriteFile(root.string(), "rev_info.json", R"({"revision": 7, "unknown": 1})");
	loader->GetServerList();
	EXPECT_TRUE(loader->IsLocalMode);
	loader->StartRoutine(loader->ReloadRevision());
	// Checked without a single frame: with no server to wait for, the routine is done as soon as
	// it is started.
	EXPECT_EQ(loader->CurrentRevision, 7u);
	loader->ReloadEntireGameData(false);
	Select("ItemSpec");
	EXPECT_THAT(Labels(), ElementsAre("item.a local", "item.b local"));
	EXPECT_TRUE(asked.empty());
}

TEST_F(LocalGameDataLoaderTest, MakesSettingsReadable)
{
	loader->GetServerList();
	loader->ReloadEntireGameData(false);
	Run();
	ConfigInfoSpec setting;
	// Captures the setting by reference, so each call shows the latest edit. Column 2 is the
	// readable value.
	const auto text = [&] { return loader->GetSettingInfo(setting).value()[2]; };
	EXPECT_EQ(text(), "[]");
	ConfigValue &first = *setting.AddArrayValue();
	first.SetType(VT_UID);
	first.SetUidValue("item.a"_uid);
	// The type is set but no value, so it is reported as unknown instead of being shown as zero.
	setting.AddArrayValue()->SetType(VT_TIME);
	EXPECT_EQ(text(), "<color=#888888>[0]</color> item.a <color=#888888>(" + std::to_string("item.a"_uid) +
	                      ")</color>\n<color=#888888>[1]</color> <color=RED>UNKNOWN VALUE</color>");
	// The two array entries are still there, so this also shows that a single value goes before
	// the array.
	setting.MutableValue()->SetType(VT_CONSUME);
	setting.MutableValue()->AddConsumeValue()->SetValue(5);
	EXPECT_THAT(text(), testing::StartsWith("[{"));
	EXPECT_EQ(loader->GetSettingInfo(ItemSpec()), std::nullopt);
	EXPECT_EQ(LocalGameDataLoader::ConvertToExcelType("Int64"), "Long Number");
	EXPECT_EQ(LocalGameDataLoader::GetProtoNameFromUid("equip.sword.1"), "EquipSpec");
}

TEST_F(LocalGameDataLoaderTest, RunsTheDataTool)
{
	// The script writes its working folder to the file ran, prints each argument on a line of its
	// own, and ends with a line of its own choosing.
	std::ofstream(root / "tool") << "#!/bin/sh\npwd > ran; printf '%s\\n' \"$@\" 'x [Error] last'\n";
	fs::permissions(root / "tool", fs::perms::owner_all);
	const std::string tool = (root / "tool").string();
	// Two lines of the output contain [Error], and the later one is returned.
	EXPECT_EQ(LocalGameDataLoader::RunProgram(tool, R"("[Error] first" "; rm x")"), "x [Error] last");
	std::string folder;
	std::getline(std::ifstream(root / "ran"), folder);
	// The tool runs in the folder where it lies. The expected path is made canonical because the
	// temporary folder may be reached through a link.
	EXPECT_EQ(fs::path(folder), fs::canonical(root));

	loader->GetServerList();
	// Writing to the existing file keeps its permissions, so the now silent tool can still be run.
	std::ofstream(root / "tool") << "#!/bin/sh\n";
	loader->ExecuteProgram(tool, "");
	// The tool is a process of its own and needs real time, hence the sleep between frames, for at
	// most 500 rounds.
	for(int i = 0; i < 500 && loader->GameDataTypes.empty(); ++i) {
		Run(1);
		std::this_thread::sleep_for(std::chrono::milliseconds(1));
	}
	EXPECT_FALSE(loader->GameDataTypes.empty());
	// Nothing here asked for a reload, so types and revision can only come from what
	// ExecuteProgram starts after the tool has ended.
	EXPECT_EQ(loader->CurrentRevision, 11u);
}

} // namespace Tavro
