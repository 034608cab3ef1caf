#pragma once

#include "Engine/Audio/AudioClip.h"
#include "Engine/Audio/AudioMixer.h"
#include "Engine/Device/Facility.h"

#include <memory>

namespace Tavro {

/// One sound on its way to the ear. Its fields may change while it plays.
class AudioVoice {
public:
	std::shared_ptr<AudioClip> Clip;
	/// Of the mixer.
	std::string Group;
	float Volume = 1, Pitch = 1;
	bool Loop = false, Mute = false;

	/// From the beginning, after a delay in seconds.
	void Play(float delay = 0);
	void Stop();
	void Pause() { _paused = true; }
	void Resume() { _paused = false; }
	/// Also while it waits for its delay; not while it is paused.
	bool IsPlaying() const { return _playing && !_paused; }
	/// In seconds from the beginning of the clip.
	float Time() const { return _time; }

private:
	bool _playing = false, _paused = false;
	/// Below 0 while it waits; 0 after `Stop`, the whole length after its own end.
	float _time = 0;
	/// Counts the calls of `Play`.
	unsigned _play = 0;
	friend class Audio;
	friend class DeviceAudio;
};

/// All that sounds. This class alone is the silent one: voices run through their clips in the time that is given
/// in, and end when they should, but nobody hears them. `DeviceAudio` plays them.
class Audio : public Facility<Audio> {
public:
	virtual ~Audio() = default;

	std::shared_ptr<AudioVoice> MakeVoice();
	/// Whether anybody can hear it.
	virtual bool IsAudible() const { return false; }
	/// Null until it is loaded; sound then passes as it is.
	std::shared_ptr<AudioMixer> Mixer;
	/// Silences everything while the program is in the background.
	bool IsPaused = false;

	/// Once a frame, in seconds of the clock on the wall: sound does not follow the speed of the game.
	void Update(float seconds);

protected:
	/// Once a frame, after all voices moved on.
	virtual void Follow() {}
	/// The factor for everything that this voice says now.
	float Gain(const AudioVoice &voice) const;

	std::vector<std::weak_ptr<AudioVoice>> _voices;
};

} // namespace Tavro
