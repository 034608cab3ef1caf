/*
 * Runs the start-up update of tables and texts from end to end: a content server publishes
 * revisions, a host network fetches them, and the files land in a temporary folder of the test.
 * Start plays the update routines in the order of the start-up screen and returns a word for each
 * step that failed. The tests then look at three things: those words, the requests the server saw,
 * and the records the shared managers hold. Most tests start once on revision 1, damage or change
 * something, and start again, so state on disk has to carry over from one Start to the next.
 */
#include "Engine/Device/Device.h"
#include "Engine/EngineTest.h"
#include "Engine/Net/HostNetwork.h"
#include "GameDataManager/Tables/GameDataManager.h"
#include "GameDataManager/Tables/TextDataManager.h"
#include "GameDataManager/Update/ContentServer.h"
#include "GameDataManager/Update/GameDataUpdate.h"
#include "GameDataManager/Update/TextUpdate.h"
#include "HttpConnection/AppVersionInfo.h"
#include "HttpConnection/NetworkManager.h"
#include "HttpConnection/NetworkSystem.h"
#include "Utils/LogRecorder.h"
#include "Utils/TavroFile.h"
#include "Utils/TavroLogClient.h"
#include "Utils/TavroSecurity.h"

#include <gmock/gmock.h>
#include <nlohmann/json.hpp>
#include <sys/resource.h>

#include <csignal>
#include <filesystem>

namespace Tavro {

using namespace GameData;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::UnorderedElementsAre;
namespace fs = std::filesystem;

class ContentUpdateTest : public EngineTest {
protected:
	// The body runs after the members are made, so root and server can be used here. The server's
	// address has to reach NetworkSystem before NetworkManager refreshes its own. Every test
	// begins with revision 1 published, holding a and b, and nothing downloaded.
	ContentUpdateTest()
	{
		Device::Use<Device>(root / "data");
		Device::Get().ContentFolder = root / "package";
		TavroFile::StreamingPath = Device::Get().PackageFolder();
		fs::create_directories(root / "data");
		Network::Use<HostNetwork>();
		NetworkSystem::Instance().RefreshServerUrl(server.Address());
		NetworkManager::Instance().RefreshServerUrl();
		Publish(1, {{"a", "first"}, {"b", "second"}});
	}
	// The managers are singletons and outlive the test, so their data is emptied here. The folder
	// goes last, once network and device are dropped.
	~ContentUpdateTest() override
	{
		GameDataManager::Instance().Clear();
		TextDataManager::Instance().InitLoad();
		TextDataManager::Instance().CurrentText = nullptr;
		NetworkSystem::Instance().RefreshServerUrl("");
		Network::Drop();
		Device::Drop();
		fs::remove_all(root);
	}

	/// A revision as a content server has it: one table file and one text for each key. The texts say what the key is
	/// called.
	void Publish(uint32_t revision, const std::map<std::string, std::string> &names)
	{
		// Publish(2, {{"a", "1st"}}) makes the record item.a with UseParameter "2" and the text
		// lang.item.a.name = "1st". The tests thus read from UseParameter which revision a table
		// came from, and from Name() which texts are loaded.
		MsgGameData uids;
		MsgText texts;
		LangData &english = (*texts.MutableLang())["en"];
		english.SetLanguage("en");
		std::vector<std::string> files{"uid.pb"};
		for(const auto &[key, name] : names) {
			MsgUid &uid = *uids.AddUids();
			uid.SetUid(UidOf("item." + key));
			uid.SetStrUid("item." + key);
			MsgGameData table;
			ItemSpec &item = *table.AddItemInfo();
			item.SetUid(uid.Uid());
			item.SetUseParameter(std::to_string(revision));
			files.push_back(key + ".pb");
			// Table files are served encrypted, the text file as the plain message. Checksums in
			// the lists are taken over the bytes as served.
			server.Serve("data/" + files.back(), TavroSecurity::EncryptData(table.SerializeAsString()).value());
			LangText &text = *english.AddArray();
			text.SetUidString("lang.item." + key + ".name");
			text.SetUid(UidOf(text.UidString()));
			text.SetText(name);
		}
		server.Serve("data/uid.pb", TavroSecurity::EncryptData(uids.SerializeAsString()).value());
		server.Serve("texts/en.pb", texts.SerializeAsString());
		// The lists come after the files, because List reads sizes and checksums from what the
		// server already serves.
		List("data/", "file_list.json", revision, files);
		List("texts/", "text_file_list_en.json", revision, {"en.pb"});
		server.Revision.SetRevision(revision);
		server.Revision.SetRevisionLang(revision);
		server.Revision.SetPath(server.Address() + "/data");
		server.Revision.SetPathLang(server.Address() + "/texts");
		// The list is replaced, not extended, so that it has one entry after any number of calls.
		// With an empty list the table check fails, which FinishesAMoveThatWasCutShort makes use
		// of.
		server.Revision.clear_filelist();
		server.Revision.AddFileList("uid.pb");
	}
	void List(const std::string &folder, const std::string &name, uint32_t revision, const std::vector<std::string> &files)
	{
		// The arrays run parallel: entry i of file_size and of checksum belongs to entry i of
		// file_list. Sizes are written as strings.
		nlohmann::json list{{"revision", revision}, {"file_list", files}};
		for(const std::string &file : files) {
			const std::string bytes = server.Bytes(folder + file);
			list["file_size"].push_back(std::to_string(bytes.size()));
			list["checksum"].push_back(TavroSecurity::HashSha1(bytes));
		}
		server.Serve(folder + name, list.dump());
	}
	// Drives one routine to its end by turning frames of the world and of the network. The sleep
	// gives the server real time to answer; 5000 frames of 200 microseconds are at least one
	// second before the routine counts as stuck. The assertion leaves only this function, so Start
	// goes on after it.
	void Play(Routine routine)
	{
		struct Player : Component {};
		const RoutineHandle handle = Object::Make("player").Add<Player>().StartRoutine(std::move(routine));
		for(int i = 0; i < 5000 && handle.IsRunning(); ++i) {
			World::Frame(1 / 60.f);
			Network::Get().Update(1 / 60.f);
			std::this_thread::sleep_for(std::chrono::microseconds(200));
		}
		ASSERT_FALSE(handle.IsRunning());
	}
	/// What the start-up screen does. Gives the words of what failed.
	std::vector<std::string> Start()
	{
		// A failed step does not end the run: the later ones are still played, which is how the
		// tests see whether old data gets loaded. The words are noted in the order of the steps,
		// so ElementsAre can be used on them.
		std::vector<std::string> failed;
		const auto note = [&failed](bool isTrue, const char *word) {
			if(isTrue)
				failed.push_back(word);
		};
		texts.InitLanguageCode("en");
		texts.InitLoad();
		tables.InitLoad();
		Play(textUpdate.CheckLangRevisionProc());
		Play(tableUpdate.CheckRevisionProc());
		note(texts.LoadFailed, "text check");
		note(tables.LoadFailed, "table check");
		// Taken between the checks and the downloads, as the checks find out what is needed.
		size = textUpdate.DownloadSize() + tableUpdate.DownloadSize();
		Play(textUpdate.DownloadLangDataProc());
		Play(tableUpdate.DownloadGamedataProc());
		note(texts.DownloadFailed, "text download");
		note(tables.DownloadFailed, "table download");
		Play(textUpdate.LoadLocalTextDataFilesForRevision());
		Play(tableUpdate.LoadCurrentGameDataFiles());
		note(!texts.LangDataReady, "text load");
		note(!tables.GameDataReady, "table load");
		// Whether a step succeeded or failed, no flag of work in progress may stay set.
		EXPECT_FALSE(texts.Checking || texts.LangLoading || texts.Downloading || tables.CheckRevision || tables.GameDataLoading ||
		             tables.Downloading);
		return failed;
	}
	// Null if the loaded tables have no such record. The pointer belongs to the tables that are
	// loaded at the moment of the call.
	const ItemSpec *Item(std::string_view key) { return GameDataManager::GetData<ItemSpec>(UidOf("item.", key)); }

	// The process id keeps test processes that run at the same time out of each other's folder.
	const fs::path root = fs::temp_directory_path() / ("update" + std::to_string(getpid()));
	ContentServer server;
	GameDataManager &tables = GameDataManager::Instance();
	TextDataManager &texts = TextDataManager::Instance();
	GameDataUpdate tableUpdate;
	TextUpdate textUpdate;
	// What the latest Start had to download for texts and tables, according to their lists. It
	// stays 0 for a list without sizes, even if a file is fetched.
	int64_t size = 0;
};

TEST_F(ContentUpdateTest, FetchesWhatHasChanged)
{
	EXPECT_THAT(Start(), IsEmpty());
	EXPECT_GT(size, 0);
	ASSERT_NE(Item("b"), nullptr);
	EXPECT_EQ(Item("b")->Name(), "second");
	// Matches the three files in the table list: uid.pb, a.pb and b.pb.
	EXPECT_EQ(tables.ProgressMax, 3);
	EXPECT_THAT(server.TakeAsked(), UnorderedElementsAre("texts/text_file_list_en.json", "texts/en.pb", "data/file_list.json",
	                                                     "data/uid.pb", "data/a.pb", "data/b.pb"));
	EXPECT_TRUE(fs::exists(root / "data/revisionInfo.pb"));

	// Nothing new: nothing is asked for. A damaged file is.
	const ItemSpec *const old = Item("a");
	// The three bytes fit neither the size nor the checksum in the list, so this one file is
	// fetched again while the list itself is not.
	TavroFile::WriteFile((root / "data/current").string(), "a.pb", "cut");
	EXPECT_THAT(Start(), IsEmpty());
	EXPECT_THAT(server.TakeAsked(), ElementsAre("data/a.pb"));
	// Who held a record still has it.
	EXPECT_NE(Item("a"), old);
	EXPECT_EQ(old->Name(), "first");

	const std::string same = server.Bytes("data/b.pb");
	Publish(2, {{"a", "1st"}, {"c", "3rd"}});
	// The server can still deliver b.pb, so the item can only be gone because the new list leaves
	// it out.
	server.Serve("data/b.pb", same);
	EXPECT_THAT(Start(), IsEmpty());
	EXPECT_EQ(Item("a")->UseParameter(), "2");
	EXPECT_EQ(Item("c")->Name(), "3rd");
	EXPECT_EQ(Item("b"), nullptr);
	EXPECT_FALSE(fs::exists(root / "data/current.new"));
}

// Each row breaks one file of revision 2 and expects the matching step to fail while the data
// loaded before stays in use.
TEST_F(ContentUpdateTest, KeepsYesterdaysDataWhenAnythingGoesWrong)
{
	ASSERT_THAT(Start(), IsEmpty());
	Publish(2, {{"a", "new"}, {"b", "new too"}});
	// The texts' turn comes last.
	server.Revision.SetRevisionLang(1);
	using Fault = ContentServer::Fault;
	const std::string list = server.Bytes("data/file_list.json");
	// Replaces the first occurrence. The text has to be in the list, since replace throws when
	// find gives npos.
	const auto altered = [&list](std::string_view from, std::string_view to) {
		std::string text = list;
		return text.replace(text.find(from), from.size(), to);
	};
	// Bytes matters for Fault::Other alone, where it takes the place of the file's content. The
	// last column holds the exact words that Start must return.
	const struct {
		std::string Path;
		Fault Kind;
		std::string Bytes;
		std::vector<std::string> Failed;
	} faults[] = {
	    {"data/file_list.json", Fault::NotFound, "", {"table check"}},
	    {"data/file_list.json", Fault::CutShort, "", {"table check"}},
	    {"data/file_list.json", Fault::Other, "<html>", {"table check"}},
	    {"data/file_list.json", Fault::Other, altered("a.pb", "../../a.pb"), {"table check"}},
	    {"data/a.pb", Fault::NotFound, "", {"table download"}},
	    {"data/a.pb", Fault::CutShort, "", {"table download"}},
	    {"data/a.pb", Fault::Other, "not what the list says", {"table download"}},
	    {"texts/en.pb", Fault::CutShort, "", {"text download"}},
	};
	for(const auto &[path, kind, bytes, failed] : faults) {
		SCOPED_TRACE(path + " " + std::to_string(static_cast<int>(kind)) + bytes);
		const std::string sound = server.Bytes(path);
		// During the table rows the language revision stays at 1, so the texts have nothing to
		// fetch and add no word of their own. The text row raises it to 2.
		server.Revision.SetRevisionLang(path.starts_with("texts") ? 2 : 1);
		if(kind == Fault::Other)
			server.Serve(path, bytes);
		server.Spoil(path, kind);
		EXPECT_EQ(Start(), failed);
		ASSERT_NE(Item("a"), nullptr);
		// In the text row the tables are whole, so they move on to revision 2 while the name still
		// comes from the old texts. A table row after it would find no revision 1 left to keep.
		EXPECT_EQ(Item("a")->UseParameter(), path.starts_with("texts") ? "2" : "1");
		EXPECT_EQ(Item("a")->Name(), "first");
		server.Serve(path, sound);
		server.Spoil(path, Fault::None);
	}

	// What had come whole is not fetched again.
	server.TakeAsked();
	// The text row has already brought the tables to revision 2, so this start only completes the
	// texts, and the name turns from "first" to "new".
	EXPECT_THAT(Start(), IsEmpty());
	EXPECT_EQ(Item("a")->UseParameter(), "2");
	EXPECT_EQ(Item("a")->Name(), "new");
	EXPECT_THAT(server.TakeAsked(), testing::Not(testing::Contains("data/b.pb")));
}

TEST_F(ContentUpdateTest, ReplacesADamagedList)
{
	ASSERT_THAT(Start(), IsEmpty());
	const std::string folder = (root / "data/current").string(), list = server.Bytes("data/file_list.json");
	// Two kinds of damage that leave the list readable: a wrong checksum for a.pb, and a wrong
	// file name.
	for(const std::string &part : {TavroSecurity::HashSha1(server.Bytes("data/a.pb")), std::string("a.pb")}) {
		std::string damaged = list;
		// Flipping the lowest bit changes one character and keeps the length. The name a.pb
		// becomes `.pb, as 'a' is 0x61 and '`' is 0x60.
		damaged[damaged.find(part)] ^= 1;
		TavroFile::WriteFile(folder, "file_list.json", damaged);
		// No file on the server fits the damaged entry, so the first start fails. The second has
		// to recover without help.
		EXPECT_THAT(Start(), testing::Contains("table download")) << part;
		EXPECT_THAT(Start(), IsEmpty()) << part;
		EXPECT_EQ(Item("a")->Name(), "first");
	}
	// Here the key becomes gile_list, so the list names no files at all. That is noticed at once,
	// and the same start replaces it.
	std::string nameless = list;
	nameless[nameless.find("file_list")] ^= 1;
	TavroFile::WriteFile(folder, "file_list.json", nameless);
	EXPECT_THAT(Start(), IsEmpty());
	EXPECT_NE(Item("a"), nullptr);
}

TEST_F(ContentUpdateTest, SurvivesAFullDisk)
{
	ASSERT_THAT(Start(), IsEmpty());
	Publish(2, {{"a", "new"}});
	// A write beyond RLIMIT_FSIZE raises SIGXFSZ, which ends the process by default. Once it is
	// ignored, the write fails with an error, as on a full disk.
	std::signal(SIGXFSZ, SIG_IGN);
	rlimit before;
	getrlimit(RLIMIT_FSIZE, &before);
	// The limit holds for each file the process writes, so 16 and 100 bytes break off at different
	// places. The hard limit is left alone, as the soft one could not be raised again otherwise.
	for(const rlim_t room : {16, 100}) {
		const rlimit full{room, before.rlim_max};
		setrlimit(RLIMIT_FSIZE, &full);
		const auto failed = Start();
		setrlimit(RLIMIT_FSIZE, &before);
		EXPECT_FALSE(failed.empty());
		// Revision 2 has no b, so finding it with parameter "1" proves that the old tables are
		// still in use.
		ASSERT_NE(Item("b"), nullptr);
		EXPECT_EQ(Item("b")->UseParameter(), "1");
	}
	EXPECT_THAT(Start(), IsEmpty());
	EXPECT_EQ(Item("a")->UseParameter(), "2");
}

TEST_F(ContentUpdateTest, TakesWhatCameWithTheProgram)
{
	// Fills the package folder from the server: data goes to GameData, texts to Lang. One list of
	// names serves both; a file the server does not have in a folder comes back empty and is left
	// out.
	for(const auto &[from, to] : {std::pair("data", "GameData"), std::pair("texts", "Lang")}) {
		fs::create_directories(root / "package" / to);
		for(const char *file : {"file_list.json", "uid.pb", "a.pb", "b.pb", "text_file_list_en.json", "en.pb"})
			if(const std::string bytes = server.Bytes(from + std::string("/") + file); !bytes.empty())
				TavroFile::WriteFile((root / "package" / to).string(), file, bytes);
	}
	EXPECT_THAT(Start(), IsEmpty());
	EXPECT_EQ(size, 0);
	EXPECT_THAT(server.TakeAsked(), IsEmpty());
	EXPECT_EQ(Item("b")->Name(), "second");

	// What the package lacks comes from the server.
	fs::remove_all(root / "data/current");
	// With data/current gone as well, a.pb is nowhere on the disk. The others are still taken from
	// the package, so one request is enough.
	fs::remove(root / "package/GameData/a.pb");
	EXPECT_THAT(Start(), IsEmpty());
	EXPECT_THAT(server.TakeAsked(), ElementsAre("data/a.pb"));

	// An older one is of no use.
	Publish(2, {{"a", "new"}});
	EXPECT_THAT(Start(), IsEmpty());
	EXPECT_EQ(Item("a")->UseParameter(), "2");
}

TEST_F(ContentUpdateTest, DoesNotGoOnWithoutTexts)
{
	server.Spoil("texts/text_file_list_en.json", ContentServer::Fault::NotFound);
	EXPECT_THAT(Start(), ElementsAre("text check", "text load"));

	// Lists need neither sizes nor checksums: then what is there is good enough.
	server.Spoil("texts/text_file_list_en.json", ContentServer::Fault::None);
	server.Serve("texts/text_file_list_en.json", R"({"revision": 1, "file_list": ["en.pb"]})");
	// One checksum for two files: the array is not used, or uid.pb would be fetched again for not
	// matching "0".
	server.Serve("data/file_list.json", R"({"revision": 3, "file_list": ["uid.pb", "a.pb"], "checksum": ["0"]})");
	server.Revision.SetRevision(3);
	server.TakeAsked();
	EXPECT_THAT(Start(), IsEmpty());
	// The text file is fetched below although the size is 0, because its list states none.
	EXPECT_EQ(size, 0);
	EXPECT_THAT(server.TakeAsked(), ElementsAre("texts/text_file_list_en.json", "data/file_list.json", "texts/en.pb"));
}

TEST_F(ContentUpdateTest, KeepsItsListInAClosedTest)
{
	ASSERT_THAT(Start(), IsEmpty());
	Publish(2, {{"a", "new"}});
	AppVersionInfo::Instance().Mode = ServerMode::Zuz;
	EXPECT_THAT(Start(), IsEmpty());
	// Revision 2 has no b and is already published, so the mode alone keeps revision 1 in use.
	EXPECT_EQ(Item("b")->UseParameter(), "1");

	// A lost file comes from the new revision, though the old list has another checksum for it.
	fs::remove(root / "data/current/a.pb");
	fs::remove(root / "data/lang/current/en.pb");
	EXPECT_THAT(Start(), IsEmpty());
	// Set back before the assertions, since ASSERT_NE may leave the test and the mode belongs to a
	// singleton.
	AppVersionInfo::Instance().Mode = ServerMode::Development;
	ASSERT_NE(Item("a"), nullptr);
	EXPECT_EQ(Item("a")->UseParameter(), "2");
	EXPECT_EQ(Item("a")->Name(), "new");
}

TEST_F(ContentUpdateTest, FinishesAMoveThatWasCutShort)
{
	ASSERT_THAT(Start(), IsEmpty());
	Publish(2, {{"a", "new"}, {"b", "new too"}, {"c", "newer"}});
	// No file can be renamed onto a folder. Until it is gone, a mix of revisions is all there is, and nothing is loaded.
	fs::create_directories(root / "data/current/c.pb");
	EXPECT_THAT(Start(), ElementsAre("table download", "table load"));

	fs::remove(root / "data/current/c.pb");
	// Without a file list the table check fails, so nothing more can come from the server. The
	// move has to be finished with the files that were downloaded before.
	server.Revision.clear_filelist();
	EXPECT_THAT(Start(), ElementsAre("table check"));
	for(const char *key : {"a", "b", "c"}) {
		ASSERT_NE(Item(key), nullptr) << key;
		EXPECT_EQ(Item(key)->UseParameter(), "2") << key;
	}
}

TEST_F(ContentUpdateTest, GoesOnWithWhatItHasWhenTheRevisionIsRefused)
{
	ASSERT_THAT(Start(), IsEmpty());
	// Both checks depend on this answer, so both fail, and the loads go on with the files on disk.
	server.Spoil("api/revision/info", ContentServer::Fault::NotFound);
	EXPECT_THAT(Start(), ElementsAre("text check", "table check"));
	EXPECT_NE(Item("a"), nullptr);
}

TEST_F(ContentUpdateTest, LoadsOnlyTextFilesOfItsLanguage)
{
	TavroLog::Initialize(std::make_shared<TavroLogClient>());
	const fs::path folder = root / "data/lang/current";
	fs::create_directories(folder);
	// A name without its ending stands for the file of the current language.
	TavroFile::WriteFile(folder.string(), "text_file_list_en.json", R"({"file_list": ["words"]})");
	// An empty file is a valid message without any language, while a single 0xFF is not a message
	// at all. The empty complaint marks the row that has to load.
	const std::pair<std::string, std::string_view> cases[] = {
	    {server.Bytes("texts/en.pb"), ""}, {"", "There is no data for lang en"}, {"\xff", "Cannot read"}};
	for(const auto &[bytes, complaint] : cases) {
		const LogRecorder log(LogChannel::Error);
		TavroFile::WriteFile(folder.string(), "words_en.pb", bytes);
		texts.InitLanguageCode("en");
		texts.InitLoad();
		Play(textUpdate.LoadLocalTextDataFilesForRevision());
		EXPECT_EQ(texts.LangDataReady, complaint.empty()) << complaint;
		// Every string contains the empty one, so the good file is judged by LangDataReady alone.
		EXPECT_THAT(log.Lines().empty() ? "" : log.Lines()[0].Text, testing::HasSubstr(std::string(complaint)));
	}
}

} // namespace Tavro
