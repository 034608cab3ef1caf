#include "../Game/PlayerTest.h"

#include "Client/Managers/AddressableManager.h"
#include "Client/Managers/SoundManager.h"
#include "Engine/Assets/Assets.h"
#include "Engine/UI/GameLoop.h"

namespace Tavro {

class SoundManagerTest : public PlayerTest {
protected:
	SoundManagerTest() { Sounds.Reset(); }
	~SoundManagerTest() override { AddressableManager::Instance().Dispose(); }

	static void Play(float seconds)
	{
		for(int frames = int(seconds * 60 + .5f); frames > 0; --frames)
			GameLoop::Frame(1 / 60.f);
	}
	/// What is heard now: names with their volumes in tenths.
	static std::map<std::string, int> Heard()
	{
		std::map<std::string, int> heard;
		for(const Ref<AudioSource> &source : World::FindAll<AudioSource>())
			if(source->IsPlaying())
				heard[source->Owner().Name] = int(std::lround(source->Volume * 10));
		return heard;
	}
	using Heards = std::map<std::string, int>;

	SoundManager &Sounds = SoundManager::Instance();
};

TEST_F(SoundManagerTest, VolumesAreDecibels)
{
	const std::pair<float, float> curve[] = {{0, -80}, {.25f, -40}, {.5f, 0}, {.75f, 5}, {1, 10}};
	for(const auto &[volume, decibels] : curve) {
		EXPECT_FLOAT_EQ(SoundManager::GetScaledVolume(volume), decibels);
		EXPECT_FLOAT_EQ(SoundManager::GetVolumeFromScaledVolume(decibels), volume);
	}
	EXPECT_EQ(SoundManager::GetScaledVolume(-3), -80);

	Sounds.SetTitle();
	Play(.2f);
	ASSERT_TRUE(Audio::Get().Mixer);
	Sounds.SetSfxVolume(.75f);
	Sounds.SetMute(true);
	EXPECT_EQ(Audio::Get().Mixer->GetFloat("CombatSfxVolume"), 5);
	EXPECT_EQ(Audio::Get().Mixer->GetFloat("UiVolume"), 5);
	EXPECT_EQ(Audio::Get().Mixer->GetFloat("MasterVolume"), -80);
	Sounds.SetMute(false);
	Sounds.SetMixerSnapshot("OutOfCombat");
	EXPECT_EQ(Audio::Get().Mixer->Snapshot(), "OutOfCombat");
	Sounds.SetMixerSnapshot("Combat");
}

TEST_F(SoundManagerTest, OnePieceOfMusicAtATime)
{
	// Of two that are asked for at once, the last one counts, however they load.
	Sounds.PlayBgm("Snd_BGM_Title");
	Sounds.PlayBgm("Snd_BGM_WorldBoss");
	Play(2.5f);
	EXPECT_EQ(Heard(), (Heards{{"Snd_BGM_WorldBoss", 10}}));

	Sounds.PlayBgm("Snd_BGM_Title");
	Play(.5f);
	EXPECT_LT(Heard()["Snd_BGM_WorldBoss"], 7) << "the old one goes first";
	EXPECT_EQ(Heard()["Snd_BGM_Title"], 0);
	Play(2);
	EXPECT_EQ(Heard(), (Heards{{"Snd_BGM_Title", 10}}));

	// Stopped and wanted again before it is silent.
	Sounds.StopBgm();
	Play(.3f);
	Sounds.PlayBgm("Snd_BGM_Title");
	Play(2.5f);
	EXPECT_EQ(Heard(), (Heards{{"Snd_BGM_Title", 10}}));
	Sounds.StopBgm();
	Play(1.5f);
	EXPECT_EQ(Heard(), Heards());
}

TEST_F(SoundManagerTest, OneVoiceAtATime)
{
	const std::string first = Sounds.PlayVoice("Voice_Title_Mage", 2, 4, false);
	EXPECT_TRUE(first == "Voice_Title_Mage_2_en" || first == "Voice_Title_Mage_3_en" || first == "Voice_Title_Mage_4_en")
	    << first;
	EXPECT_EQ(Sounds.PlayVoice("Voice_Title_Mage", 0, 4, false), "");
	Play(.1f);
	Sounds.PlayVoice("Voice_Title_Orla", 1, 0, false);
	Play(.1f);
	EXPECT_TRUE(Heard().contains(first) && Heard().size() == 1) << "nobody interrupts";
	Sounds.PlayVoice("Voice_Title_Orla", 1, 0, true);
	Play(.1f);
	EXPECT_TRUE(Heard().contains("Voice_Title_Orla_1_en") && Heard().size() == 1);
	Play(4);
	EXPECT_EQ(Heard(), Heards());
	EXPECT_FALSE(World::Find<TavroAudioSource>()) << "it is given back";
}

TEST_F(SoundManagerTest, WhatBelongsToAnEffectStaysWithIt)
{
	AddressableManager &assets = AddressableManager::Instance();
	for(int round = 0; round < 3; ++round) {
		std::vector<Ref<Object>> effects;
		for(int i = 0; i < 3; ++i)
			assets.InstantiatePool(
			    "FX_slash", 1, {}, true,
			    {&Sounds, [&](const std::string &, const std::string &, Ref<Object> made) { effects.push_back(made); }});
		Play(.1f);
		ASSERT_EQ(effects.size(), 3u);
		for(int i = 0; i < 3; ++i) {
			const Ref<AudioSource> source = effects[size_t(i)]->Below<AudioSource>();
			ASSERT_TRUE(source && source->IsPlaying()) << "also in round " << round;
			EXPECT_FLOAT_EQ(source->Volume, std::pow(.5f, float(i))) << "the more there are, the quieter, and never for good";
		}
		Play(3);
		for(const Ref<Object> &effect : effects) {
			EXPECT_TRUE(effect && effect->Below<AudioSource>());
			assets.Destroy(effect);
		}
	}
}

} // namespace Tavro
