/*
 * Checks how assets are requested, counted and given back. A request does nothing inside the call;
 * `Update` later finishes it and calls back, with an empty result if it failed. Loads and living
 * instances each count as a use, and an asset is dropped with its last one. Every callback comes
 * with an owner, and here that is mostly a shared pointer that lives as long as the test.
 */
#include "Engine/Assets/Assets.h"

#include "Engine/Audio/AudioSource.h"
#include "Engine/Objects/World.h"
#include "Engine/Rendering/FigureBody.h"
#include "Engine/Scenes/Scene.h"

#include <gmock/gmock.h>

namespace Tavro {
namespace {

class AssetsTest : public testing::Test {
protected:
	// Runs before the members are destroyed, so objects still waiting to be removed go while
	// `assets` exists.
	~AssetsTest() override { World::Frame(0); }

	/// The owner of this test's callbacks.
	std::shared_ptr<int> test = std::make_shared<int>();
	Assets assets{"Content"};
};

TEST_F(AssetsTest, LoadsLaterCountsUsesAndTellsOfFailures)
{
	std::vector<Assets::Asset> loaded;
	for(const char *key : {"Snd_UI_Popup01", "Snd_UI_Popup01", "no.such.asset", "UI/Popup/NoSuchPopup"})
		assets.Load(key, {test, [&](Assets::Asset asset) { loaded.push_back(asset); }});
	EXPECT_EQ(assets.LoadingCount(), 4u);
	EXPECT_TRUE(loaded.empty()) << "inside the call";
	assets.Update();
	EXPECT_EQ(assets.LoadingCount(), 0u);
	ASSERT_EQ(loaded.size(), 4u);
	EXPECT_TRUE(dynamic_cast<Object *>(loaded[0].get()));
	EXPECT_EQ(loaded[0], loaded[1]);
	EXPECT_EQ(loaded[2], nullptr);
	EXPECT_EQ(loaded[3], nullptr);

	// Adds a third use to the two loads of the same key, so three releases succeed and the fourth
	// is refused.
	EXPECT_EQ(assets.LoadNow("Snd_UI_Popup01"), loaded[0]);
	for(bool isOurs : {true, true, true, false})
		EXPECT_EQ(assets.Release(loaded[0]), isOurs);
	EXPECT_FALSE(assets.Release(nullptr));
	// With no use left the asset was forgotten, so it is loaded anew and differs from the one kept
	// in `loaded`.
	EXPECT_NE(assets.LoadNow("Snd_UI_Popup01"), loaded[0]);
}

TEST_F(AssetsTest, OneBrokenCallbackOrOwnerHarmsNoOther)
{
	struct Owner : Mortal {
		bool wasCalled = false;
	};
	auto owner = std::make_unique<Owner>();
	int calls = 0;
	assets.Load("Snd_A", {test, [](Assets::Asset) { throw std::runtime_error("a screen that fails"); }});
	assets.Load("Snd_B", {owner.get(), [&](Assets::Asset) { ADD_FAILURE(); }});
	assets.Load("Snd_C", {test, [&](Assets::Asset) {
		                      ++calls;
		                      // Requested in the middle of an `Update`, this waits for the next
		                      // one, so `calls` is 1 first and then 2.
		                      assets.Load("Snd_D", {test, [&](Assets::Asset) { ++calls; }});
	                      }});
	// The owner dies before the `Update`, so its callback must be skipped.
	owner.reset();
	const int failures = World::failures;
	assets.Update();
	EXPECT_EQ(World::failures, failures + 1);
	EXPECT_EQ(calls, 1);
	assets.Update();
	EXPECT_EQ(calls, 2);
}

TEST_F(AssetsTest, TracksTheInstancesThatItMade)
{
	Ref<Object> parent = Object::Make("parent"), other = Object::Make("other"), gone = Object::Make("gone"), first, second;
	assets.Instantiate("Snd_UI_Popup01", parent.Get(), {test, [&](Ref<Object> made) { first = made; }});
	assets.Instantiate("Snd_UI_Popup01", nullptr, {test, [&](Ref<Object> made) { second = made; }});
	bool wasTold = false;
	assets.Instantiate("Snd_UI_Popup01", gone.Get(), {test, [&](Ref<Object> made) { wasTold = !made; }});
	// The parent is gone before the instance is made, so the callback gets an empty reference.
	gone->DestroyNow();
	assets.Update();
	ASSERT_TRUE(first && second && wasTold);
	EXPECT_EQ(first->Parent(), parent);
	EXPECT_EQ(first->Name, "Snd_UI_Popup01");
	EXPECT_EQ(first->Get<AudioSource>()->Group, "Ui");
	EXPECT_TRUE(Scene::IsRoot(*second));

	// This use belongs to the test. Once both instances are released it is the last one, so a
	// single `Release` succeeds.
	const Assets::Asset asset = assets.LoadNow("Snd_UI_Popup01");
	EXPECT_FALSE(assets.ReleaseInstance(*other));
	EXPECT_TRUE(assets.ReleaseInstance(*first));
	// `ReleaseInstance` leaves the removal of the object to the next frame.
	World::Frame(0);
	EXPECT_FALSE(first);
	// An instance that was destroyed with its scene is released automatically.
	second->DestroyNow();
	assets.Update();
	EXPECT_TRUE(assets.Release(asset));
	EXPECT_FALSE(assets.Release(asset));
	parent->DestroyNow();
	other->DestroyNow();
}

TEST_F(AssetsTest, MakesUnitsForModelsThatNobodyHasHeardOf)
{
	for(const char *key : {"monster.goblin", "lobby.character.mage.4", "monster.brand.new"}) {
		Ref<Object> unit;
		assets.Instantiate(key, nullptr, {test, [&](Ref<Object> made) { unit = made; }});
		assets.Update();
		ASSERT_TRUE(unit) << key;
		EXPECT_EQ(unit->Name, key);
		unit->SetPosition({1, 0, 2});
		// The figure is measured in the world, so doubling the scale must double the height from
		// the catalogue.
		unit->SetLocalScale({2, 2, 2});
		const Figure figure = unit->Get<FigureBody>()->Standing();
		EXPECT_TRUE(figure.Body);
		EXPECT_FLOAT_EQ(figure.Height, 2 * assets.Catalogue.Figure(key).Height) << key;
		EXPECT_EQ(figure.At, Vec3(1, 0, 2));
		unit->DestroyNow();
	}
}

} // namespace
} // namespace Tavro
