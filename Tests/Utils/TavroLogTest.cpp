#include "Utils/TavroLog.h"

#include "Utils/TavroException.h"
#include "Utils/TavroLogClient.h"

#include <gtest/gtest.h>

#include <thread>

namespace Tavro {

class TavroLogTest : public testing::Test {
protected:
	TavroLogTest() { TavroLog::Initialize(std::make_shared<TavroLogClient>()); }

	static std::string Written(const auto &log)
	{
		testing::internal::CaptureStderr();
		log();
		return testing::internal::GetCapturedStderr();
	}
};

namespace {

// Free functions bear the name of their file under every compiler.
void Log(const auto &format, const auto &...args)
{
	TavroLog::LogError(format, args...);
}

} // namespace

TEST_F(TavroLogTest, NamesTheClassThatLogs)
{
	EXPECT_EQ(Written([] { Log("invalid equipInfo ({0})", 7); }), "error: [TavroLogTest] invalid equipInfo (7)\n");
	EXPECT_EQ(Written([] { Log(TavroException("room {0}", 2)); }), "error: [TavroLogTest] room 2\n");

	const std::pair<const char *, const char *> cases[] = {
	    {"void Tavro::UserManager::Init(int)", "UserManager"},
	    {"Tavro::UserManager::Init(Tavro::Key)::<lambda()>", "UserManager"},
	    {"std::function<void(int)> Tavro::UserManager::Hook() const", "UserManager"},
	    {"static T* Tavro::Pool<T, std::vector<T> >::Take() [with T = int]", "Pool"},
	    {"std::string Tavro::Describe(int)", "Receipts"},
	    {"void Tavro::{anonymous}::Check()", "Receipts"},
	    {"", "Receipts"},
	};
	for(const auto &[function, name] : cases)
		EXPECT_EQ((LogSite{"Source/Client/Receipts.cpp", function}).Class(), name) << function;
}

// Callers pass texts that hold braces of their own, such as quoted JSON.
TEST_F(TavroLogTest, WritesWhatItCantFillAsItStands)
{
	EXPECT_EQ(Written([] { Log("{"); }), "error: [TavroLogTest] {\n");
	EXPECT_EQ(Written([] { Log("{\"a\": 1} {5}", 7); }), "error: [TavroLogTest] {\"a\": 1} {5}\n");
}

TEST_F(TavroLogTest, ChangesSinksWhileOthersSpeak)
{
	struct Silent : ITavroLog {
		void Debug(const LogMessage &) override {}
		void Info(const LogMessage &) override {}
		void Warn(const LogMessage &) override {}
		void Error(const LogMessage &message) override { Last = message.Text; }
		void Fatal(const LogMessage &) override {}
		std::string Last;
	};
	const auto kept = std::make_shared<Silent>();
	TavroLog::Initialize(std::make_shared<Silent>());
	std::thread speaker([] {
		for(int i = 0; i < 1000; ++i)
			TavroLog::LogError("{0}", i);
	});
	for(int i = 0; i < 1000; ++i)
		TavroLog::Initialize(std::make_shared<Silent>());
	speaker.join();

	EXPECT_TRUE(TavroLog::Initialize(kept));
	EXPECT_FALSE(TavroLog::Initialize(nullptr));
	TavroLog::LogError("still here");
	EXPECT_EQ(kept->Last, "still here");
}

} // namespace Tavro
