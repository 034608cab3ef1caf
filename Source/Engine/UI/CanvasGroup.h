#pragma once

#include "Engine/UI/Widget.h"

namespace Tavro {

/// Fades its object and descendants, or makes them non-interactive. They still block touches to what lies behind.
class CanvasGroup : public Widget {
public:
	void Describe(Description &d) override;
	void Prepare(Painter::Scope &scope) override { scope->Alpha *= Alpha; }
	void OnFrame(float) override;

	/// Keeps touches from the object until a person can have seen what has just come there: they were meant for what was there
	/// before.
	static void AwaitSight(Object &of);
	/// Whether the player has had time to see it.
	bool IsSeen() const { return _unseenTime <= 0; }
	bool TakesTouches() const { return Interactable && IsSeen(); }

	/// While something covers all screens, nobody sees what comes there.
	static inline bool AreAllCovered = false;

	float Alpha = 1;
	bool Interactable = true;

private:
	/// How long something new takes no touches.
	static constexpr float SightTime = .5f;

	float _unseenTime = 0;
};

} // namespace Tavro
