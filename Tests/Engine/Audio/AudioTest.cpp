#include "Engine/Assets/Assets.h"
#include "Engine/Audio/AudioSource.h"
#include "Engine/Audio/DeviceAudio.h"
#include "Engine/Audio/Sounds.h"
#include "Engine/Objects/World.h"

#include <gtest/gtest.h>

#include <SDL.h>

#include <cmath>
#include <thread>

namespace Tavro {
namespace {

const std::vector<std::int16_t> &Wait(const AudioClip &clip)
{
	const std::vector<std::int16_t> *sound;
	while(!(sound = clip.Sound()))
		std::this_thread::sleep_for(std::chrono::milliseconds(1));
	return *sound;
}

TEST(Sounds, HaveOneForEveryKey)
{
	Sounds sounds("Content");
	for(const char *name : {"Snd_BGM_CrackFight", "Snd_UI_Button_Touch_In", "Snd_UI_Battle_Stage_Clear", "Voice_Druid_23_en",
	                        "voice_story_1_ko", "Snd_MON_Unheard_Of"}) {
		const auto clip = sounds.Find(name);
		ASSERT_TRUE(clip) << name;
		EXPECT_EQ(clip, sounds.Find(name));
		const auto &sound = Wait(*clip);
		EXPECT_NEAR(double(sound.size()) / 2 / AudioClip::Rate, clip->Length, .01) << name;
		double power = 0;
		for(const std::int16_t sample : sound)
			power += double(sample) * sample;
		const double loudness = std::sqrt(power / double(sound.size())) / 32768;
		EXPECT_GT(loudness, .01) << name;
		EXPECT_LT(loudness, .25) << name;
		// No clicks: effects begin and end in silence, and music loops without a jump.
		EXPECT_LT(std::abs(sound.front() - sound[sound.size() - 2]), 600) << name;
	}
	EXPECT_EQ(Wait(*Sounds("Content").Find("Snd_UI_Popup01")), Wait(*sounds.Find("Snd_UI_Popup01"))) << "the same in every run";
	EXPECT_FALSE(sounds.Find("TL_Default_Attack_01"));
}

TEST(AudioMixer, BlendsSnapshotsOverTheSettings)
{
	const auto mixer = std::dynamic_pointer_cast<AudioMixer>(Assets("Content").LoadNow("TavroAudioMixer.mixer"));
	ASSERT_TRUE(mixer);
	for(const char *name : {"MasterVolume", "BgmVolume", "CombatSfxVolume", "UiVolume", "VoiceVolume"})
		EXPECT_TRUE(mixer->SetFloat(name, 0)) << name;
	EXPECT_FALSE(mixer->SetFloat("NoSuchVolume", 0));
	EXPECT_FALSE(mixer->TransitionTo("NoSuchSnapshot", .5f));

	EXPECT_FLOAT_EQ(mixer->Gain("CombatSfx"), 1);
	ASSERT_TRUE(mixer->TransitionTo("OutOfCombat", .5f));
	mixer->Update(.25f);
	EXPECT_NEAR(mixer->Gain("CombatSfx"), .01f, .001f);
	mixer->Update(.25f);
	EXPECT_EQ(mixer->Gain("CombatSfx"), 0);
	EXPECT_FLOAT_EQ(mixer->Gain("Ui"), 1);
	mixer->TransitionTo("Combat", 0);
	EXPECT_FLOAT_EQ(mixer->Gain("CombatSfx"), 1);
	mixer->SetFloat("BgmVolume", -20);
	EXPECT_FLOAT_EQ(mixer->Gain("Bgm"), .1f);
	mixer->SetFloat("MasterVolume", -80);
	EXPECT_EQ(mixer->Gain("Bgm"), 0);
}

TEST(AudioSource, PlaysInTheTimeThatItIsGiven)
{
	Audio &audio = Audio::Use();
	Ref<Object> object = Object::Make("Snd_UI_Button_Touch_In");
	AudioSource &source = object->Add<AudioSource>();
	const float length = source.Length();
	ASSERT_GT(length, .1f);
	source.Play(1);
	audio.Update(1);
	EXPECT_TRUE(source.IsPlaying());
	source.Pause();
	audio.Update(length * 2);
	EXPECT_FALSE(source.IsPlaying());
	source.UnPause();
	audio.Update(length * .9f);
	EXPECT_TRUE(source.IsPlaying());
	audio.Update(length * .2f);
	EXPECT_FALSE(source.IsPlaying());

	source.Loop = true;
	source.Play();
	audio.Update(length * 5.5f);
	EXPECT_TRUE(source.IsPlaying());
	object->SetActive(false);
	EXPECT_FALSE(source.IsPlaying());
	source.Play();
	EXPECT_FALSE(source.IsPlaying());
	source.PlayOnStart = true;
	object->SetActive(true);
	EXPECT_TRUE(source.IsPlaying());
	object->DestroyNow();
	World::Frame(0);
	audio.Update(1);
	Audio::Drop();
}

TEST(DeviceAudio, ServesManyVoicesAndForgetsThem)
{
	// A device that accepts all samples and plays nothing.
	SDL_setenv("SDL_AUDIODRIVER", "dummy", 1);
	DeviceAudio audio;
	ASSERT_TRUE(audio.IsAudible());
	Sounds sounds("Content");
	std::vector<std::shared_ptr<AudioVoice>> voices;
	for(int i = 0; i < 40; ++i) {
		voices.push_back(audio.MakeVoice());
		voices.back()->Clip = sounds.Find("Snd_UI_Enter_" + std::to_string(i % 4));
		voices.back()->Loop = i % 2;
		Wait(*voices.back()->Clip);
		voices.back()->Play();
	}
	for(int frame = 0; frame < 20; ++frame) {
		audio.Update(.05f);
		if(frame == 5)
			voices[1]->Stop();
		if(frame == 8)
			voices[3]->Play();
		if(frame == 10)
			voices.resize(20);
		audio.IsPaused = frame == 12;
	}
	EXPECT_FALSE(voices[0]->IsPlaying());
	EXPECT_FALSE(voices[1]->IsPlaying());
	EXPECT_TRUE(voices[3]->IsPlaying());
}

} // namespace
} // namespace Tavro
