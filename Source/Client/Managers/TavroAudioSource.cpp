#include "TavroAudioSource.h"

#include "Client/Managers/AddressableManager.h"
#include "Client/Managers/SoundManager.h"
#include "Client/SceneManagement/TavroSceneManager.h"
#include "Engine/Time/GameTime.h"
#include "Utils/TavroRandom.h"

namespace Tavro {

DESCRIBE(TavroAudioSource, Component, PlayOnAwake)
DESCRIBE(RandomSoundSelector, Component, AudioClips)

void TavroAudioSource::Init(const std::string &soundKey, TavroAudioType audioType, float volume, bool stop)
{
	SoundKey = soundKey;
	AudioType = audioType;
	Source().If([&](AudioSource &source) {
		if(volume > 0)
			source.Volume = volume;
		source.PlayOnStart = false;
		if(stop)
			source.Stop();
	});
}

void TavroAudioSource::OnEnable()
{
	if(!PlayOnAwake)
		return;
	Init("unknown", TavroAudioType::Unknown, -1, false);
	Source().If([this](AudioSource &source) {
		if(!_ownVolume)
			_ownVolume = source.Volume;
		_audioSourceName = Owner().Name;
		source.Volume = *_ownVolume * SoundManager::Instance().AddReference(_audioSourceName);
	});
	Play();
}

void TavroAudioSource::OnDisable()
{
	CancelInvoke(&TavroAudioSource::OnHeard);
	RemoveAudioSourceReference();
}

void TavroAudioSource::RemoveAudioSourceReference()
{
	SoundManager::Instance().RemoveReference(std::exchange(_audioSourceName, {}));
}

void TavroAudioSource::Play(float delay)
{
	Source().If([&](AudioSource &source) {
		source.Play(delay);
		if(!source.Loop)
			InvokeAfter(&TavroAudioSource::OnHeard, source.Length() + std::max(delay, 0.f) + .5f);
	});
}

/// A fast game does not cut off what sounds at its own speed.
void TavroAudioSource::OnHeard()
{
	if(IsFinished())
		Stop();
	else
		InvokeAfter(&TavroAudioSource::OnHeard, .2f);
}

void TavroAudioSource::Stop()
{
	CancelInvoke(&TavroAudioSource::OnHeard);
	Source().If([](AudioSource &source) { source.Stop(); });
	RemoveAudioSourceReference();
	AddressableManager::Instance().GiveBack(Owner());
}

void TavroAudioSource::Pause()
{
	Source().If([](AudioSource &source) { source.Pause(); });
}
void TavroAudioSource::UnPause()
{
	Source().If([](AudioSource &source) { source.UnPause(); });
}
void TavroAudioSource::Mute(bool mute)
{
	Source().If([=](AudioSource &source) { source.Mute = mute; });
}

bool TavroAudioSource::IsFinished() const
{
	const Ref<AudioSource> source = Source();
	return !source || !source->IsPlaying();
}

void TavroAudioSource::Clear()
{
	SoundKey.clear();
	AudioType = TavroAudioType::Unknown;
}

void TavroAudioSource::PlayAfterLoading()
{
	StartRoutine(CrtPlayAfterLoading());
}

Routine TavroAudioSource::CrtPlayAfterLoading()
{
	while(TavroSceneManager::Instance().IsProgressViewerEnabled())
		co_await NextFrame();
	co_await NextFrame();
	Play();
}

void TavroAudioSource::FadeIn(float targetVolume, float fadeInTime, float delay)
{
	_fade.Stop();
	_fade = StartRoutine(CrtFadeIn(targetVolume, fadeInTime, delay));
}

void TavroAudioSource::FadeOut(float targetVolume, float fadeOutTime, float delay)
{
	_fade.Stop();
	_fade = StartRoutine(CrtFadeOut(targetVolume, fadeOutTime, delay));
}

Routine TavroAudioSource::CrtFadeIn(float targetVolume, float fadeInTime, float delay)
{
	const Ref<AudioSource> source = Source();
	if(!source)
		co_return;
	source->Volume = 0;
	if(delay > 0)
		co_await Seconds(delay);
	Play();
	while(fadeInTime > 0 && source->Volume < targetVolume) {
		source->Volume += targetVolume * GameTime::Step / fadeInTime;
		co_await NextFrame();
	}
	source->Volume = targetVolume;
}

Routine TavroAudioSource::CrtFadeOut(float targetVolume, float fadeOutTime, float delay)
{
	if(delay > 0)
		co_await Seconds(delay);
	const Ref<AudioSource> source = Source();
	const float way = source ? source->Volume - targetVolume : 0;
	while(source && fadeOutTime > 0 && source->Volume > targetVolume) {
		source->Volume = std::max(0.f, source->Volume - way * GameTime::Step / fadeOutTime);
		co_await NextFrame();
	}
	Stop();
}

void RandomSoundSelector::OnEnable()
{
	Owner().Get<AudioSource>().If([this](AudioSource &source) {
		if(!AudioClips.empty())
			source.Clip = AudioClips[size_t(TavroRandom::Range(0, 10'000)) % AudioClips.size()];
		source.Play();
	});
}

} // namespace Tavro
