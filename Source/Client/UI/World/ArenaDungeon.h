#pragma once

#include "Client/UI/Screens/Errand.h"
#include "Client/UI/World/MapNode.h"

namespace Tavro {

/// The way into the arena. Leagues have none.
class ArenaDungeon : public MapNode {
public:
	void Describe(Description &d) override;
	void OnCreate() override;

	void OnClick();
	void OnDisabledClick();
	void Trigger() override { OnClick(); }

private:
	Errand _info;
};

} // namespace Tavro
