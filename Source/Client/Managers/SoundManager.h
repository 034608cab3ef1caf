#pragma once

#include "Engine/Audio/AudioSource.h"
#include "Utils/Singleton.h"

namespace Tavro {

namespace GameData {
enum ClassType : int;
}

/// Plays the game's sounds by their names: one piece of music at a time, and one voice at a time.
class SoundManager : public Singleton<SoundManager> {
public:
	/// Once, before the first sound: the mixer, with the volumes of the device's settings.
	void SetTitle();
	void PlaySound(const std::string &soundKey, float delay = 0);

	/// The former piece fades away first. One that plays already goes on.
	void PlayBgm(const std::string &bgmKey);
	void StopBgm();

	/// The selected character says the line of this number, or one of several up to `lastVoiceIndex`. While somebody
	/// speaks, only an override is heard. Gives the voice's name, empty for none.
	std::string PlayVoice(int voiceIndex, int lastVoiceIndex = 0, bool overridePrevVoice = false);
	/// The same of somebody of this class, and of whoever has lines that begin so: "Voice_Title_Mage".
	std::string PlayVoice(GameData::ClassType speaker, int voiceIndex, int lastVoiceIndex, bool overridePrevVoice);
	std::string PlayVoice(const std::string &keyPrefix, int voiceIndex, int lastVoiceIndex, bool overridePrevVoice);

	// From 0 to 1.
	void SetBgmVolume(float volume) { SetVolume("BgmVolume", volume); }
	void SetSfxVolume(float volume);
	void SetVoiceVolume(float volume) { SetVolume("VoiceVolume", volume); }
	/// In decibels: 0.5 leaves a sound as it is.
	static float GetScaledVolume(float volume);

	/// After a restart: what plays goes on, but nobody minds it.
	void Reset();

private:
	static void SetVolume(std::string_view parameter, float volume);
	static AudioSource &Make(const std::string &key, std::string group);
	static void FadeOut(AudioSource &source);

	Ref<AudioSource> _bgmInfo, _voiceInfo;
};

} // namespace Tavro
