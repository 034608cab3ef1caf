#pragma once

#include "Engine/Objects/Object.h"

namespace Tavro {

/// The piece of the screen that a floating text takes while it can be read. A new text begins in the nearest free place
/// within the fight's area; since all rise equally fast, they stay apart.
class SctSpace : public Component {
public:
	void Describe(Description &d) override;
	void OnFrame(float seconds) override;

	/// Moves its object to a free place for a text of this size.
	void Claim(Vec2 size);

	/// Where the text begins if nothing is in its way, above its holder; and for how many seconds it can be read.
	float Lift = 0, Life = 1;
	/// Begins on the legs of the fighter instead, like the name on a pedestal: wide texts would cover his neighbours.
	bool OnLegs = false;

private:
	/// In units a second, as in the texts' clips.
	static constexpr float RiseSpeed = 22;
	Rect Taken() const;
	/// Registers this text among them.
	std::vector<Rect> TakenByOthers();

	/// Where the text began and its holder is, on the screen.
	Rect _start;
	Vec2 _holder;
	float _age = 0;
};

} // namespace Tavro
