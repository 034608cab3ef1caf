#pragma once

#include "Engine/Objects/Object.h"

namespace Tavro {

/// Logs the load times of two kinds of models.
class AsyncLoadTest : public Component {
public:
	void Describe(Description &d) override;
	void OnStart() override { Test1(); }

	void Test1() { Load(1, "character.mage.4", TestCount, 0); }
	void Test2() { Load(2, "character.warrior.4", 1, 3); }

private:
	static constexpr int TestCount = 1, RowLength = 30;

	void Load(int test, const char *key, int count, float height);

	double _start = 0;
	int _complete = 0;
};

} // namespace Tavro
