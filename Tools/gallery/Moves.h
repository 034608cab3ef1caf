#pragma once

#include "Engine/Animation/Clip.h"
#include "Engine/UI/StageView.h"

namespace Tavro {

/// A movement of a figure as a strip of moments, one beside the other.
class MoveStrip : public StageView {
public:
	void Describe(Description &d) override;
	void OnCreate() override;

	std::string Clip, Model = "character.warrior.1";
	int Count = 8;
};

} // namespace Tavro
