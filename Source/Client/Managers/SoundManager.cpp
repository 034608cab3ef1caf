#include "SoundManager.h"

#include "Client/Game/User/Settings/SettingManager.h"
#include "Client/Game/User/UserManager.h"
#include "Engine/Scenes/Scene.h"
#include "Engine/Time/Tween.h"
#include "Utils/TavroRandom.h"

namespace Tavro {

AudioSource &SoundManager::Make(const std::string &key, std::string group)
{
	Object &object = Object::Make(key);
	Scene::Persist(object);
	AudioSource &source = object.Add<AudioSource>();
	source.Group = std::move(group);
	return source;
}

void SoundManager::FadeOut(AudioSource &source)
{
	Tween::Value(source, source.Volume, 0, 1, [&source](float volume) {
		source.Volume = volume;
	}).OnComplete({&source, [&source] { source.Owner().Destroy(); }});
}

void SoundManager::PlayBgm(const std::string &bgmKey)
{
	if(bgmKey.empty() || (_bgmInfo && _bgmInfo->Owner().Name == bgmKey))
		return;
	StopBgm();
	AudioSource &source = Make(bgmKey, "Bgm");
	source.Loop = true;
	source.Volume = 0;
	source.Play(1);
	Tween::Value(source, 0, 1, 1, [&source](float volume) { source.Volume = volume; }).SetDelay(1);
	_bgmInfo = &source;
}

void SoundManager::StopBgm()
{
	_bgmInfo.If([](AudioSource &source) {
		Tween::Cancel(source);
		FadeOut(source);
	});
	_bgmInfo = nullptr;
}

std::string SoundManager::PlayVoice(int voiceIndex, int lastVoiceIndex, bool overridePrevVoice)
{
	const GameData::ClassType speaker = UserManager::Instance()->CurrentClass();
	if(voiceIndex < 1 || speaker == GameData::CT_None || (_voiceInfo && _voiceInfo->IsPlaying() && !overridePrevVoice))
		return {};
	_voiceInfo.If([](AudioSource &source) { source.Owner().Destroy(); });
	const int index = voiceIndex < lastVoiceIndex ? TavroRandom::Range(voiceIndex, lastVoiceIndex + 1) : voiceIndex;
	const std::string language = SettingManager::Instance().CurrentLanguage() == "ko" ? "ko" : "en";
	const std::string key = TavroString::Format(
	    "Voice_{0}_{1}_{2}", TavroString::ToLeadingCapital(std::string(TavroString::GetClassKeyword(speaker))), index, language);
	AudioSource &source = Make(key, "Voice");
	source.Play();
	source.Owner().DestroyAfter(source.Length());
	_voiceInfo = &source;
	return key;
}

void SoundManager::SetSfxVolume(float volume)
{
	SetVolume("CombatSfxVolume", volume);
	SetVolume("UiVolume", volume);
}

void SoundManager::SetVolume(std::string_view parameter, float volume)
{
	if(const auto &mixer = Audio::Get().Mixer)
		mixer->SetFloat(parameter, GetScaledVolume(volume));
}

float SoundManager::GetScaledVolume(float volume)
{
	volume = std::clamp(volume, 0.f, 1.f);
	return volume < .5f ? 160 * volume - 80 : 20 * volume - 10;
}

void SoundManager::Reset()
{
	_bgmInfo = nullptr;
	_voiceInfo = nullptr;
}

} // namespace Tavro
