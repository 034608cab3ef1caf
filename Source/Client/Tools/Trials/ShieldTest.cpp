/*
 * Swaps the active parts each time more than a second has gathered.
 */
#include "ShieldTest.h"

namespace Tavro {

DESCRIBE(ShieldTest, Component, parts)

void ShieldTest::OnEnable()
{
	_count = 0;
	_time = 0;
}

void ShieldTest::OnFrame(float seconds)
{
	if((_time += seconds) > 1) {
		_count = 1 - _count;
		// The excess counts towards the next turn.
		_time -= 1;
	}
	SetPart();
}

void ShieldTest::SetPart()
{
	for(size_t i = 0; i < parts.size(); ++i)
		if(parts[i])
			parts[i]->SetActive((i == 0) == (_count == 0));
}

} // namespace Tavro
