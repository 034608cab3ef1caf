#include "Utils/Callback.h"

#include <gtest/gtest.h>

#include <string>

namespace Tavro {

namespace {

struct Popup : Mortal {
	using Mortal::Vanish;
	int Redraws = 0;
};

} // namespace

TEST(Callback, IsDroppedWithItsOwner)
{
	Popup popup;
	const Callback<int> redraw(&popup, [&popup](int times) { popup.Redraws += times; });
	redraw(2);
	popup.Vanish();
	redraw(3);
	EXPECT_EQ(popup.Redraws, 2);
	EXPECT_FALSE(redraw);
	Callback<>()();
}

TEST(Callback, RunsOnForWhatIsKept)
{
	auto popup = std::make_shared<Popup>();
	Popup &kept = *popup;
	const Callback<> redraw(std::move(popup), [&kept] { ++kept.Redraws; });
	kept.Vanish();
	redraw();
	EXPECT_EQ(kept.Redraws, 1);
}

TEST(Event, CallsThoseWhoWereThereWhenItBegan)
{
	Popup popup;
	Event<> event;
	std::string heard;
	Event<>::Token first = 0, second = 0;
	first = event.Add({&popup, [&] {
		                   heard += "a";
		                   event.Remove(first);
		                   event.Remove(second);
		                   event.Add({&popup, [&] { heard += "c"; }});
	                   }});
	second = event.Add({&popup, [&] { heard += "b"; }});
	event();
	EXPECT_EQ(heard, "ab");
	event();
	EXPECT_EQ(heard, "abc");
	popup.Vanish();
	EXPECT_TRUE(event.IsEmpty());
}

} // namespace Tavro
