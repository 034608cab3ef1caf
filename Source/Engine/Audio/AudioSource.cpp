/*
 * Drives a single voice from the component's fields. `Play` looks up the clip and copies the
 * settings, and `OnLateFrame` copies them again while the voice plays, so a new volume takes
 * effect at once, but a new `Clip` only at the next `Play`. Disabling the component stops the
 * voice.
 */
#include "Engine/Audio/AudioSource.h"

#include "Engine/Audio/Sounds.h"
#include "Engine/Objects/Object.h"

namespace Tavro {

DESCRIBE(AudioSource, Component, Clip, Group, Volume, Pitch, Loop, Mute, PlayOnStart, Play, Stop, Pause, UnPause)

AudioSource::AudioSource() : _voice(Audio::Get().MakeVoice()) {}

std::shared_ptr<AudioClip> AudioSource::Find() const
{
	return Sounds::Get().Find(Clip.empty() ? Owner().Name : Clip);
}

float AudioSource::Length() const
{
	const auto clip = Find();
	return clip ? clip->Length : 0;
}

void AudioSource::Apply()
{
	_voice->Group = Group;
	_voice->Volume = Volume;
	_voice->Pitch = Pitch;
	_voice->Loop = Loop;
	_voice->Mute = Mute;
}

void AudioSource::Play(float delay)
{
	if(!IsActiveAndEnabled())
		return;
	_voice->Clip = Find();
	Apply();
	_voice->Play(delay);
}

void AudioSource::OnEnable()
{
	if(PlayOnStart)
		Play();
}

void AudioSource::OnDisable()
{
	_voice->Stop();
}

void AudioSource::OnLateFrame()
{
	if(_voice->IsPlaying())
		Apply();
}

} // namespace Tavro
