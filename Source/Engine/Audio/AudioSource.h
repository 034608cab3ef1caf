#pragma once

#include "Engine/Audio/Audio.h"
#include "Engine/Objects/Component.h"

namespace Tavro {

/// Plays a sound for an object.
class AudioSource : public Component {
public:
	AudioSource();
	void Describe(Description &d) override;

	/// A name in Content/Sounds/Sounds.xml; if empty, the object's name is used.
	std::string Clip;
	/// The mixer group.
	std::string Group;
	float Volume = 1, Pitch = 1;
	bool Loop = false, Mute = false;
	/// Plays on each activation of the object.
	bool PlayOnStart = false;

	/// Plays from the beginning, after a delay in seconds.
	void Play(float delay = 0);
	void Stop() { _voice->Stop(); }
	void Pause() { _voice->Pause(); }
	void UnPause() { _voice->Resume(); }
	bool IsPlaying() const { return _voice->IsPlaying(); }
	/// The clip's length in seconds; 0 without a clip.
	float Length() const;

	void OnEnable() override;
	void OnDisable() override;
	void OnLateFrame() override;

private:
	std::shared_ptr<AudioClip> Find() const;
	void Apply();

	std::shared_ptr<AudioVoice> _voice;
};

} // namespace Tavro
