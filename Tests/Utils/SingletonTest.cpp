#include "Utils/Singleton.h"

#include "Utils/TavroValue.h"

#include <gtest/gtest.h>

namespace Tavro {

namespace {

struct Service : Singleton<Service> {
	void Init() override
	{
		++SetUps;
		IsReachable = &Instance() == this;
	}
	int SetUps = 0;
	bool IsReachable = false;
};

} // namespace

TEST(Singleton, IsSetUpOnceAndInPlaceByThen)
{
	Service &service = Service::Instance();
	EXPECT_EQ(&Service::Instance(), &service);
	EXPECT_EQ(service.SetUps, 1);
	EXPECT_TRUE(service.IsReachable);

	{
		Service other;
		Service::InitSingleton(&other);
		Service::InitSingleton(nullptr);
		EXPECT_EQ(&Service::Instance(), &other);
		EXPECT_EQ(other.SetUps, 0);
	}
	EXPECT_EQ(&Service::Instance(), &service);
}

TEST(TavroValue, KnowsWhatItWas)
{
	TavroValue<int> value(3);
	EXPECT_FALSE(value.IsUpdated());
	EXPECT_EQ(value.Set(5), 5);
	EXPECT_TRUE(value.IsUpdated());
	EXPECT_EQ(value.Prev, 3);
	value.OnUpdated();
	value.Set(5);
	EXPECT_FALSE(value.IsUpdated());
}

} // namespace Tavro
