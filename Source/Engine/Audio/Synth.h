#pragma once

#include "Engine/Audio/AudioClip.h"

#include <random>
#include <string_view>

namespace Tavro {

/// A synthesizer: renders notes of a few instruments into one buffer, and adds reverb.
class Synth {
public:
	/// With `isLoop`, the tails of notes wrap around to the beginning.
	Synth(float seconds, bool isLoop, unsigned seed);

	/// `instrument`: "bell", "harp", "flute", "strings", "brass", "bass", "drum", "shaker", "whoosh", "clash", "voice"... `note`:
	/// a MIDI number, 69 is A4. `side`: the pan, -1 left to 1 right.
	void Play(std::string_view instrument, float note, float start, float length, float volume, float side = 0);
	/// `room`: the amount of reverb. `peak`: the level to normalize to.
	AudioClip::Samples Finish(float room, float peak);

	/// The MIDI number of a note name such as "F#4".
	static float Note(std::string_view name);
	/// A random number from 0 to `count` - 1.
	int Draw(int count) { return int(_random() % unsigned(count)); }

private:
	void Add(size_t frame, float left, float right);

	size_t _frames;
	bool _isLoop;
	std::minstd_rand _random;
	AudioClip::Samples _sound;
};

} // namespace Tavro
