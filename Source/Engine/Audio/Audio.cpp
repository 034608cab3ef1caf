/*
 * Keeps the clock of each voice and leaves the output to `Follow`, which runs last and so sees the
 * times of this frame.
 */
#include "Engine/Audio/Audio.h"

#include <algorithm>
#include <cmath>

namespace Tavro {

void AudioVoice::Play(float delay)
{
	_playing = true;
	_paused = false;
	_time = -std::max(delay, 0.f);
	++_play;
}

void AudioVoice::Stop()
{
	_playing = false;
	_paused = false;
	_time = 0;
}

std::shared_ptr<AudioVoice> Audio::MakeVoice()
{
	auto voice = std::make_shared<AudioVoice>();
	_voices.push_back(voice);
	return voice;
}

float Audio::Gain(const AudioVoice &voice) const
{
	return voice.Mute ? 0 : voice.Volume * (Mixer ? Mixer->Gain(voice.Group) : 1);
}

void Audio::Update(float seconds)
{
	if(Mixer)
		Mixer->Update(seconds);
	// Must come first: the loop below and `DeviceAudio::Follow` use `lock()` without a test for
	// null.
	std::erase_if(_voices, [](const auto &voice) { return voice.expired(); });
	for(const auto &weak : _voices) {
		const auto voice = weak.lock();
		if(!voice->IsPlaying() || IsPaused)
			continue;
		const float length = voice->Clip ? voice->Clip->Length : 0;
		// Pitch scales only the time after the start delay.
		voice->_time += seconds * (voice->_time < 0 ? 1 : voice->Pitch);
		if(voice->_time < length)
			continue;
		voice->_playing = voice->Loop && length > 0;
		// A loop keeps the excess: 2.5 s in a clip of 2 s goes on at 0.5 s.
		voice->_time = voice->_playing ? std::fmod(voice->_time, length) : length;
	}
	Follow();
}

} // namespace Tavro
