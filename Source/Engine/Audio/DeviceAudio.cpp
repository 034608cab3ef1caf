/*
 * Maps voices to the channels of SDL's mixer. `Follow` first adjusts or frees the channels in use,
 * then gives free ones to voices that should sound and have none.
 */
#include "Engine/Audio/DeviceAudio.h"

#include "Utils/PlatformLog.h"

#include <SDL.h>
#include <SDL_mixer.h>

#include <algorithm>
#include <cmath>

namespace Tavro {

/// The base volume, of SDL's 128: leaves headroom for many sounds at once and for high settings.
static const float Loudness = 44;

DeviceAudio::DeviceAudio()
{
	if(SDL_InitSubSystem(SDL_INIT_AUDIO) || Mix_OpenAudioDevice(AudioClip::Rate, AUDIO_S16SYS, 2, 1024, nullptr, 0)) {
		WritePlatformLog(LogChannel::Info, std::string("No sound: ") + SDL_GetError());
		return;
	}
	_channels.resize(size_t(Mix_AllocateChannels(32)));
}

DeviceAudio::~DeviceAudio()
{
	if(!_channels.empty())
		Mix_CloseAudio();
	SDL_QuitSubSystem(SDL_INIT_AUDIO);
}

void DeviceAudio::Adjust(int channel, const AudioVoice &voice)
{
	// A gain of 1 gives 44; a gain of 3 would give 132 and is cut to 128.
	Mix_Volume(channel, std::min(MIX_MAX_VOLUME, int(std::lround(Gain(voice) * Loudness))));
	if(voice._paused || IsPaused)
		Mix_Pause(channel);
	else
		Mix_Resume(channel);
}

void DeviceAudio::Follow()
{
	for(int i = 0; i < int(_channels.size()); ++i) {
		Channel &channel = _channels[size_t(i)];
		if(!channel.clip)
			continue;
		const auto voice = channel.voice.lock();
		// A voice that came to its own end may ring out; one that was stopped may not.
		const bool goesOn =
		    voice && voice->_play == channel.play && voice->Clip == channel.clip && (voice->_playing || voice->_time > 0);
		// A repeated `Play` changes `_play`: the old sound is halted here, and the second pass can
		// start the new one in the same frame.
		if(goesOn)
			Adjust(i, *voice);
		else
			Mix_HaltChannel(i);
		// SDL counts a paused channel as playing, so a pause does not lose it. The clip and chunk
		// are released only when SDL has finished with them.
		if(!Mix_Playing(i))
			channel = {};
	}
	for(const auto &weak : _voices) {
		const auto voice = weak.lock();
		const auto serves = [&](const Channel &one) { return one.clip && one.voice.lock() == voice; };
		if(!voice->IsPlaying() || IsPaused || voice->_time < 0 || !voice->Clip ||
		   std::any_of(_channels.begin(), _channels.end(), serves))
			continue;
		const auto *sound = voice->Clip->Sound();
		const auto free = std::find_if(_channels.begin(), _channels.end(), [](const Channel &one) { return !one.clip; });
		// Tried again each frame while the voice plays. Its time runs on meanwhile, but the sound
		// then starts at its first sample.
		if(!sound || sound->empty() || free == _channels.end())
			continue;
		const int i = int(free - _channels.begin());
		auto chunk = std::make_shared<Mix_Chunk>();
		// The chunk borrows the samples, so the channel must hold the clip as well as the chunk.
		chunk->abuf = reinterpret_cast<Uint8 *>(const_cast<std::int16_t *>(sound->data()));
		chunk->alen = Uint32(sound->size() * sizeof(std::int16_t));
		chunk->volume = MIX_MAX_VOLUME;
		// Keeps the start silent until `Adjust` has set the gain; the channel may still have the
		// volume of its previous voice.
		Mix_Volume(i, 0);
		if(Mix_PlayChannel(i, chunk.get(), voice->Loop ? -1 : 0) < 0)
			continue;
		*free = {voice, voice->Clip, std::move(chunk), voice->_play};
		Adjust(i, *voice);
	}
}

} // namespace Tavro
