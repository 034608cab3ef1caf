#include "Engine/Audio/AudioClip.h"

#include <algorithm>
#include <cmath>
#include <future>

namespace Tavro {

struct AudioClip::Work {
	std::future<std::vector<std::int16_t>> sound;
};

AudioClip::AudioClip(std::string name, float length, std::function<Samples()> make)
    : Name(std::move(name)), Length(length), _make(std::move(make))
{
}

AudioClip::~AudioClip()
{
	// Keeps unfinished futures, so that destroying a clip never blocks on its synthesis. The list itself is never destroyed: that
	// would hold up the program's end, and some clips are destroyed even later.
	static auto &unfinished = *new std::vector<std::future<std::vector<std::int16_t>>>;
	std::erase_if(unfinished, [](const auto &one) { return one.wait_for(std::chrono::seconds(0)) == std::future_status::ready; });
	if(_work && _work->sound.valid())
		unfinished.push_back(std::move(_work->sound));
}

void AudioClip::Prepare() const
{
	if(_work)
		return;
	auto render = [make = _make] {
		const Samples samples = make();
		std::vector<std::int16_t> sound(samples.size());
		std::transform(samples.begin(), samples.end(), sound.begin(),
		               [](float x) { return std::int16_t(std::lround(std::clamp(x, -1.f, 1.f) * 32767)); });
		return sound;
	};
	_work = std::make_unique<Work>(Work{std::async(std::launch::async, render)});
}

const std::vector<std::int16_t> *AudioClip::Sound() const
{
	Prepare();
	if(_work->sound.valid() && _work->sound.wait_for(std::chrono::seconds(0)) == std::future_status::ready)
		_sound = _work->sound.get();
	return _work->sound.valid() ? nullptr : &_sound;
}

} // namespace Tavro
