#pragma once

#include "Utils/Mortal.h"

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

namespace Tavro {

/// A sound. Its length is known at once; its samples are synthesized on first use, so that a silent run never pays for them.
class AudioClip : public Mortal {
public:
	static constexpr int Rate = 44100;
	/// Interleaved stereo, from -1 to 1.
	using Samples = std::vector<float>;

	AudioClip(std::string name, float length, std::function<Samples()> make);
	~AudioClip();

	const std::string Name;
	/// In seconds.
	const float Length;

	/// Begins to make the samples on another thread.
	void Prepare() const;
	/// The samples; null until they are ready. The first call starts `Prepare`.
	const std::vector<std::int16_t> *Sound() const;

private:
	struct Work;
	std::function<Samples()> _make;
	mutable std::unique_ptr<Work> _work;
	mutable std::vector<std::int16_t> _sound;
};

} // namespace Tavro
