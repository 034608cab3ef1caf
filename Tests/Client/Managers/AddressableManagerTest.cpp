/*
 * Checks how AddressableManager loads assets by key, pools their instances and lets go of both.
 * Loading takes frames, so a test asks, calls Wait and only then looks at the result; what it does
 * before Wait happens while the load is still pending. The manager is one instance shared by all
 * tests, which is why the fixture waits at the start and disposes at the end.
 */
#include "Client/Managers/AddressableManager.h"
#include "Client/Game/Combat/UnitModelResource.h"
#include "Client/Managers/ResourceManager.h"
#include "Engine/EngineTest.h"
#include "Engine/UI/GameLoop.h"

namespace Tavro {

class AddressableManagerTest : public EngineTest {
protected:
	/// Waits for what an earlier test was still loading.
	AddressableManagerTest() { Wait(); }
	~AddressableManagerTest() override { Manager.Dispose(); }
	static void Wait()
	{
		for(int i = 0; i < 10; ++i)
			GameLoop::Frame(1 / 60.f);
	}

	AddressableManager &Manager = AddressableManager::Instance();
};

// The count is a total to reach and not a number to add: after 4, asking for 2 neither makes more
// nor removes any.
TEST_F(AddressableManagerTest, PreloadParksAsManyAsAskedFor)
{
	for(const int count : {4, 2}) {
		Manager.Preload("monster.pooled", count);
		Wait();
		EXPECT_EQ(Manager.GetPoolInfo("monster.pooled"), "monster.pooled - using : 0 / total : 4");
	}
}

TEST_F(AddressableManagerTest, NeitherKindOfPoolTakesTheInstancesOfTheOther)
{
	const Ref<Object> byPath = ResourceManager::Instance()->Instantiate("UI/Sct/UI_Sct_Message", true, {}, 3);
	// The instance handed out counts as one of the three asked for.
	EXPECT_EQ(std::ranges::count_if(World::FindAll<Object>(true), [&](const auto &one) { return one->Name == byPath->Name; }), 3);
	// GiveBack refuses an instance that came from the pool of ResourceManager.
	EXPECT_FALSE(Manager.GiveBack(byPath));
	Ref<Object> byKey;
	Manager.InstantiatePool("monster.single", 1, {}, true,
	                        {&Manager, [&](const auto &, const auto &, Ref<Object> made) { byKey = made; }});
	Wait();
	EXPECT_FALSE(ResourceManager::IsPooledObject(*byKey));
}

TEST_F(AddressableManagerTest, ACallerDestroyedDuringTheLoadLeavesNoInstanceBehind)
{
	const Ref<Object> caller = ResourceManager::Instance()->Instantiate("UI/Sct/UI_Sct_Message", false, {});
	Manager.InstantiatePool("monster.single", 1, caller, true, {caller.Get(), [](const auto &, const auto &, Ref<Object>) {}});
	// Destroyed before any frame has run, so the load is still under way and finishes without its
	// caller.
	caller->DestroyNow();
	Wait();
	// Shows that the load did finish; otherwise finding no instance would prove nothing.
	ASSERT_TRUE(Manager.IsLoaded("monster.single"));
	EXPECT_TRUE(World::FindAll<UnitModelResource>(false).empty());
}

TEST_F(AddressableManagerTest, TheAssetGoesWithItsLastInstance)
{
	Ref<Object> instance;
	Manager.InstantiatePool("monster.single", 1, {}, true,
	                        {&Manager, [&](const auto &, const auto &, Ref<Object> made) { instance = made; }});
	Wait();
	EXPECT_TRUE(Manager.IsLoaded("monster.single"));
	instance->DestroyNow();
	// No Wait here: the asset has to be gone as soon as its last instance is.
	EXPECT_FALSE(Manager.IsLoaded("monster.single"));
}

TEST_F(AddressableManagerTest, DisposeSparesTheInstancesOfAKeptKeyButForgetsItsAsset)
{
	Ref<Object> kept, other;
	Manager.InstantiatePool("monster.kept", 1, {}, true,
	                        {&Manager, [&](const auto &, const auto &, Ref<Object> made) { kept = made; }});
	Manager.InstantiatePool("monster.other", 1, {}, true,
	                        {&Manager, [&](const auto &, const auto &, Ref<Object> made) { other = made; }});
	Wait();
	ASSERT_TRUE(kept && other);
	// Spares the instance of this key, but not the loaded asset, so the key has to be loaded again
	// afterwards.
	Manager.DontReleaseOnDispose("monster.kept");
	Manager.Dispose();
	Wait();
	EXPECT_TRUE(kept);
	EXPECT_FALSE(other);
	EXPECT_FALSE(Manager.IsLoaded("monster.kept"));
	Manager.Load("monster.kept");
	Wait();
	EXPECT_TRUE(Manager.IsLoaded("monster.kept"));
	// The mark would outlast this test in the shared manager, so it is taken back before the
	// fixture disposes.
	Manager.ReleaseOnDispose("monster.kept");
}

TEST_F(AddressableManagerTest, OfAFailedLoadOnlyThoseHearWhoJoinedIt)
{
	std::string heard;
	for(const char *asker : {"first", "second"})
		Manager.Load("no such key", asker, {&Manager, [&](const auto &, const std::string &id, const auto &) { heard += id; }});
	// Both calls share one load. The asker that started it is not told of the failure, so just
	// "second" is heard.
	EXPECT_EQ(Manager.LoadingAssetCount(), 1);
	Wait();
	EXPECT_EQ(heard, "second");
}

} // namespace Tavro
