#include "Client/Managers/VersionManager.h"
#include "Engine/Device/Device.h"
#include "Engine/Net/LoopbackNetwork.h"
#include "Engine/Objects/World.h"
#include "HttpConnection/AppVersionInfo.h"
#include "HttpConnection/DownloadManager.h"

#include <gmock/gmock.h>

namespace Tavro {
namespace {

/// Runs the check of a build against what a content server has.
struct VersionManagerTest : testing::Test {
	~VersionManagerTest() override
	{
		AppVersionInfo::Instance() = _info;
		Network::Drop();
		Device::Drop();
		std::filesystem::remove_all(_folder);
	}
	bool Check(ServerMode mode, const std::string &version)
	{
		AppVersionInfo::Instance().Mode = mode;
		AppVersionInfo::Instance().MarketVersion = version;
		versions.CdnRoot = "http://content";
		struct Runner : Component {
			void Run(Routine routine) { StartRoutine(std::move(routine)); }
		};
		Runner &runner = Object::Make("Runner").Add<Runner>();
		runner.Run(versions.LoadVersionProc());
		for(int frame = 0; frame < 200 && !versions.IsDone; ++frame) {
			World::Frame(0.02f);
			network.Update(0.02);
		}
		runner.Owner().DestroyNow();
		return versions.IsDone;
	}

	const std::filesystem::path _folder = std::filesystem::temp_directory_path() / "tavro-versions";
	const AppVersionInfo _info = AppVersionInfo::Instance();
	Device &device = Device::Use<Device>(_folder);
	LoopbackNetwork &network = Network::Use<LoopbackNetwork>();
	VersionManager versions;
};

TEST_F(VersionManagerTest, TheVersionDecidesOverTheServers)
{
	std::string asked;
	network.Serve("http://content/version/version.xml", [](const WebRequest &) {
		return WebAnswer{
		    200,
		    "<version><element device='win32' min='1.4.0' cur='1.5.0' review='1.4.2.9' review2='1.3.0' download='https://store'/>"
		    "<element min='9'/></version>"};
	});
	network.Serve("http://content/connect/", [&](const WebRequest &request) {
		asked = request.Address.substr(request.Address.rfind('/') + 1);
		return WebAnswer{200, "<connect><element url='http://a' name_en='A' name_ko='가' server_id='KR'/><element url='http://b' "
		                      "name_en='B'/><element/></connect>"};
	});
	for(const auto &[mode, version, connectMode, file, tag] :
	    {std::tuple{ServerMode::Release, "1.4.2", "review", "connect_review.xml", "[r]"},
	     {ServerMode::Release, "1.3.0", "review2", "connect_review2.xml", "[r2]"},
	     {ServerMode::Release, "1.3.9", "update", "connect_live.xml", ""},
	     {ServerMode::Release, "1.6.0", "qa", "connect_qa.xml", "[q]"},
	     {ServerMode::Release, "1.5.0.7", "live", "connect_live.xml", ""},
	     {ServerMode::Test, "1.5.0", "test", "connect_test.xml", "[t]"},
	     {ServerMode::Development, "x", "development", "connect_dev.xml", "[A]"}}) {
		EXPECT_TRUE(Check(mode, version)) << version;
		EXPECT_EQ(versions.ConnectMode, connectMode);
		EXPECT_EQ(asked, file);
		EXPECT_EQ(versions.ConnectModeSimple(), tag);
		ASSERT_EQ(versions.ServerList.size(), 2u);
		EXPECT_EQ(versions.ServerList[0].ServerId, versions.ConnectMode == "live" ? "GLOBAL" : "KR");
		EXPECT_EQ(versions.ServerList[1].ServerId, "GLOBAL");
	}
	EXPECT_EQ(versions.UpdateUrl, "https://store");
}

TEST_F(VersionManagerTest, WithoutListsOnlyDevelopersGoOn)
{
	EXPECT_TRUE(Check(ServerMode::Development, "1.0.0"));
	EXPECT_TRUE(versions.ServerList.empty());
	EXPECT_FALSE(Check(ServerMode::Release, "1.0.0"));
}

TEST(Version, IsReadAsFarAsItGoes)
{
	using Version = VersionManager::Version;
	EXPECT_EQ(VersionManager::StringToVersionArray("1.2.3"), (Version{1, 2, 3, 0}));
	EXPECT_EQ(VersionManager::StringToVersionArray("1.2.x"), (Version{1, 2, 0, 0}));
	EXPECT_EQ(VersionManager::StringToVersionArray("1.2.3.4.5"), (Version{1, 2, 3, 4}));
	EXPECT_EQ(VersionManager::StringToVersionArray(""), Version{});
	EXPECT_EQ(VersionManager::Compare({1, 2, 3, 4}, {1, 2, 3, 5}), 1);
	EXPECT_EQ(VersionManager::Compare3({1, 2, 3, 4}, {1, 2, 3, 5}), 0);
}

} // namespace
} // namespace Tavro
