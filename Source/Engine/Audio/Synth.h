#pragma once

#include "Engine/Audio/AudioClip.h"

#include <random>
#include <string_view>

namespace Tavro {

/// A small orchestra: renders notes of a few made instruments into one buffer, and puts a room around them.
class Synth {
public:
	/// In a loop, what rings on at the end is heard at the beginning.
	Synth(float seconds, bool isLoop, unsigned seed);

	/// `instrument`: "bell", "harp", "flute", "strings", "brass", "bass", "drum", "shaker", "whoosh", "clash", "voice"...
	/// `note`: in half tones, 69 is the A of the tuning fork. `side`: -1 left to 1 right.
	void Play(std::string_view instrument, float note, float start, float length, float volume, float side = 0);
	/// `room`: how much of the echo is heard. `peak`: the loudest sample.
	AudioClip::Samples Finish(float room, float peak);

	/// "F#4".
	static float Note(std::string_view name);
	/// From 0 to `count` - 1.
	int Draw(int count) { return int(_random() % unsigned(count)); }

private:
	void Add(size_t frame, float left, float right);

	size_t _frames;
	bool _isLoop;
	std::minstd_rand _random;
	AudioClip::Samples _sound;
};

} // namespace Tavro
