#include "Engine/EngineTest.h"
#include "Engine/Objects/MonoSingleton.h"

using namespace Tavro;

namespace {
std::string calls;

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
	void Say(std::string what) { calls += what + Owner().Name; }

	Ref<Tracer> Friend;
	Ref<Object> Part;
	std::vector<Ref<Tracer>> Others;
	int Number = 0;
	int _private = 0;
};
DESCRIBE(Tracer, Component, Friend, Part, Others, Number)

struct ITitled {
	virtual ~ITitled() = default;
	virtual std::string Title() = 0;
};

class Popup : public Component, public ITitled {
public:
	void Describe(Description &d) override;
	std::string Title() override { return Caption; }
	void Close()
	{
		Owner().DestroyNow();
		Caption = "closed";
		seen = Caption;
		Friend->Number = 1;
		seen = "never";
	}
	void Greet(std::string name) { seen = "hello " + name; }
	void Pick(int number) { seen = std::to_string(number); }

	Ref<Tracer> Friend;
	std::string Caption;
	static inline std::string seen;
};
DESCRIBE(Popup, Component, Friend, Caption, Close, Greet, Pick)
} // namespace

class Objects : public EngineTest {
protected:
	void SetUp() override { calls.clear(); }
	static std::string Take() { return std::exchange(calls, ""); }
};

TEST_F(Objects, LiveInOrder)
{
	auto tree = std::make_shared<Object>("a");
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
	EXPECT_TRUE(object.Send("Close"));
	EXPECT_EQ(Popup::seen, "closed") << "an absent reference ends the call";
	EXPECT_EQ(Failures(), 1);
	EXPECT_THROW(popup->Close(), Absent);
	using namespace TavroUtil;
	EXPECT_TRUE(!popup && !view && IsFakeNull(popup) && !IsNull(popup) && !IsAssigned(popup));
	EXPECT_TRUE(IsNull(Ref<Popup>()) && !IsFakeNull(Ref<Popup>()));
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

TEST_F(Objects, AreCopiedWithWhatPointsInside)
{
	Object &outside = Object::Make("outside"), &row = Object::Make("row"), &inner = Object::Make("inner", &row);
	row.SetActive(false);
	auto &a = row.Add<Tracer>(), &b = inner.Add<Tracer>();
	a.Friend = b;
	a.Part = outside;
	a.Number = 7;
	a._private = 5;
	a.Others = {b, nullptr, a};
	b.Friend = a;
	b.Part = inner;
	Ref<Tracer> copy = Clone(Ref(a), &outside);
	EXPECT_EQ(Take(), "") << "a copy stays as inactive as its original";
	copy->Owner().SetActive(true);
	EXPECT_EQ(Take(), "crowcinnereroweinner");
	EXPECT_TRUE(copy->Number == 7 && copy->_private == 0 && copy->Part == Ref(outside));
	EXPECT_TRUE(copy->Friend != Ref(b) && copy->Friend->Friend == copy && copy->Friend->Part == copy->Owner().Child("inner"));
	EXPECT_TRUE(copy->Others.size() == 3 && copy->Others[0] == copy->Friend && !copy->Others[1] && copy->Others[2] == copy);
}

TEST_F(Objects, AreFound)
{
	Object &a = Object::Make("a"), &b = Object::Make("b", &a), &c = Object::Make("c", &b);
	Object &hidden = Object::Make("hidden", &a);
	c.Add<Popup>();
	hidden.SetActive(false);
	hidden.Add<Tracer>();
	c.Tag = "here";
	EXPECT_TRUE(a.Below<ITitled>() && !a.Below<Tracer>() && a.Below<Tracer>(true) && !a.Get<Popup>());
	EXPECT_EQ(a.AllBelow<Object>().size(), 3u);
	EXPECT_TRUE(!b.Above<Popup>() && Object::Make("d", &c).Above<ITitled>());
	EXPECT_EQ(a.Child("b/c"), Ref(c));
	EXPECT_TRUE(!a.Child("c") && !a.Child(2) && a.Child(1) == Ref(hidden) && !a.Parent() && b.Parent() == Ref(a));
	EXPECT_TRUE(World::Find<Popup>() && !World::Find<Tracer>() && World::Find<Tracer>(true));
	EXPECT_TRUE(World::FindObject("/a/b/c") == Ref(c) && World::FindObject("b") == nullptr &&
	            World::FindTagged("here") == Ref(c));
}

TEST_F(Objects, ChangePlacesAndParents)
{
	Object &a = Object::Make("a");
	for(const char *name : {"0", "1", "2", "3"})
		Object::Make(name, &a).Add<Tracer>();
	auto order = [&] {
		std::string names;
		for(const auto &child : a.Children())
			names += child->Name;
		return names;
	};
	a.Child("1")->PlaceLast();
	EXPECT_EQ(order(), "0231");
	a.Child("3")->PlaceFirst();
	EXPECT_EQ(order(), "3021");
	a.Child("3")->SetIndex(2);
	EXPECT_EQ(order(), "0231");
	EXPECT_EQ(a.Child("3")->Index(), 2);
	Take();

	Object &off = Object::Make("off"), &two = *a.Child("2");
	off.SetActive(false);
	two.SetParent(&off);
	EXPECT_EQ(Take(), "d2");
	two.SetParent(nullptr);
	EXPECT_EQ(Take(), "e2");
	EXPECT_FALSE(two.Parent());
	EXPECT_THROW(a.SetParent(&*a.Child("0")), std::invalid_argument);
	a.DestroyChildrenNow();
	EXPECT_EQ(a.ChildCount(), 0);
}

TEST_F(Objects, KeepTheirMemoryForCallbacks)
{
	std::string said;
	Callback<int> dropped, kept;
	{
		Popup *popup = &Object::Make("popup", &Object::Make("above")).Add<Popup>();
		popup->Caption = "still here";
		dropped = {popup, [&](int) { said += "never"; }};
		kept = {Keep(popup),
		        [popup, &said](int n) { said += popup->Caption + " in " + popup->Owner().Name + std::to_string(n); }};
		popup->Owner().Parent()->DestroyNow();
	}
	World::Frame(0.01f);
	dropped(1);
	kept(1);
	EXPECT_EQ(said, "still here in popup1");
}

TEST_F(Objects, HearOfThingsWhileEnabled)
{
	struct Listener : Component {
		void OnEnable() override
		{
			heard->Add({WhileEnabled(), [this] { ++count; }});
		}
		Event<> *heard;
		int count = 0;
	};
	Event<> happens;
	Object &object = Object::Make("listener");
	object.SetActive(false);
	auto &listener = object.Add<Listener>();
	listener.heard = &happens;
	for(int round = 0; round < 3; ++round) {
		object.SetActive(true);
		happens();
		object.SetActive(false);
		happens();
	}
	EXPECT_EQ(listener.count, 3);
	happens.Add({listener.WhileEnabled(), [] { ADD_FAILURE() << "it is not enabled"; }});
	happens();
	EXPECT_TRUE(happens.IsEmpty());
}

namespace {
/// Deactivates, destroys or throws inside its own life-cycle calls.
class Trouble : public Component {
public:
	void Describe(Description &d) override;
	void OnCreate() override { Act("create"); }
	void OnEnable() override { Act("enable"); }
	void OnStart() override { Act("start"); }
	void OnFrame(float) override { Act("frame"); }
	void OnDisable() override { Act("disable"); }
	void OnDestroy() override { Act("destroy"); }
	void Act(const std::string &when)
	{
		if(when != When)
			return;
		if(What == "off")
			Owner().SetActive(false);
		if(What == "end")
			Owner().DestroyNow();
		if(What == "end all")
			Owner().Parent()->DestroyNow();
		if(What == "off and on") {
			Owner().SetActive(false);
			Owner().SetActive(true);
		}
		if(What == "copy") {
			When = "";
			Owner().Clone();
			Owner().Add<Tracer>();
		}
		if(What == "throw")
			throw 7;
	}

	std::string When, What;
};
DESCRIBE(Trouble, Component, When, What)
} // namespace

TEST_F(Objects, StandAnythingAtAnyMoment)
{
	for(std::string when : {"create", "enable", "start", "frame", "disable", "destroy"})
		for(std::string what : {"off", "end", "end all", "off and on", "copy", "throw"}) {
			if(what == "off and on" && (when == "enable" || when == "disable"))
				continue; // This would recurse forever.
			SCOPED_TRACE(what + " at " + when);
			Object &above = Object::Make("above"), &row = Object::Make("row");
			row.SetActive(false);
			row.Add<Tracer>();
			auto &trouble = row.Add<Trouble>();
			trouble.When = when;
			trouble.What = what;
			Object::Make("inner", &row).Add<Tracer>();
			Ref<Object> copy = row.Clone(&above);
			Take();
			copy->SetActive(true);
			World::Frame(0.02f);
			World::Frame(0.02f);
			copy.If([](Object &object) { object.DestroyNow(); });
			// In every case, each created component is destroyed once, and disabled as often as enabled.
			auto count = [&, all = Take()](const std::string &call) {
				int n = 0;
				for(size_t at = 0; (at = all.find(call, at)) != std::string::npos; ++at)
					++n;
				return n;
			};
			EXPECT_TRUE(what == "copy" || (count("crow") == 1 && count("xrow") == 1 && count("erow") == count("drow")));
			TearDown();
		}
}

TEST_F(Objects, ComeAndGoByTheThousand)
{
	Object &row = Object::Make("row");
	row.Add<Tracer>();
	for(int i = 0; i < 10000; ++i)
		row.Clone();
	World::Frame(0.02f);
	for(const auto &object : World::FindAll<Object>())
		object->Destroy();
	World::Frame(0.02f);
	EXPECT_FALSE(World::Find<Object>());
}

namespace {
class Service : public MonoSingleton<Service> {
public:
	void Describe(Description &d) override;
	void Init() override
	{
		MonoSingleton::Init();
		++inits;
	}
	void OnPreReload() override { ++reloads; }
	static inline int inits = 0, reloads = 0;
};
DESCRIBE(Service, MonoSingleton<Service>)
} // namespace

TEST_F(Objects, SingletonsAreMadeOnceAndMadeAgain)
{
	Service::inits = Service::reloads = 0;
	EXPECT_FALSE(Service::IsLoaded());
	Ref<Service> first = Service::Instance();
	EXPECT_TRUE(first && first == Service::Instance() && Service::inits == 1);
	EXPECT_EQ(first->Owner().Name, "[MS] Service");
	Ref<Object> second = Object::Make("second");
	second->Add<Service>();
	EXPECT_TRUE(!second && first && Service::inits == 1) << "a second one ends with its object";
	Service::Reload();
	EXPECT_TRUE(!first && !Service::IsLoaded() && Service::reloads == 1);
	Object::Make("placed").Add<Service>();
	EXPECT_EQ(Service::Instance()->Owner().Name, "placed");
	EXPECT_EQ(Service::inits, 2);
	World::Quit();
	EXPECT_TRUE(!Service::Instance() && Service::IsLoaded());
	SingletonBase::ApplicationIsQuitting = false;
}
