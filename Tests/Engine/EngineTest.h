#pragma once

#include "Engine/Objects/World.h"
#include "Engine/Scenes/Scene.h"

#include <gtest/gtest.h>

namespace Tavro {

/// Empties the world after each test, and counts the guarded calls that failed in it.
class EngineTest : public testing::Test {
protected:
	void TearDown() override
	{
		for(const auto &object : World::FindAll<Object>(true))
			object.If([](Object &present) { present.DestroyNow(); });
		World::Frame(0);
	}
	/// What is still loading goes, too.
	static void UnloadScenes()
	{
		std::shared_ptr<AsyncOperation> last;
		for(int i = 0; i < 30; ++i)
			last = Scene::Unload(i);
		while(!last->IsDone())
			World::Frame(0);
	}
	int Failures() const { return World::failures - _failures; }

private:
	int _failures = World::failures;
};

} // namespace Tavro
