/*
 * Follows scenes through loading, adding, persisting and unloading. A small component writes down
 * its creation, enabling and end in one shared string, and the test compares and empties this
 * string after each step, so the order of events counts as much as the result.
 */
#include "Engine/EngineTest.h"
#include "Engine/Scenes/Scene.h"
#include "Engine/Templates/Template.h"

using namespace Tavro;

namespace {
std::string heard;

class Root : public Component {
public:
	void Describe(Description &d) override;
	void OnCreate() override { heard += "+" + Owner().Name; }
	// Writes "!" if the world can already find a component of this kind, and "?" if not.
	void OnEnable() override { heard += World::Find<Root>() ? "!" : "?"; }
	void OnDestroy() override { heard += "-" + Owner().Name; }
	Ref<Object> Guest;
};
DESCRIBE(Root, Component, Guest)
} // namespace

TEST_F(EngineTest, ScenesComeAndGo)
{
	heard.clear();
	Scene::SetBuildOrder({"One", "Two", "Empty"});
	// b refers to c, which comes after it, so the reference can be filled only once the whole
	// scene exists.
	Template::Define("Scenes/One", R"(<Scene> <Root name="a"/> <Root name="b" guest="c"/> <Object name="c"/> </Scene>)");
	Template::Define("Scenes/Two", R"(<Scene> <Root name="d"/> </Scene>)");
	// The build order has the indices 0 to 2.
	EXPECT_FALSE(Scene::Load(3));

	Object &kept = Object::Make("kept");
	auto load = Scene::Load(0);
	std::string order;
	load->OnComplete([] { heard += "done"; });
	EXPECT_EQ(load->Progress(), 0);
	// The first frame loads without creating anything; the second creates the objects, enables
	// them and then calls the listener.
	World::Frame(.01f);
	EXPECT_TRUE(load->Progress() > .5f && !load->IsDone() && heard.empty());
	World::Frame(.01f);
	EXPECT_TRUE(load->IsDone() && load->Progress() == 1);
	EXPECT_EQ(std::exchange(heard, ""), "+a+b!!done") << "a scene is created as a whole, then told of";
	Scene *one = Scene::Find(0);
	ASSERT_TRUE(one && &Scene::Active() == one && one->Roots().size() == 3);
	Object &b = *World::FindObject("/b");
	EXPECT_TRUE(b.Get<Root>()->Guest && Scene::IsRoot(b) && !b.Parent() && b.Scene() == one);

	Scene::Load(1, Scene::Additive);
	World::Run(.05f, .01f);
	EXPECT_TRUE(std::exchange(heard, "") == "+d!" && &Scene::Active() == one && Scene::Find(1));
	// New objects go to the active scene, so "new" disappears when this one is unloaded.
	Scene::SetActive(*Scene::Find(1));
	EXPECT_EQ(Object::Make("new").Scene(), Scene::Find(1));
	// Takes b out of its scene: the next load then ends only a.
	Scene::Persist(b);
	auto unload = Scene::Unload(1);
	World::Run(.05f, .01f);
	EXPECT_TRUE(std::exchange(heard, "") == "-d" && unload->IsDone() && !Scene::Find(1) && !World::FindObject("new"));

	Scene::Load(2);
	World::Run(.05f, .01f);
	EXPECT_TRUE(std::exchange(heard, "") == "-a" && !Scene::Find(0) && Scene::Find(2)->Roots().empty());
	EXPECT_TRUE(b.IsActive() && kept.IsActive() && Scene::Active().Name() == "Empty");
	Scene::Unload(2);
	World::Run(.05f, .01f);
	EXPECT_EQ(Scene::Loaded().size(), 1u);
	// Definitions outlive a test, so they are dropped here.
	Template::Forget();
}
