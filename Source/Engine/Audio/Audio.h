#pragma once

#include "Engine/Audio/AudioClip.h"
#include "Engine/Audio/AudioMixer.h"
#include "Engine/Device/Facility.h"

#include <memory>

namespace Tavro {

/// One playing sound. Its fields may change while it plays.
class AudioVoice {
public:
	std::shared_ptr<AudioClip> Clip;
	/// The mixer group.
	std::string Group;
	float Volume = 1, Pitch = 1;
	bool Loop = false, Mute = false;

	/// Plays from the beginning, after a delay in seconds.
	void Play(float delay = 0);
	void Stop();
	void Pause() { _paused = true; }
	void Resume() { _paused = false; }
	/// True during the start delay too; false while paused.
	bool IsPlaying() const { return _playing && !_paused; }
	/// In seconds from the beginning of the clip.
	float Time() const { return _time; }

private:
	bool _playing = false, _paused = false;
	/// Negative during the start delay; 0 after `Stop`; the clip's length after it has played to the end.
	float _time = 0;
	/// Counts the calls of `Play`.
	unsigned _play = 0;
	friend class Audio;
	friend class DeviceAudio;
};

/// The audio facility. This base class is the silent back end: voices advance and end on time, but nothing is output.
/// `DeviceAudio` plays them.
class Audio : public Facility<Audio> {
public:
	virtual ~Audio() = default;

	std::shared_ptr<AudioVoice> MakeVoice();
	/// True when there is an output device.
	virtual bool IsAudible() const { return false; }
	/// Null until the mixer is loaded; until then no gain is applied.
	std::shared_ptr<AudioMixer> Mixer;
	/// Silences everything while the program is in the background.
	bool IsPaused = false;

	/// Call once a frame with real seconds: sound does not follow the game's time scale.
	void Update(float seconds);

protected:
	/// The back end's hook: called once a frame, after all voices have advanced.
	virtual void Follow() {}
	/// The voice's current total gain.
	float Gain(const AudioVoice &voice) const;

	std::vector<std::weak_ptr<AudioVoice>> _voices;
};

} // namespace Tavro
