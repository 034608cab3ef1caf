#pragma once

#include "Engine/Audio/Audio.h"
#include "Engine/Objects/Component.h"

namespace Tavro {

/// Lets an object be heard.
class AudioSource : public Component {
public:
	AudioSource();
	void Describe(Description &d) override;

	/// A name of Content/Sounds/Sounds.xml; without one, the name of the object.
	std::string Clip;
	/// Of the mixer.
	std::string Group;
	float Volume = 1, Pitch = 1;
	bool Loop = false, Mute = false;
	/// Whenever the object is activated.
	bool PlayOnStart = false;

	/// From the beginning, after a delay in seconds.
	void Play(float delay = 0);
	void Stop() { _voice->Stop(); }
	void Pause() { _voice->Pause(); }
	void UnPause() { _voice->Resume(); }
	bool IsPlaying() const { return _voice->IsPlaying(); }
	/// Of its clip, in seconds; 0 without one.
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
