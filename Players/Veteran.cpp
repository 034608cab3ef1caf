#include "Players/Veteran.h"

#include "Players/BarePlayer.h"
#include "Players/FirstSteps.h"

#include "Client/Game/User/ConditionalPackageInfo.h"
#include "Client/Managers/UIManager.h"
#include "DevServer/PlatformStandIn.h"
#include "DevServer/Requests/Requests.h"
#include "Engine/Device/Device.h"
#include "Utils/TavroTime.h"

namespace Tavro {

using GameData::AdventureDungeonInfoSpec, GameData::AntiqueInfoSpec, GameData::BindingStoneInfoSpec, GameData::ChapterInfoSpec,
    GameData::EquipSpec, GameData::ItemSpec, GameData::RelicInfoSpec, GameData::SkillItemSpec;

// Adds one finished process for each guide in the game data. Entries already there are not looked
// for, so a second call adds them all again.
void ShowAround(StandIn::Hero &hero)
{
	for(const auto *guide : GameDataManager::GetDataList<GameData::GuideInfoSpec>()) {
		Protocol::TutorialProcess &process = *hero.State.AddTutorialProcesses();
		process.SetUid(guide->Uid());
		process.SetDone(true);
	}
}

/// `count` records, spread over a table.
template <class Spec> static std::vector<uint64_t> Some(size_t count, const auto &isWanted)
{
	// Gathers the matching records in table order, then picks from evenly spaced places. With 10
	// matches and a count of 4, the places are 0, 2, 5 and 7.
	std::vector<uint64_t> all, some;
	for(const Spec *spec : GameDataManager::GetDataList<Spec>())
		if(isWanted(*spec))
			all.push_back(spec->Uid());
	// The cap keeps the chosen places distinct. When nothing matches, count becomes 0, so the loop
	// with its division is skipped and the result is empty.
	count = std::min(count, all.size());
	for(size_t i = 0; i < count; ++i)
		some.push_back(all[i * all.size() / count]);
	return some;
}

void Veteran::Endow()
{
	StandIn::Gifts &gifts = Server.Game.Gifts;
	Protocol::ResCharacterSelect &state = _hero->State;
	DBSchema::DBCharacter &character = *state.MutableCharacter();
	// The level rises through the server's own handling of experience instead of being set. Each
	// portion is 50 plus a hundredth of the current experience, so the portions grow with it.
	while(character.Level() < 60)
		gifts.AddExp(*_hero, 50 + character.Exp() / 100);
	character.SetGold(12'345'678);
	character.SetBlueGem(48'000);
	character.SetRedGem(6'200);
	character.SetAncientCoin(3'400);
	character.SetMithril(25'000);
	character.SetSoulStone(1'800);

	const auto own = GameDataManager::GetData<GameData::CharacterInfoSpec>(character.Uid())->ClassType();
	const auto any = [](const auto &) { return true; };
	const auto suits = [=](const auto &spec) { return spec.ClassType() == own || spec.ClassType() == GameData::CT_None; };
	const auto isUsual = [=](const auto &spec) { return suits(spec) && StandIn::NumberOf(spec.Uid()) <= 7; };
	for(const uint64_t uid : Some<ItemSpec>(999, any))
		gifts.AddItem(*_hero, uid,
		              GameDataManager::GetData<ItemSpec>(uid)->ItemType() == GameData::Item_Scroll ||
		                      uid == UidOf("item.stone.iron")
		                  ? 5'000
		                  : 40);
	// Several copies of some, so that there is something to combine.
	for(int place = 0; const uint64_t uid : Some<EquipSpec>(31, isUsual))
		for(int copy = place++ % 4 ? 1 : 3; copy > 0; --copy)
			gifts.AddEquip(*_hero, uid);
	// The counter runs over the kinds, not the copies, so every fourth kind from the first on
	// comes four times. If 23 kinds are found, places 0, 4, 8, 12, 16 and 20 give 24 copies and
	// the other 17 give one each, 41 in all.
	for(int place = 0; const uint64_t uid : Some<SkillItemSpec>(23, isUsual))
		for(int copy = place++ % 4 ? 1 : 4; copy > 0; --copy)
			gifts.AddSkill(*_hero, uid);
	const auto isPlainRelic = [=](const RelicInfoSpec &spec) { return suits(spec) && StandIn::NumberOf(spec.Uid()) == 1; };
	// Starts from relics numbered 1 and gives a sibling of each instead: with seven relics the
	// second argument runs 1, 2, 3, 4, 1, 2, 3, while the last one alternates between 9 and 1.
	for(int place = 0; const uint64_t uid : Some<RelicInfoSpec>(7, isPlainRelic)) {
		gifts.AddRelic(*_hero, GetSibling<RelicInfoSpec>(uid, 1 + place % 4)->Uid(), place % 2 ? 1 : 9);
		// Counted here because the call above uses the place twice; an increment among its
		// arguments would have no defined order.
		++place;
	}
	for(int place = 0; const uint64_t uid : Some<BindingStoneInfoSpec>(13, any))
		gifts.AddBindingStone(*_hero, uid, place++ % 2 ? 1 : 9);
	for(const uint64_t uid : Some<AntiqueInfoSpec>(7, any))
		gifts.AddAntique(*_hero, uid, 3);

	// Index 2 is the third chapter, so the table needs at least three.
	const ChapterInfoSpec &chapter = *GameDataManager::GetDataList<ChapterInfoSpec>()[2];
	const uint64_t stageUid =
	    UidOf(GameDataManager::GetData<AdventureDungeonInfoSpec>(chapter.AdventureDungeonUid())->StagePrefix(), ".", 4);
	state.MutableAdventure()->SetMaxChapterUid(chapter.Uid());
	state.MutableAdventure()->SetMaxDungeonUid(chapter.AdventureDungeonUid());
	state.MutableAdventure()->SetMaxStageUid(stageUid);
	// The party stands at the very stage that is the hero's furthest, so both sets of fields have
	// to be changed together.
	state.MutableParty()->SetChapterUid(chapter.Uid());
	state.MutableParty()->SetDungeonUid(chapter.AdventureDungeonUid());
	state.MutableParty()->SetStageUid(stageUid);

	ShowAround(*_hero);
	StandIn::Context context{Server.Game, Server.Game.Ledger, nullptr, _hero};
	// Opening the day comes before the changes below, so that they have the last word on the
	// state.
	StandIn::OpenDay(context);
	// Suppress the attendance and season popups.
	state.SetIsTodayNewConnect(false);
	// A week in milliseconds: 604,800,000.
	constexpr uint64_t week = 7 * 24 * 3'600'000;
	state.MutableMissionReward()->SetStartTimestamp(state.MissionReward().StartTimestamp() - week);
	// Mark all unlocks, chapters and offers as already seen.
	const auto note = [&](const std::string &key, int64_t value, const std::string &text = "") {
		Protocol::SettingItem &item = *state.AddSettingItems();
		item.SetKey(key);
		item.SetValue(value);
		item.SetStrValue(text);
	};
	for(const auto *lock : GameDataManager::GetDataList<GameData::GameLockInfoSpec>())
		note(GameDataManager::GetStringByUid(lock->Uid()), 1);
	note("EnterNewChapterIndex", 3);
	for(const auto *offer : GameDataManager::GetDataList<GameData::ShopPackageInfoSpec>())
		note("CONDITION_PACKAGE_" + std::to_string(offer->Uid()), 0,
		     PackageData{offer->Uid(), TavroTime::UtcNowULong(), true}.ToJson());
}

void Veteran::Arrive(const Preparation &prepare)
{
	Server.Neighbours.MoveIn();
	// The BarePlayer is a temporary that is gone after this statement; only the pointer to the
	// server's hero is kept.
	_hero = &BarePlayer{Server}.Begin("Hilde", "Bramwell");
	// On a phone nobody types a name below, so the account is tied to the phone's player id
	// beforehand.
	if(Device::Get().IsPhone())
		Server.Game.Ledger.Accounts.at(_hero->State.Character().UserId()).State.MutableUser()->SetPlayerId(Phone().PlayerId);
	Endow();
	if(prepare)
		prepare(*_hero);
	// Comes after the preparation, so that the caller's changes are taken into account too.
	Server.Game.Weigh(*_hero);

	Start();
	Tap("SurimakCI");
	if(IsAskedToDownload(*this))
		Tap("BtnDualYes");
	if(Device::Get().IsPhone())
		Tap("TouchToStartSection");
	else
		SignIn(*this, "Hilde");
	WaitForScene(SceneType::CharacterSelect);
	Tap("CharacterStartButton");
	WaitForScene(SceneType::Combat);
	// The scene can be current while the progress viewer still covers it, so its end is awaited
	// separately.
	WaitUntil("the road", [] { return !TavroSceneManager::Instance().IsProgressViewerEnabled(); });
	Run(1);
}

void Veteran::GoTo(SceneType scene)
{
	static const std::map<SceneType, const char *> buttons = {{SceneType::Lobby, "TerritoryButton"},
	                                                          {SceneType::Character, "CharacterButton"},
	                                                          {SceneType::World, "WorldButton"},
	                                                          {SceneType::Combat, "CombatButton"}};
	// Popups go first, since an open one could keep the tap from the navigation bar. The lookup
	// after it throws for a scene that has no button in the table.
	ClosePopups();
	Tap(buttons.at(scene));
	WaitForScene(scene);
	Run(.5f);
}

void Veteran::ClosePopups()
{
	UIManager::Instance()->CloseAllOpenedPopups();
	Run(.4f);
}

} // namespace Tavro
