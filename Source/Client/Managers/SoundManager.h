#pragma once

#include "Client/Managers/TavroAudioSource.h"
#include "Utils/Singleton.h"

#include <map>
#include <set>

namespace Tavro {

class AudioMixer;
namespace GameData {
enum ClassType : int;
}

/// Plays the game's sounds by their keys: one piece of music at a time, one voice at a time, and any number of effects.
class SoundManager : public Singleton<SoundManager>, public Mortal {
public:
	/// Call once, before the first sound: loads the mixer and applies the volumes of the device's settings.
	void SetTitle();

	/// Plays music after fading out the previous piece. The same piece keeps playing.
	void PlayBgm(const std::string &bgmKey);
	void StopBgm();
	/// `PlaySound` uses a pool, for frequent sounds; the other creates a source for one use.
	void PlaySound(const std::string &soundKey, float delay = 0);
	void PlayOneShot(const std::string &soundKey, float delay = 0);
	void StopSound(Ref<TavroAudioSource> audioSource);

	// Voices. While somebody speaks, only an override is heard. They give the key of the voice, empty for none. With a
	// greater `lastVoiceIndex` it is one of the lines up to there.
	/// Of the selected character.
	std::string PlayVoice(int voiceIndex, int lastVoiceIndex = 0, bool overridePrevVoice = false);
	std::string PlayVoice(GameData::ClassType classType, int voiceIndex, int lastVoiceIndex, bool overridePrevVoice);
	/// Plays a line of the speaker with this key prefix: "Voice_Title_Mage".
	std::string PlayVoice(const std::string &keyPrefix, int voiceIndex, int lastVoiceIndex, bool overridePrevVoice);
	/// Of the class of a character of the tables.
	std::string PlayVoice(uint64_t characterUid, int voiceIndex, int lastVoiceIndex, bool overridePrevVoice);
	void PlayVoice(const std::string &voiceKey, bool overridePrevVoice);
	/// What the selected character says on the way into the arena, and when he is touched there.
	void PlayArenaBattleVoice();
	void PlayArenaTouchVoice();
	void StopStoryVoice();
	/// Lets this voice keep playing across scene changes.
	void AddDontDestroyOnLoad(const std::string &audioName) { _dontDestroyOnLoadSet.insert(audioName); }
	void RemoveDontDestroyOnLoad(const std::string &audioName) { _dontDestroyOnLoadSet.erase(audioName); }

	// From 0 to 1.
	float BgmVolume() const { return _bgmVolume; }
	float SfxVolume() const { return _sfxVolume; }
	float VoiceVolume() const { return _voiceVolume; }
	void SetBgmVolume(float volume);
	void SetSfxVolume(float volume);
	void SetVoiceVolume(float volume);
	bool IsMuted() const { return _mute; }
	void SetMute(bool mute);
	/// Converts a volume to decibels (0.5 leaves a sound unchanged), and back.
	static float GetScaledVolume(float volume);
	static float GetVolumeFromScaledVolume(float decibels);
	/// "Combat", or "OutOfCombat", which mutes the fight.
	void SetMixerSnapshot(const std::string &snapshotName);

	/// Counts one more playing sound of this name and returns its volume factor: the more there are, the quieter each new one is.
	float AddReference(const std::string &audioName);
	void RemoveReference(const std::string &audioName);

	/// For a restart: forgets the playing sounds without stopping them.
	void Reset();

private:
	static constexpr const char *MixerKey = "TavroAudioMixer.mixer";

	void Apply(std::string_view parameter, float volume);
	void ApplySfxVolume();
	void OnBgm(const std::string &key, Ref<Object> made);
	void OnVoice(const std::string &key, Ref<Object> made);
	std::string PlayArenaVoice(const std::map<int, std::pair<int, int>> &lines);

	std::shared_ptr<AudioMixer> _mixer;
	Ref<TavroAudioSource> _bgmInfo, _voiceInfo;
	/// The music requested last; loads of earlier requests are ignored.
	std::string _wantedBgm;
	float _bgmVolume = .5f, _sfxVolume = .5f, _voiceVolume = .5f;
	bool _mute = false;
	std::map<std::string, int> _audioSourceReferences;
	std::set<std::string> _dontDestroyOnLoadSet;
};

} // namespace Tavro
