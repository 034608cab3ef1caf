#pragma once

#include "Engine/Time/Ease.h"

#include <string>
#include <vector>

namespace Tavro {

/// A keyframed value, interpolated smoothly. In text, keys are separated by commas, each with a time, a value and optionally an
/// ease or "hold": "0 0, .2 1.1, .3 1 OutQuad".
class Curve {
public:
	struct Key {
		float Time = 0, Value = 0;
		/// The easing from the previous key to this one.
		Tavro::Ease Ease = Tavro::Ease::Default;
		/// A step: the previous value is held until this key.
		bool IsHeld = false;
	};

	Curve() = default;
	Curve(std::vector<Key> keys) : Keys(std::move(keys)) {}

	/// The value at a time, clamped to the first and last key; 0 without keys.
	float At(float time) const;
	/// The time of the last key.
	float Length() const { return Keys.empty() ? 0 : Keys.back().Time; }

	std::vector<Key> Keys;

private:
	/// How fast the value changes at a key.
	float SlopeAt(size_t key) const;
};
void ReadValue(Curve &value, const std::string &text);
/// Several values in each key: "0 1 1, .3 1.2 .9"; a colour counts as four: "0 #ff0000, 1 gold".
void ReadValue(std::vector<Curve> &values, const std::string &text);

} // namespace Tavro
