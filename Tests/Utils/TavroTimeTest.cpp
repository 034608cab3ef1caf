#include "Utils/TavroTime.h"

#include "Utils/DeviceClock.h"
#include "Utils/TavroTimer.h"

#include <gtest/gtest.h>

#include <cstdlib>

namespace Tavro {

using namespace std::chrono_literals;

/// The device stands at a known moment, in a zone nine hours ahead.
class TavroTimeTest : public testing::Test {
protected:
	TavroTimeTest() { SetZone("KST-9"); }
	~TavroTimeTest() override
	{
		TavroTime::TuneUpTimestamp(DeviceTime);
		DeviceClock::Resume();
		unsetenv("TZ");
		tzset();
	}
	void SetZone(const char *zone)
	{
		setenv("TZ", zone, 1);
		tzset();
		DeviceClock::Stop(TavroTime::ToDateTime(DeviceTime));
	}

	static constexpr uint64_t DeviceTime = 1688428800000; // 2023-07-04 00:00:00
};

TEST_F(TavroTimeTest, FollowsTheServer)
{
	EXPECT_EQ(TavroTime::UtcNowULong(), DeviceTime);
	for(const int64_t ahead : {1500, -1500, 0}) {
		TavroTime::TuneUpTimestamp(DeviceTime + static_cast<uint64_t>(ahead));
		EXPECT_EQ(TavroTime::UtcNowULong(), DeviceTime + ahead);
		EXPECT_EQ(TavroTime::NowULong(), DeviceTime + 9 * 3600000 + ahead);
		EXPECT_EQ(TavroTime::UtcNow() - DateTime(2023, 7, 4), std::chrono::milliseconds(ahead));
	}
	DeviceClock::Advance(10s);
	EXPECT_EQ(TavroTime::UtcNowULong(), DeviceTime + 10000);
}

TEST_F(TavroTimeTest, NamesTheLocalDay)
{
	EXPECT_EQ(TavroTime::SimpleDate(), "2023/7/4");
	EXPECT_EQ(TavroTime::GetCurWeekString(), "tue");
	SetZone("EST5");
	EXPECT_EQ(TavroTime::SimpleDate(), "2023/7/3");
	EXPECT_EQ(TavroTime::GetCurWeekString(), "mon");
	EXPECT_THROW(TavroTime::SimpleDayOfWeek(Tavro::DayOfWeek(7)), std::out_of_range);
}

TEST_F(TavroTimeTest, RefusesTimestampsBeyondTheCalendar)
{
	EXPECT_THROW(TavroTime::ToDateTime(UINT64_MAX), std::out_of_range);
	EXPECT_THROW(TavroTime::ToDateTime(INT64_MIN), std::out_of_range);
	EXPECT_EQ(TavroTime::ToDateTime(int64_t{-1}).Year(), 1969);
}

TEST_F(TavroTimeTest, CountsDown)
{
	TavroTimer timer;
	EXPECT_FALSE(timer.IsOver());
	timer.StartTimer(5000);
	DeviceClock::Advance(4999ms);
	timer.Tick();
	EXPECT_FALSE(timer.IsOver());
	DeviceClock::Advance(1ms);
	timer.Tick();
	EXPECT_TRUE(timer.IsOver());
	timer.StopTimer();
	EXPECT_FALSE(timer.IsOver());
	timer.StartTimer(0);
	EXPECT_TRUE(timer.IsOver());
}

// The server's answers put the clock back by some milliseconds all the time.
TEST_F(TavroTimeTest, GoesOnCountingWhenTheClockIsPutBack)
{
	TavroTimer timer;
	timer.StartTimer(5000);
	DeviceClock::Advance(-20ms);
	timer.Tick();
	EXPECT_FALSE(timer.IsOver());
	DeviceClock::Advance(4999ms);
	timer.Tick();
	EXPECT_FALSE(timer.IsOver());
	DeviceClock::Advance(1ms);
	timer.Tick();
	EXPECT_TRUE(timer.IsOver());
}

} // namespace Tavro
