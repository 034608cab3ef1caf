#include "SoundManager.h"

#include "Client/Game/User/Settings/SettingManager.h"
#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/Managers/AddressableManager.h"
#include "Client/SceneManagement/TavroSceneManager.h"
#include "Client/UI/Widgets/Buttons/TavroButton.h"
#include "Engine/Scenes/Scene.h"
#include "GameDataManager/Tables/GameDataManager.h"
#include "Utils/TavroLog.h"
#include "Utils/TavroRandom.h"
#include "Utils/TavroString.h"

#include <cmath>

namespace Tavro {

[[maybe_unused]] static const auto clicks =
    TavroButton::PlaySound = [](const std::string &key) { SoundManager::Instance().PlaySound(key); };

// ---- Music

void SoundManager::PlayBgm(const std::string &bgmKey)
{
	if(bgmKey.empty())
		return;
	_wantedBgm = bgmKey;
	if(!_bgmInfo || _bgmInfo->SoundKey != bgmKey || _bgmInfo->IsFinished())
		AddressableManager::Instance().InstantiatePool(
		    bgmKey, 1, {}, false,
		    {this, [this](const std::string &key, const std::string &, Ref<Object> made) { OnBgm(key, made); }});
}

void SoundManager::OnBgm(const std::string &key, Ref<Object> made)
{
	if(!made)
		return;
	// It plays already when it was asked for twice while it was loading.
	if(key != _wantedBgm || (_bgmInfo && _bgmInfo->SoundKey == key && !_bgmInfo->IsFinished()))
		return AddressableManager::Instance().Destroy(made);
	if(_bgmInfo && Ref<Object>(_bgmInfo->Owner()) != made)
		_bgmInfo->FadeOut(0, 1, 0);
	_bgmInfo = made->Require<TavroAudioSource>();
	_bgmInfo->Init(key, TavroAudioType::Bgm, 0, false);
	_bgmInfo->FadeIn(1, 1, 1);
}

void SoundManager::StopBgm()
{
	_wantedBgm.clear();
	// The same piece may be asked for again before it is silent.
	std::exchange(_bgmInfo, {}).If([](TavroAudioSource &source) { source.FadeOut(0, 1, 0); });
}

// ---- Effects

static void PlayEffect(const std::string &key, Ref<Object> made, float delay)
{
	if(!made)
		return;
	TavroAudioSource &source = made->Require<TavroAudioSource>();
	if(source.PlayOnAwake)
		return;
	source.Init(key, TavroAudioType::Sfx, 1, false);
	source.Play(delay);
}

void SoundManager::PlaySound(const std::string &soundKey, float delay)
{
	AddressableManager::Instance().InstantiatePool(
	    soundKey, 1, {}, false,
	    {this, [delay](const std::string &key, const std::string &, Ref<Object> made) { PlayEffect(key, made, delay); }});
}

void SoundManager::PlayOneShot(const std::string &soundKey, float delay)
{
	AddressableManager::Instance().Instantiate(
	    soundKey, {}, false,
	    {this, [delay](const std::string &key, const std::string &, Ref<Object> made) { PlayEffect(key, made, delay); }});
}

void SoundManager::StopSound(Ref<TavroAudioSource> audioSource)
{
	audioSource.If([](TavroAudioSource &source) { source.Stop(); });
}

// ---- Voices

std::string SoundManager::PlayVoice(int voiceIndex, int lastVoiceIndex, bool overridePrevVoice)
{
	const Ref<UserManager> user = UserManager::Instance();
	const auto character = user ? user->CurrentCharacter() : nullptr;
	if(character && voiceIndex >= 0)
		return PlayVoice(character->uid(), voiceIndex, lastVoiceIndex, overridePrevVoice);
	TavroLog::LogError("PlayVoice() - UserManager.Instance.CurrentCharacter is null.");
	return {};
}

std::string SoundManager::PlayVoice(uint64_t characterUid, int voiceIndex, int lastVoiceIndex, bool overridePrevVoice)
{
	const auto *character = GameDataManager::GetData<GameData::CharacterInfoSpec>(characterUid);
	return character ? PlayVoice(character->ClassType(), voiceIndex, lastVoiceIndex, overridePrevVoice) : "";
}

std::string SoundManager::PlayVoice(GameData::ClassType classType, int voiceIndex, int lastVoiceIndex, bool overridePrevVoice)
{
	const std::string name = TavroString::ToLeadingCapital(std::string(TavroString::GetClassKeyword(uint32_t(classType))));
	return name.empty() ? "" : PlayVoice("Voice_" + name, voiceIndex, lastVoiceIndex, overridePrevVoice);
}

std::string SoundManager::PlayVoice(const std::string &keyPrefix, int voiceIndex, int lastVoiceIndex, bool overridePrevVoice)
{
	if(voiceIndex < 1)
		return {};
	if(voiceIndex < lastVoiceIndex)
		voiceIndex = TavroRandom::Range(voiceIndex, lastVoiceIndex + 1);
	const std::string voiceKey = TavroString::Format("{0}_{1}_{2}", keyPrefix, voiceIndex,
	                                                 SettingManager::Instance().CurrentLanguage() == "ko" ? "ko" : "en");
	PlayVoice(voiceKey, overridePrevVoice);
	return voiceKey;
}

void SoundManager::PlayVoice(const std::string &voiceKey, bool overridePrevVoice)
{
	if(voiceKey.empty())
		return;
	if(_voiceInfo && !_voiceInfo->IsFinished()) {
		if(!overridePrevVoice)
			return;
		StopSound(std::exchange(_voiceInfo, {}));
	}
	AddressableManager::Instance().Instantiate(
	    voiceKey, {}, false,
	    {this, [this](const std::string &key, const std::string &, Ref<Object> made) { OnVoice(key, made); }});
}

void SoundManager::OnVoice(const std::string &key, Ref<Object> made)
{
	StopSound(std::exchange(_voiceInfo, {}));
	if(!made)
		return;
	made->SetActive(true);
	if(_dontDestroyOnLoadSet.contains(key))
		Scene::Persist(*made);
	_voiceInfo = made->Require<TavroAudioSource>();
	_voiceInfo->Init(key, key.starts_with("voice_story") ? TavroAudioType::Story : TavroAudioType::Voice, 1, true);
	if(TavroSceneManager::Instance().IsProgressViewerEnabled())
		_voiceInfo->PlayAfterLoading();
	else
		_voiceInfo->Play();
}

std::string SoundManager::PlayArenaVoice(const std::map<int, std::pair<int, int>> &lines)
{
	const auto own = lines.find(UserManager::Instance()->CurrentClass());
	const bool isFirst = TavroRandom::Prob() <= .5f;
	return PlayVoice(own == lines.end() ? -1 : isFirst ? own->second.first : own->second.second, 0, true);
}

void SoundManager::PlayArenaBattleVoice()
{
	const std::string voice = PlayArenaVoice({{GameData::CT_Warrior, {2, 6}},
	                                          {GameData::CT_Rogue, {3, 5}},
	                                          {GameData::CT_Mage, {3, 6}},
	                                          {GameData::CT_Druid, {15, 13}}});
	if(!voice.empty())
		AddDontDestroyOnLoad(voice);
}

void SoundManager::PlayArenaTouchVoice()
{
	PlayArenaVoice({{GameData::CT_Warrior, {5, 3}},
	                {GameData::CT_Rogue, {19, 21}},
	                {GameData::CT_Mage, {14, 20}},
	                {GameData::CT_Druid, {15, 4}}});
}

void SoundManager::StopStoryVoice()
{
	if(_voiceInfo && _voiceInfo->AudioType == TavroAudioType::Story)
		_voiceInfo->Stop();
}

// ---- The mixer

void SoundManager::SetTitle()
{
	if(_mixer)
		return;
	AddressableManager &assets = AddressableManager::Instance();
	assets.DontReleaseOnDispose(MixerKey);
	assets.Load(MixerKey, "",
	            {this,
	             [this](const std::string &, const std::string &, const AddressableManager::Asset &asset) {
		             _mixer = std::dynamic_pointer_cast<AudioMixer>(asset);
		             if(!_mixer)
			             return TavroLog::LogError("Failed to load an audio mixer");
		             Audio::Get().Mixer = _mixer;
		             const DeviceSetting &settings = SettingManager::Instance().DeviceData();
		             Apply("BgmVolume", _bgmVolume = settings.VolumeBG);
		             _sfxVolume = settings.VolumeEffect;
		             ApplySfxVolume();
		             Apply("VoiceVolume", _voiceVolume = settings.VolumeVoice);
	             }},
	            true);
}

void SoundManager::Apply(std::string_view parameter, float volume)
{
	if(_mixer)
		_mixer->SetFloat(parameter, GetScaledVolume(volume));
	else
		TavroLog::LogError("An audioMixer is null.");
}

void SoundManager::SetBgmVolume(float volume)
{
	if(std::exchange(_bgmVolume, volume) != volume)
		Apply("BgmVolume", volume);
}

void SoundManager::SetSfxVolume(float volume)
{
	if(std::exchange(_sfxVolume, volume) != volume)
		ApplySfxVolume();
}

void SoundManager::ApplySfxVolume()
{
	for(const char *parameter : {"CombatSfxVolume", "UiVolume"})
		Apply(parameter, _sfxVolume);
}

void SoundManager::SetVoiceVolume(float volume)
{
	if(std::exchange(_voiceVolume, volume) != volume)
		Apply("VoiceVolume", volume);
}

void SoundManager::SetMute(bool mute)
{
	_mute = mute;
	Apply("MasterVolume", mute ? 0 : .5f);
}

float SoundManager::GetScaledVolume(float volume)
{
	volume = std::clamp(volume, 0.f, 1.f);
	return volume < .5f ? 160 * volume - 80 : 20 * volume - 10;
}

float SoundManager::GetVolumeFromScaledVolume(float decibels)
{
	return std::clamp(decibels < 0 ? (decibels + 80) / 160 : (decibels + 10) / 20, 0.f, 1.f);
}

void SoundManager::SetMixerSnapshot(const std::string &snapshotName)
{
	if(!_mixer)
		TavroLog::LogError("An audioMixer is null.");
	else if(!_mixer->TransitionTo(snapshotName, .5f))
		TavroLog::LogError("Can't find a snapShot : " + snapshotName);
}

// ---- Counting

float SoundManager::AddReference(const std::string &audioName)
{
	return audioName.empty() ? 0 : std::pow(.5f, float(_audioSourceReferences[audioName]++));
}

void SoundManager::RemoveReference(const std::string &audioName)
{
	if(const auto found = _audioSourceReferences.find(audioName); found != _audioSourceReferences.end() && --found->second <= 0)
		_audioSourceReferences.erase(found);
}

void SoundManager::Reset()
{
	_bgmInfo = nullptr;
	_voiceInfo = nullptr;
	_wantedBgm.clear();
	_audioSourceReferences.clear();
	_dontDestroyOnLoadSet.clear();
}

} // namespace Tavro
