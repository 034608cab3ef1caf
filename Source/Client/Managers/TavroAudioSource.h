#pragma once

#include "Engine/Audio/AudioSource.h"
#include "Engine/Objects/Object.h"
#include "Utils/EnumNames.h"

#include <optional>

namespace Tavro {

NAMED_ENUM(TavroAudioType, Unknown = 0, Bgm = 1, Sfx = 2, Voice = 3, Story = 4)

/// On every object that plays a sound: tracks its current use, fades, and releases its object when the sound has ended. With
/// auto-play it is part of something larger, such as an effect, and is not released.
class TavroAudioSource : public Component {
public:
	void Describe(Description &d) override;
	void OnEnable() override;
	void OnDisable() override;

	bool PlayOnAwake = false;
	std::string SoundKey;
	TavroAudioType AudioType = TavroAudioType::Unknown;
	/// The engine's, on the same object.
	Ref<AudioSource> Source() const { return Owner().Get<AudioSource>(); }

	/// A volume of 0 or less leaves it as it is.
	void Init(const std::string &soundKey, TavroAudioType audioType, float volume, bool stop);
	void Play(float delay = 0);
	/// As soon as no loading screen covers the game.
	void PlayAfterLoading();
	void Stop();
	void Pause();
	void UnPause();
	void Mute(bool mute);
	/// From silence, once the delay is over. Each of these two ends the one before.
	void FadeIn(float targetVolume, float fadeInTime, float delay);
	/// Then it stops.
	void FadeOut(float targetVolume, float fadeOutTime, float delay);
	bool IsFinished() const;
	void Clear();

private:
	void OnHeard();
	Routine CrtPlayAfterLoading();
	Routine CrtFadeIn(float targetVolume, float fadeInTime, float delay);
	Routine CrtFadeOut(float targetVolume, float fadeOutTime, float delay);
	void RemoveAudioSourceReference();

	RoutineHandle _fade;
	/// Under which the sound manager counts it while it plays by itself.
	std::string _audioSourceName;
	/// Before others of its name made it quieter.
	std::optional<float> _ownVolume;
};

/// Plays another clip each time.
class RandomSoundSelector : public Component {
public:
	void Describe(Description &d) override;
	void OnEnable() override;

	std::vector<std::string> AudioClips;
};

} // namespace Tavro
