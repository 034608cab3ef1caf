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

TEST_F(TavroLogTest, NamesTheClassThatSpeaks)
{
	EXPECT_EQ(Written([] { TavroLog::LogError("invalid equipInfo ({0})", 7); }), "error: [TavroLogTest] invalid equipInfo (7)\n");
	EXPECT_EQ(Written([] { TavroLog::LogError(TavroException("room {0}", 2)); }), "error: [TavroLogTest] room 2\n");
	EXPECT_EQ(Written([] { TavroLog::LogError({"corrupted", "UIManager"}); }), "error: [UIManager] corrupted\n");
}

// Callers pass texts that hold braces of their own, such as quoted JSON.
TEST_F(TavroLogTest, WritesWhatItCantFillAsItStands)
{
	EXPECT_EQ(Written([] { TavroLog::LogError("{"); }), "error: [TavroLogTest] {\n");
	EXPECT_EQ(Written([] { TavroLog::LogError("{\"a\": 1} {5}", 7); }), "error: [TavroLogTest] {\"a\": 1} {5}\n");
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
