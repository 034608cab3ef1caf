#pragma once

#include "Engine/Animation/Clip.h"
#include "Engine/UI/Row.h"
#include "Engine/UI/StageView.h"

namespace Tavro {

/// Shows a clip of a figure as a strip of frames, side by side.
class MoveStrip : public StageView {
public:
	void Describe(Description &d) override;
	void OnCreate() override;

	std::string Clip, Model = "character.warrior.1";
	int Count = 8;
};

/// Shows a clip of the UI in the same way: with copies of its first child, each a moment later than the one before.
class ClipStrip : public Row {
public:
	void Describe(Description &d) override;
	void OnStart() override;

	std::string Clip;
	int Count = 8;
};

} // namespace Tavro
