#include "HttpConnection/DownloadManager.h"

#include "Engine/Device/Device.h"
#include "Engine/EngineTest.h"
#include "Engine/Net/LoopbackNetwork.h"
#include "Utils/LogRecorder.h"
#include "Utils/TavroFile.h"

#include <gmock/gmock.h>

#include <filesystem>
#include <fstream>

namespace Tavro {

namespace fs = std::filesystem;
using testing::ElementsAre;

/// A device whose folder lies below one with a misleading name, and a server inside the process.
class DownloadManagerTest : public EngineTest {
protected:
	DownloadManagerTest()
	{
		Device::Use<Device>(root);
		Network::Use<LoopbackNetwork>().Serve("http://files/", [](const WebRequest &request) {
			// One file is missing; another never comes.
			const int status = request.Address.ends_with("/b") ? 404 : request.Address.ends_with("/never") ? 0 : 200;
			return WebAnswer{.Status = status, .Body = "bytes of " + request.Address};
		});
		fs::create_directories(root / "package/GameData");
		Device::Get().ContentFolder = root / "package";
	}
	~DownloadManagerTest() override
	{
		fs::remove_all(root.parent_path());
		Device::Drop();
		Network::Drop();
	}
	// Twenty frames of a sixtieth make a third of a second, which is too short for a request to
	// time out; GivesUpOnASilentServer relies on that.
	void Run(int frames = 20)
	{
		for(int i = 0; i < frames; ++i) {
			World::Frame(1 / 60.f);
			Network::Get().Update(1 / 60.f);
		}
	}
	// Puts the word before the text that the manager passes, so heard keeps the callbacks in the
	// order of their calls. The lambda reaches heard through this and must not run once the
	// fixture is gone.
	DownloadManager::OnDownloaded Note(std::string word)
	{
		return {heard, [this, word](const std::string &text) { heard->push_back(word + text); }};
	}
	std::string Path(std::string_view name) const { return (root / name).string(); }

	// The process number keeps test runs side by side apart. The extra level "data" means that
	// "../other" still lies inside the folder which the destructor removes.
	const fs::path root = fs::temp_directory_path() / ("lang_rev_" + std::to_string(getpid())) / "data";
	std::shared_ptr<std::vector<std::string>> heard = std::make_shared<std::vector<std::string>>();
};

TEST_F(DownloadManagerTest, GoesOnAfterAFailure)
{
	const std::string folder = DownloadManager::GameDataDownloadPathRoot();
	TavroFile::WriteFile(Path(""), "b", "as it was");
	auto downloads = DownloadManager::Instance();
	// The failure of "b" is told once and does not stop "c"; the end is told once with the folder,
	// and DownloadCount includes the failed file.
	downloads->DownloadGameData("http://files/x", folder, {"a", "b", "c"}, Note("done "), Note("failed: "));
	Run();
	EXPECT_THAT(*heard, ElementsAre("failed: the server answered with status 404", "done " + folder));
	EXPECT_EQ(downloads->DownloadCount, 3);
	EXPECT_EQ(TavroFile::ReadFile(folder, "a"), "bytes of http://files/x/a");
	EXPECT_TRUE(TavroFile::ReadFile(folder, "c"));
	EXPECT_EQ(TavroFile::ReadFile(folder, "b"), std::nullopt);

	// Without a callback for failures, the other one hears of them; what was there stays.
	heard->clear();
	downloads->DownloadFile("http://files", Path(""), "b", Note("done "));
	Run();
	EXPECT_THAT(*heard, ElementsAre("done "));
	EXPECT_EQ(TavroFile::ReadFile(Path(""), "b"), "as it was");
}

TEST_F(DownloadManagerTest, CopiesOutOfThePackageOnly)
{
	TavroFile::WriteFile(Path("package/GameData"), "a", "shipped");
	auto downloads = DownloadManager::Instance();
	const std::string package = Device::Get().PackageFolder() + "/GameData/", folder = Path("current");
	// "b" is not in the package, yet this call accounts for a single note, the "done" at its end.
	downloads->DumpGameData(folder, {package + "b", package + "a"}, Note("done "), Note("failed "));
	// No web address opens a file here, and no list leads out of the package.
	downloads->DownloadFile("file://" + package, folder, "a", Note("done "), Note("failed "));
	// This resolves to current/a below root, which the first copy puts there, so the refusal is
	// not for want of a file.
	downloads->DumpFile(package + "../../current/a", folder, Note("done "), Note("failed "));
	Run();
	ASSERT_EQ(heard->size(), 3u);
	EXPECT_EQ(heard->at(0), "done " + folder);
	EXPECT_TRUE(heard->at(1).starts_with("failed "));
	EXPECT_TRUE(heard->at(2).starts_with("failed "));
	EXPECT_EQ(TavroFile::ReadFile(folder, "a"), "shipped");
}

TEST_F(DownloadManagerTest, FailsWhereItCannotWrite)
{
	// A plain file holds the name, so no folder can be made there. The other two folders lie
	// outside the device's own.
	std::ofstream(root / "current") << "a file, not a folder";
	auto downloads = DownloadManager::Instance();
	for(const std::string &folder : {Path("current"), std::string("/elsewhere"), Path("../other")})
		downloads->DownloadFile("http://files", folder, "a", Note("done "), Note("failed "));
	downloads->DownloadFile("http://files", Path("x"), "..", Note("done "), Note("failed "));
	Run();
	// From here on the device has no folder given, so the path is asked for anew. With three
	// folders and one file name before it, this makes five failures.
	Device::Use<Device>();
	downloads->DownloadFile("http://files", DownloadManager::GameDataDownloadPathRoot(), "a", Note("done "), Note("failed "));
	Run();
	ASSERT_EQ(heard->size(), 5u);
	for(const std::string &word : *heard)
		EXPECT_TRUE(word.starts_with("failed ")) << word;
}

TEST_F(DownloadManagerTest, GivesUpOnASilentServer)
{
	DownloadManager::Instance()->DownloadGameData("http://files", Path("x"), {"never", "a"}, Note("done "), Note("failed: "));
	Run();
	EXPECT_TRUE(heard->empty());
	// A single step of a minute brings the timeout without real waiting. The frames after it let
	// the queue go on to "a", so the batch still ends with "done".
	Network::Get().Update(60);
	Run();
	EXPECT_THAT(*heard, ElementsAre("failed: no answer in time", "done " + Path("x")));
}

TEST_F(DownloadManagerTest, ForgetsWhatWaits)
{
	auto downloads = DownloadManager::Instance();
	downloads->DownloadGameData("http://files", Path("x"), {"a", "c"}, Note("done "), Note("failed "));
	// At this point "a" is under way and "c" waits. Neither callback of the batch is called any
	// more, while "d", queued afterwards, is not affected.
	downloads->ClearQueue();
	downloads->DownloadFile("http://files", Path("y"), "d", Note("done "));
	Run();
	EXPECT_THAT(*heard, ElementsAre("done " + Path("y")));
	// The first was on its way already.
	EXPECT_TRUE(TavroFile::ReadFile(Path("x"), "a"));
	EXPECT_FALSE(TavroFile::ReadFile(Path("x"), "c"));

	// One that fails on its way still leaves its line in the log, and its folder.
	const LogRecorder log(LogChannel::Error);
	downloads->DownloadFile("http://files", Path("z"), "b", Note("done "));
	downloads->ClearQueue();
	Run();
	ASSERT_EQ(log.Lines().size(), 1u);
	EXPECT_TRUE(log.Lines()[0].Text.ends_with("Fail to download file http://files/b"));
	EXPECT_TRUE(fs::is_directory(Path("z")));
}

TEST_F(DownloadManagerTest, ResetsWhatCanBeFetchedAgain)
{
	// Only the part of a path below the device's folder may count, since root itself lies under a
	// name with "lang" and "rev" in it. Place matters too: lang/current/a goes while
	// current/a.json stays, and cache/lang stays while lang/b goes.
	const std::string_view gone[] = {"revisionInfo.pb", "device_settings", "a.log", "lang/current/a", "lang/b", "rev_3/a"},
	                       kept[] = {"version.xml", "current/a.json", "cache/lang", "preferences"};
	for(const auto &files : {std::span<const std::string_view>(gone), std::span<const std::string_view>(kept)})
		for(const std::string_view file : files) {
			fs::create_directories((root / file).parent_path());
			std::ofstream(root / file) << "x";
		}
	auto downloads = DownloadManager::Instance();
	const RoutineHandle reset = downloads->StartRoutine(downloads->ResetDownloadFolder());
	Run(40);
	// The reset runs over several frames at most; the files are worth looking at only once it has
	// ended.
	EXPECT_FALSE(reset.IsRunning());
	for(const std::string_view file : gone)
		EXPECT_FALSE(fs::exists(root / file)) << file;
	for(const std::string_view file : kept)
		EXPECT_TRUE(fs::exists(root / file)) << file;
}

} // namespace Tavro
