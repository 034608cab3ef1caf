/*
 * Checks what is shown over and around a fight: health and cast bars, floating texts, party signs,
 * scores, goals and banners. Most tests build a small view by hand or make a template, feed it
 * values and let time pass in fixed steps before they look at it. Many turn on sharing: bars are
 * found by unit through UnitReference, and floating texts are used again by other holders. The
 * last test puts the whole screen through each listed language and looks for text that doesn't
 * fit.
 */
#include "../Game/PlayerTest.h"

#include "Client/Game/Dungeon/DungeonManager.h"
#include "Client/Managers/ResourceManager.h"
#include "Client/UI/Combat/CombatBanner.h"
#include "Client/UI/Combat/CombatHpView.h"
#include "Client/UI/Combat/CombatInteractionView.h"
#include "Client/UI/Combat/GoalNotification.h"
#include "Client/UI/Combat/HeroCard.h"
#include "Client/UI/Combat/PartyView.h"
#include "Client/UI/Combat/SctText.h"
#include "Client/UI/Instances/RiftRankView.h"
#include "Client/UI/Instances/WorldBossScoreView.h"
#include "Engine/Rendering/Drawing.h"
#include "Engine/Templates/Template.h"
#include "Engine/UI/GameLoop.h"

namespace Tavro {

class FightBars : public PlayerTest {
protected:
	// Makes a named child under the given object and returns the component added to it, ready to
	// be assigned to a view's field.
	template <class T> static Ref<T> Part(Object &of, const char *name)
	{
		Object &part = Object::Make(name, &of);
		return part.Add<T>();
	}
	static Object &Screen()
	{
		Object &screen = Object::Make("screen");
		screen.Add<Canvas>();
		return screen;
	}
	void Play(float seconds)
	{
		// Time passes in frames of .02 seconds. Rounding matters, as .16f * 50 may fall just short
		// of 8 and would lose a frame if it were cut off.
		for(int frames = int(std::lround(seconds * 50)); frames > 0; --frames)
			World::Frame(.02f);
	}
};

TEST_F(FightBars, WhatWasLostFollowsTheHealth)
{
	Object &object = Object::Make("bar", &Screen());
	UnitHpView &bar = object.Add<UnitHpView>();
	bar.HpBar = Part<Image>(object, "HpBar");
	bar.HpDoubleBar = Part<Image>(object, "HpDoubleBar");
	bar.SetHp(1000, 1000, 0);
	bar.SetHp(600, 1000, 0);
	EXPECT_FLOAT_EQ(bar.HpBar->Amount, .6f);
	// The front bar drops at once, while the one behind it still shows the full health after .16
	// seconds.
	Play(.16f);
	EXPECT_FLOAT_EQ(bar.HpDoubleBar->Amount, 1);
	// Being told the same again delays nothing.
	bar.SetHp(600, 1000, 0);
	Play(.5f);
	EXPECT_NEAR(bar.HpDoubleBar->Amount, .6f, .001f);
	// Healing doesn't trail: the bar behind jumps to .8 together with the health.
	bar.SetHp(800, 1000, 0);
	EXPECT_FLOAT_EQ(bar.HpDoubleBar->Amount, .8f);
	// A maximum of 0 must give an empty bar and not a division by zero.
	bar.SetHp(5, 0, 0);
	EXPECT_FLOAT_EQ(bar.HpBar->Amount, 0);
}

TEST_F(FightBars, CastsFillTheBarAndChannelsDrainIt)
{
	Object &object = Object::Make("bar", &Screen());
	UnitHpView &bar = object.Add<UnitHpView>();
	bar.ManaCastBar = Part<Image>(object, "ManaCastBar");
	bar.ManaFull = Object::Make("ManaFull", &object);
	bar.SetMana(10, 10);
	EXPECT_TRUE(bar.ManaFull->IsActiveSelf());
	bar.StartCasting(1, 1);
	EXPECT_FALSE(bar.ManaFull->IsActiveSelf()) << "the mana is spent";
	Play(.5f);
	EXPECT_NEAR(bar.ManaCastBar->Amount, .5f, .05f);
	// Channelling starts from a full bar and lasts two seconds here, so half a second leaves 1 -
	// .5 / 2 = .75.
	bar.StartChanneling(1, 2);
	Play(.5f);
	EXPECT_NEAR(bar.ManaCastBar->Amount, .75f, .05f);
	// The bar must stay empty after the cancel and not be filled again by the cast or the
	// channelling that was running.
	bar.CancelCasting();
	Play(.5f);
	EXPECT_FLOAT_EQ(bar.ManaCastBar->Amount, 0);
}

TEST_F(FightBars, ABarTakesBackOnlyItsOwnPlace)
{
	Object &screen = Screen();
	auto &first = Object::Make("1", &screen).Add<UnitHpView>(), &second = Object::Make("2", &screen).Add<UnitHpView>();
	const ObjectId a("A"), b("B");
	first.BindUnit(a);
	second.BindUnit(b);
	// The party's order changes: each now shows whom the other did.
	first.BindUnit(b);
	// The second bar was bound to b, but b's entry already belongs to the first. Moving on to a
	// must leave that entry alone, or b would have no bar.
	second.BindUnit(a);
	EXPECT_EQ(UnitReference::GetUnitHpView(b), Ref<UnitHpView>(first));
	EXPECT_EQ(UnitReference::GetUnitHpView(a), Ref<UnitHpView>(second));
	// Destroying a bar takes its unit's entry with it, so that no lookup finds a dead view.
	first.Owner().DestroyNow();
	EXPECT_FALSE(UnitReference::GetUnitHpView(b));
	// Binding an empty id reports false, gives up a and leaves the bar vacant.
	EXPECT_FALSE(second.BindUnit({}));
	EXPECT_FALSE(UnitReference::GetUnitHpView(a));
	EXPECT_TRUE(second.IsVacant());
}

TEST_F(FightBars, AGrowingPartyLeavesNoBarThatBelongsToNobody)
{
	Object &screen = Screen(), &object = Object::Make("bars", &screen);
	CharacterHpViewGroup &group = *Part<CharacterHpViewGroup>(object, "heroes");
	Object &sample = Object::Make("sample", &group.Owner());
	sample.Add<CharacterHpView>();
	group.SampleGo = sample;
	// Grows and then shrinks the group. It holds one view per hero each time, yet none is found
	// among the bars below while no unit is bound.
	for(const int heroes : {1, 4, 2}) {
		group.Init(heroes, 1);
		EXPECT_EQ(group.HpViews().size(), size_t(heroes));
		EXPECT_TRUE(object.AllBelow<CharacterHpView>().empty()) << heroes;
	}
}

TEST_F(FightBars, ASmallerPartyLeavesNobodyWithTwoBars)
{
	Object &screen = Screen(), &object = Object::Make("bars", &screen);
	CombatHpView &bars = object.Add<CombatHpView>();
	bars.CharHpViewGroup = Part<CharacterHpViewGroup>(object, "heroes");
	Object &sample = Object::Make("sample", &bars.CharHpViewGroup->Owner());
	sample.Add<CharacterHpView>();
	bars.CharHpViewGroup->SampleGo = sample;
	TavroList<SharedCharacter> party(3);
	for(size_t i = 0; i < party.size(); ++i)
		party[i].objectId = ObjectId("C" + std::to_string(i));
	// Fills the bars as a fight would: the list is set up first, and then each place is bound to
	// the member who holds it.
	const auto come = [&] {
		bars.InitCharacterList(&party);
		// There is no fight that would know them.
		for(size_t i = 0; i < party.size(); ++i)
			bars.CharHpViewGroup->GetHpView(int(i))->BindUnit(party[i].objectId);
	};
	come();
	const ObjectId last = party[2].objectId;
	// Without C0 the others move up, so C2 goes from the third bar to the second. The third must
	// let go of C2, or two bars would follow the same hero.
	party.erase(party.begin());
	come();
	EXPECT_EQ(bars.CharHpViewGroup->HpViews().size(), 2u);
	int bound = 0;
	for(const auto &view : object.AllBelow<CharacterHpView>(true))
		bound += view->UnitId() == last;
	EXPECT_EQ(bound, 1);
	// Both remaining bars are bound, so there is no vacant one to hand out.
	EXPECT_FALSE(bars.GetVacantHpView(true));
}

TEST_F(FightBars, ATextIsGivenBackOnceWhetherItHasALookOrNot)
{
	Object &object = Object::Make("text", &Screen());
	SctUiMessage &message = object.Add<SctUiMessage>();
	int over = 0;
	// The message has no animation or text parts, so its end can come only from the time that
	// passes. The callback counts how often it is given back: not yet after 2.4 seconds, and
	// exactly once by 4.4.
	message.SetMessage({SctMessageType::Miss, true, false, ""}, {&message, [&over](SctUiMessage &) { ++over; }});
	Play(2.4f);
	EXPECT_EQ(over, 0);
	Play(2);
	EXPECT_EQ(over, 1);
}

TEST_F(FightBars, ATextThatWasEndedEarlyLeavesItsNextUserAlone)
{
	UnitHud &first = *Part<UnitHud>(Screen(), "first"), &second = *Part<UnitHud>(Screen(), "second");
	const SctMessageInfo blow(SctMessageType::Damage, true, false, "-1");
	first.AddSct(blow);
	const Ref<Object> text = first.Owner().Below<SctUiMessage>()->Owner();
	// The holder lets go of the text and then the text itself is destroyed, long before its time
	// is up. The three seconds that follow would bring out an end that was still pending.
	first.Dispose();
	ResourceManager::Destroy(text);
	Play(3);
	second.AddSct(blow);
	second.AddSct(blow);
	// Had one text been given back twice, both calls could have received the same object and only
	// one would be found here.
	EXPECT_EQ(second.Owner().AllBelow<SctUiMessage>().size(), 2u);
}

TEST_F(FightBars, APooledNumberFliesUpOverItsNewHolder)
{
	UnitHud &first = *Part<UnitHud>(Screen(), "first"), &second = *Part<UnitHud>(Screen(), "second");
	// Sets the second holder well apart from the first, so a text that kept its old place would be
	// far off.
	second.Owner().Margin.left = 600;
	for(UnitHud *hud : {&first, &second}) {
		hud->AddSct({SctMessageType::Damage, true, false, "-1"});
		Play(.1f);
		EXPECT_NEAR(hud->Owner().Below<SctText>()->Owner().Position().x, hud->Owner().Position().x, 1);
		hud->Dispose();
	}
}

TEST_F(FightBars, OneSkillIsNamedAtATime)
{
	UnitHud &hud = *Part<UnitHud>(Screen(), "hud");
	for(const SctMessageType type : {SctMessageType::ActiveSkill, SctMessageType::Damage, SctMessageType::ActiveSkill})
		hud.AddSct({type, false, false, "Fireball"});
	// The second skill takes the place of the first, while the damage number in between stays: two
	// messages, not three.
	EXPECT_EQ(hud.MessageCount(), 2u);
}

TEST_F(FightBars, ASignFadesInTheLastHalfOfItsLife)
{
	Object &object = Object::Make("sign", &Screen());
	SctMessage &sign = object.Add<SctMessage>();
	sign.Group = Object::Make("Group", &object);
	sign.SetMessage({SctMessageType::Level, true, false, "Level 2"});
	// The sign is still opaque at .9 seconds and half faded at 1.5, which fits a fade over the
	// second half of a life of two seconds.
	Play(.9f);
	EXPECT_EQ(sign.Group->Alpha, 1);
	Play(.6f);
	EXPECT_NEAR(sign.Group->Alpha, .5f, .1f);
}

TEST_F(FightBars, NumbersMakeRoomForEachOther)
{
	Object &screen = Screen();
	std::vector<Rect> taken;
	for(const char *text : {"-1,204", "-77", "-35,118", "-9"}) {
		Object &object = Object::Make("number", &screen);
		SctText &number = object.Add<SctText>();
		number.MainText = Part<TavroText>(object, "MainText");
		number.SetMessage({SctMessageType::Damage, true, false, text});
		const Vec2 at = object.Position().Flat(), size = number.MainText->PreferredSize();
		// The position is the middle of the lower edge. Only half of the height counts, so lines
		// may come a little closer than their full boxes would allow.
		const Rect area{at.x - size.x / 2, at.y, size.x, size.y / 2};
		for(const Rect &other : taken)
			EXPECT_FALSE(area.Meets(other)) << text;
		taken.push_back(area);
	}
}

TEST_F(FightBars, TheCurtainBeforeADuelReachesFromSideToSideDownToTheCards)
{
	// Layout::Screen is shared by all tests, so the usual size is kept here and put back at the
	// end.
	const Rect usual = Layout::Screen;
	// One screen is wider and one is taller than the usual shape, so a curtain of fixed size would
	// fail on one of them.
	for(const Rect screen : {Rect{0, 0, 1440, 1920}, Rect{0, 0, 1080, 2400}}) {
		Layout::Screen = screen;
		Object &duel = *Template::Make("UI/Combat/ArenaUiCanvas");
		// The intro and the duelists are switched on by hand, since no duel is running that would
		// do it.
		for(const Ref<Object> &part : duel.AllBelow<Object>(true))
			if(part->Name == "Intro" || part->Name == "Duelists")
				part->SetActive(true);
		Play(.02f);
		const auto players = duel.AllBelow<ClipPlayer>();
		const auto curtain = std::ranges::find(players, "duel.curtain", [](const auto &player) { return player->Clip; });
		ASSERT_NE(curtain, players.end());
		const Rect area = (*curtain)->Owner().Area;
		EXPECT_EQ(area.w, screen.w);
		// Heights grow upwards: the curtain has to end at most 200 below the upper edge and reach
		// down at least to the top of the card.
		EXPECT_GE(area.Top(), screen.h - 200);
		EXPECT_LE(area.y, duel.Below<HeroCard>()->Owner().Area.Top());
		duel.DestroyNow();
	}
	Layout::Screen = usual;
}

TEST_F(FightBars, AMemberShowsWhatHeDoesButNotTooOften)
{
	Object &object = Object::Make("member", &Screen());
	PartyStatusView &view = object.Add<PartyStatusView>();
	view.OffIndicator = Object::Make("away", &object);
	view.ActionNotifierIcon = Part<TavroImage>(object, "icon");
	view.ActionNotifierAnimation = Part<ClipPlayer>(object, "clips");
	view.ActionNotifierAnimation->Clip = "sign.come";
	// The sign plays at 0 and at 1500 but not at 1499. The same flag serves as Connected, so the
	// sign for being away is checked both ways as well.
	for(const auto &[time, isShown] : {std::pair{0, true}, {1499, false}, {1500, true}}) {
		DeviceClock::Stop(TavroTime::ToDateTime(Now + time));
		PartyMemberStatus status;
		status.Connected = isShown;
		status.UserAction = UserAction::BlackSmith;
		// Stopping the clip first means that a playing clip below can only have been started by
		// Invalidate.
		view.ActionNotifierAnimation->Stop();
		view.Invalidate(status);
		EXPECT_EQ(view.ActionNotifierAnimation->IsPlaying(), isShown) << time;
		EXPECT_EQ(view.OffIndicator->IsActive(), !status.Connected);
	}
}

TEST_F(FightBars, ARiftsResultShowsWhoStillFights)
{
	SignIn();
	const Ref<RiftRankView> result = Template::Make("UI/Popup/InstanceRewardPopup")->Below<RiftRankView>(true);
	DBInstanceRift rift;
	rift.SetDbid("R");
	// It is from before the end.
	const auto snapshot = std::make_shared<SharedRift>();
	// The shared id ties the snapshot to the rift whose result is shown.
	snapshot->dungeonId = rift.Dbid();
	for(const std::string &id : {User().CharacterId, std::string("C2")}) {
		rift.AddMemberInfo()->SetCharacterId(id);
		SharedRiftCharacter &fighter = snapshot->characters.emplace_back();
		fighter.characterId = id;
		fighter.isChallenging = true;
	}
	User().OnUpdateRiftInfo(snapshot);
	// The snapshot says that both are fighting all along. The player's own row never shows it, and
	// the other's row shows it only until the rift is complete.
	for(const bool isBeaten : {false, true}) {
		rift.SetComplete(isBeaten);
		result->SetPartyInfo(rift);
		EXPECT_FALSE(result->PartyRankElements[0]->Fighting->IsActiveSelf());
		EXPECT_EQ(result->PartyRankElements[1]->Fighting->IsActiveSelf(), !isBeaten);
	}
}

TEST_F(FightBars, ASeatOfThePartyNamesItsCharacter)
{
	User().Party = std::make_shared<DBParty>();
	User().Party->SetCharacter2Id("C7");
	EXPECT_EQ(PartyView::GetPartyMemberId(2), "C7");
	// A seat that nobody has taken gives an empty id.
	EXPECT_EQ(PartyView::GetPartyMemberId(4), "");
}

TEST_F(FightBars, AScoreShinesOnceItBeatsARecord)
{
	const Ref<WorldBossScoreView> view = Template::Make("UI/Combat/WorldBossUiCanvas")->Below<WorldBossScoreView>(true);
	User().WorldBossTodayBestScore = 100;
	User().WorldBossBestScore = 200;
	// A tie is no record: 100 only equals today's best, 200 beats that but equals the best ever,
	// and 201 beats both.
	for(const auto &[score, today, ever] : {std::tuple{100, false, false}, {200, true, false}, {201, true, true}}) {
		view->Invalidate(score);
		EXPECT_EQ(view->TodayBestRecordEffectGo->IsActiveSelf(), today) << score;
		EXPECT_EQ(view->NewRecordEffectGo->IsActiveSelf(), ever) << score;
	}
}

TEST_F(FightBars, TheGoalIsTheFirstMissionThatIsNotDone)
{
	const Ref<GoalNotification> goal = Template::Make("UI/Combat/AdventureUiCanvas")->Below<GoalNotification>(true);
	Tables.Add<GameData::MissionScheduleInfoSpec>("mission_schedule.1");
	User().MissionReward = std::make_shared<DBMissionReward>();
	User().MissionReward->SetScheduleUid(UidOf("mission_schedule.1"));
	// Both missions need a count of 3. The first has reached it and is passed over, so the goal
	// shows the second with 1 of 3.
	for(const auto &[key, count] : {std::pair{"mission.done", 3}, {"mission.begun", 1}}) {
		auto &mission = Tables.Add<GameData::MissionInfoSpec>(key);
		mission.SetMissionType(GameData::Mission_Daily);
		mission.SetDesc(key);
		mission.SetAchieveCount(3);
		User().CurrentMissions[UidOf(key)] = std::make_shared<DBMission>();
		User().CurrentMissions[UidOf(key)]->SetCount(count);
	}
	goal->Activate(true);
	EXPECT_EQ(goal->GoalDesc->Text(), "mission.begun (1/3)");
	// Progress is counted without a new entrance.
	goal->NotiAnimation->Stop();
	User().CurrentMissions[UidOf("mission.begun")]->SetCount(2);
	goal->Invalidate(false);
	EXPECT_EQ(goal->GoalDesc->Text(), "mission.begun (2/3)");
	EXPECT_FALSE(goal->NotiAnimation->IsPlaying());
	// With both missions done there is no goal left, and the sign's body is hidden.
	User().CurrentMissions[UidOf("mission.begun")]->SetCount(3);
	goal->Invalidate(false);
	EXPECT_FALSE(goal->Body->IsActiveSelf());
}

TEST_F(FightBars, TheSpeedGoesRound)
{
	Object &object = Object::Make("buttons", &Screen());
	CombatInteractionView &view = object.Add<CombatInteractionView>();
	// Starting from the normal speed, each click goes one step up, and the click after 2 returns
	// to 1.
	for(const float speed : {1.5f, 2.f, 1.f}) {
		view.OnClickSpeedToggleButton();
		EXPECT_FLOAT_EQ(view.GameSpeed(), speed);
	}
}

TEST_F(FightBars, OnlyTheLastBannerIsHeardOf)
{
	Object &object = Object::Make("banner", &Screen());
	CombatBanner &banner = object.Add<CombatBanner>();
	std::vector<BannerType> heard;
	banner.OnCompleteListeners.Add({&banner, [&heard](BannerType type, bool) { heard.push_back(type); }});
	banner.ShowBanner(BannerType::EnterDungeon, BannerAnimationType::Up, .5f);
	// The first banner would last .5 seconds, so it is replaced while still showing and must never
	// report its end.
	Play(.2f);
	banner.ShowBanner(BannerType::Victory, BannerAnimationType::Up, .5f);
	Play(1);
	EXPECT_EQ(heard, std::vector{BannerType::Victory});
	// A shown banner rests at a height of 200; a hidden one waits at 1500.
	EXPECT_NEAR(object.LocalPosition().y, 200, 1);
	banner.HideBanner(BannerAnimationType::None, 0);
	EXPECT_NEAR(object.LocalPosition().y, 1500, 1);
}

/// With FIGHT_PICTURES=folder it leaves a picture of each language there.
TEST_F(FightBars, EverythingFitsInEveryLanguage)
{
	const int mistakes = Template::mistakes;
	Drawing::Use(Graphics::Open(1080, 1920, true));
	TextDataManager &texts = TextDataManager::Instance();
	// Marks the texts as ready so that they are used from the files loaded below. It is taken back
	// at the end, because the manager is shared.
	texts.LangDataReady = true;
	for(const std::string language : {"en", "ko", "zh", "tw", "de", "fr", "th", "id", "pt"}) {
		texts.InitLanguageCode(language);
		Drawing::Get().Letters.SetLanguage(language);
		ASSERT_TRUE(texts.LoadTextDataAsset(PackedWorld() + "/Lang", "text_" + language + ".pb"));
		// The screen is made anew for each language, after its texts and letters are in place.
		const Ref<Object> screen = ResourceManager::Instance()->Instantiate("UI/Combat/AdventureUiCanvas");
		ASSERT_TRUE(screen);
		screen->Below<AdventureInteractionView>()->OnStart();
		// Shows the signs together, as each has to fit. Health bars and casting indicators are
		// left out.
		for(const Ref<TavroView> &sign : screen->AllBelow<TavroView>(true))
			if(!dynamic_cast<UnitHpView *>(sign.Get()) && !dynamic_cast<SkillCastingIndicator *>(sign.Get()))
				sign->Show();
		screen->Below<CombatBanner>()->ShowBanner(BannerType::Victory, BannerAnimationType::None, 0);
		GoalNotification &goal = *screen->Below<GoalNotification>();
		goal.Body->SetActive(true);
		goal.Title->SetLangKey("lang.mission.weekly.mission");
		goal.GoalDesc->SetText("Beat the boss of the day (2/10)");
		goal.Icon->SetIcon("gold_icon");
		// The button's wording depends on the state and on the serial flag, so the four
		// combinations are each given 20 frames before the labels are measured.
		for(const bool serial : {false, true})
			for(const ChallengeState state : {ChallengeState::Searching, ChallengeState::Challenging}) {
				screen->Below<AdventureInteractionView>()->SetChallengeButtonState(state, serial, 12, true);
				for(int i = 0; i < 20; ++i)
					GameLoop::Frame(1 / 30.f);
				for(const Ref<Label> &label : screen->AllBelow<Label>())
					EXPECT_TRUE(label->IsWhole()) << language << ": " << label->Text();
			}
		if(const char *folder = std::getenv("FIGHT_PICTURES")) {
			Painter &painter = Drawing::Get().Painter;
			painter.Begin();
			GameLoop::Draw();
			painter.End();
			painter.Capture().Save(std::string(folder) + "/signs-" + language + ".png");
		}
		screen->DestroyNow();
		// The tutorial's screen is only made and run for one frame; its mistakes enter the same
		// count.
		const Ref<Object> first = ResourceManager::Instance()->Instantiate("UI/Combat/TutorialUiCanvas");
		GameLoop::Frame(1 / 30.f);
		first->DestroyNow();
	}
	EXPECT_EQ(Template::mistakes, mistakes);
	// The language belongs to shared objects, so English is restored for the tests that follow.
	texts.LangDataReady = false;
	texts.InitLanguageCode("en");
	Drawing::Get().Letters.SetLanguage("en");
	EXPECT_EQ(Failures(), 0);
}

} // namespace Tavro
