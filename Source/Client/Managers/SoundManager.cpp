#include "SoundManager.h"

#include "Client/Game/User/Settings/SettingManager.h"
#include "Client/Game/User/UserManager.h"
#include "Client/UI/Widgets/Buttons/TavroButton.h"
#include "Engine/Assets/Assets.h"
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

void SoundManager::SetTitle()
{
	Audio &audio = Audio::Get();
	if(audio.Mixer)
		return;
	audio.Mixer = std::dynamic_pointer_cast<AudioMixer>(Assets::Get().LoadNow("TavroAudioMixer.mixer"));
	if(!audio.Mixer)
		return TavroLog::LogError("Failed to load an audio mixer");
	const DeviceSetting &settings = SettingManager::Instance().DeviceData();
	SetBgmVolume(settings.VolumeBG);
	SetSfxVolume(settings.VolumeEffect);
	SetVoiceVolume(settings.VolumeVoice);
}

void SoundManager::PlaySound(const std::string &soundKey, float delay)
{
	if(soundKey.empty())
		return;
	AudioSource &source = Make(soundKey, soundKey.starts_with("Snd_UI_") ? "Ui" : "CombatSfx");
	source.Play(delay);
	source.Owner().DestroyAfter(source.Length() + delay);
}
[[maybe_unused]] static const bool clicks = (TavroButton::PlaySound = [](const std::string &key) { SoundManager::Instance().PlaySound(key); });

std::string SoundManager::PlayVoice(int voiceIndex, int lastVoiceIndex, bool overridePrevVoice)
{
	return PlayVoice(UserManager::Instance()->CurrentClass(), voiceIndex, lastVoiceIndex, overridePrevVoice);
}

std::string SoundManager::PlayVoice(GameData::ClassType speaker, int voiceIndex, int lastVoiceIndex, bool overridePrevVoice)
{
	if(speaker == GameData::CT_None)
		return {};
	const std::string name = TavroString::ToLeadingCapital(std::string(TavroString::GetClassKeyword(speaker)));
	return PlayVoice("Voice_" + name, voiceIndex, lastVoiceIndex, overridePrevVoice);
}

std::string SoundManager::PlayVoice(const std::string &keyPrefix, int voiceIndex, int lastVoiceIndex, bool overridePrevVoice)
{
	if(voiceIndex < 1 || (_voiceInfo && _voiceInfo->IsPlaying() && !overridePrevVoice))
		return {};
	_voiceInfo.If([](AudioSource &source) { source.Owner().Destroy(); });
	const int index = voiceIndex < lastVoiceIndex ? TavroRandom::Range(voiceIndex, lastVoiceIndex + 1) : voiceIndex;
	const char *language = SettingManager::Instance().CurrentLanguage() == "ko" ? "ko" : "en";
	const std::string key = TavroString::Format("{0}_{1}_{2}", keyPrefix, index, language);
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
