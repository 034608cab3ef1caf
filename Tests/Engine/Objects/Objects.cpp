#include "Engine/Objects/World.h"

#include <gtest/gtest.h>

using namespace Tavro;
using namespace std;

namespace {
string calls;

class Tracer : public Component {
public:
	void Describe(Description &d) override;
	void OnCreate() override { Say("c"); }
	void OnEnable() override { Say("e"); }
	void OnStart() override { Say("s"); }
	void OnFixedStep() override { Say("|"); }
	void OnFrame(float) override { Say("f"); }
	void OnLateFrame() override { Say("l"); }
	void OnDisable() override { Say("d"); }
	void OnDestroy() override { Say("x"); }
	void Say(string what) { calls += what + Owner().Name; }

	Ref<Tracer> Friend;
	Ref<Object> Part;
	vector<Ref<Tracer>> Others;
	int Number = 0;
	int _private = 0;
};
DESCRIBE(Tracer, Component, Friend, Part, Others, Number)

struct ITitled {
	virtual ~ITitled() = default;
	virtual string Title() = 0;
};

class Popup : public Component, public ITitled {
public:
	void Describe(Description &d) override;
	string Title() override { return Caption; }
	void Close()
	{
		Owner().DestroyNow();
		Caption = "closed";
		seen = Caption;
		Friend->Number = 1;
		seen = "never";
	}
	void Greet(string name) { seen = "hello " + name; }
	void Pick(int number) { seen = to_string(number); }

	Ref<Tracer> Friend;
	string Caption;
	static inline string seen;
};
DESCRIBE(Popup, Component, Friend, Caption, Close, Greet, Pick)
} // namespace

class Objects : public testing::Test {
protected:
	void SetUp() override { calls.clear(); }
	void TearDown() override
	{
		for(const auto &root : World::FindAll<Object>(true))
			root.If([](Object &object) { object.DestroyNow(); });
		World::Frame(0);
	}
	static string Take() { return exchange(calls, ""); }
};

TEST_F(Objects, LiveInOrder)
{
	auto tree = make_shared<Object>("a");
	tree->Add<Tracer>();
	Object &a = Object::Make("root");
	Object &b = Object::Make("b", tree.get()), &c = Object::Make("c", tree.get());
	b.Add<Tracer>();
	c.Add<Tracer>();
	c.SetActive(false);
	EXPECT_EQ(Take(), "") << "nothing wakes up outside of the world";
	Object &live = tree->Clone(&a);
	EXPECT_EQ(Take(), "cacbeaeb") << "all are created before the first is enabled";
	World::Frame(0.02f);
	EXPECT_EQ(Take(), "sasb|a|bfafblalb");
	live.Child("c")->SetActive(true);
	EXPECT_EQ(Take(), "ccec");
	live.Get<Tracer>()->SetEnabled(false);
	live.SetActive(false);
	EXPECT_EQ(Take(), "dadbdc");
	live.DestroyNow();
	EXPECT_EQ(Take(), "xaxbxc");
}

TEST_F(Objects, GoOnInTheirOwnCodeAfterTheirEnd)
{
	Object &object = Object::Make("popup");
	Ref<Popup> popup = object.Add<Popup>();
	Ref<ITitled> view = object.Get<ITitled>();
	popup->Caption = "title";
	EXPECT_EQ(view->Title(), "title");
	int failures = World::failures;
	EXPECT_TRUE(object.Send("Close"));
	EXPECT_EQ(Popup::seen, "closed") << "an absent reference ends the call";
	EXPECT_EQ(World::failures, failures + 1);
	EXPECT_TRUE(!popup && !view && IsFakeNull(popup) && !IsNull(popup) && !IsAssigned(popup));
	EXPECT_THROW(popup->Close(), Absent);
	EXPECT_TRUE(IsNull(Ref<Popup>()));
}

TEST_F(Objects, AreDestroyedNowSoonOrLater)
{
	Ref<Object> soon = Object::Make("s"), later = Object::Make("l");
	later->Add<Tracer>();
	soon->Destroy();
	later->DestroyAfter(0.1f);
	EXPECT_TRUE(soon);
	World::Frame(0.05f);
	EXPECT_TRUE(!soon && later);
	World::Run(0.1f);
	EXPECT_FALSE(later);
	EXPECT_TRUE(calls.ends_with("dlxl")) << calls;
}
