/*
 * Finds places on the world map, enters their dungeons, sees the fights through and returns, and
 * plays the visits built from these steps. The usual order is GoToPlace, EnterDungeon,
 * WaitForResult and ReturnToMap, each relying on the screen that the one before leaves behind.
 * Some visits prepare the server's hero first, and a few show a popup or fill a view from code
 * instead of playing up to it.
 */
#include "Players/Visits/World.h"
#include "Client/UI/Rewards/Gains.h"

#include "Players/Visits/Visit.h"

#include "Client/Game/Combat/CombatViewManager.h"
#include "Client/Game/Dungeon/DungeonManager.h"
#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/SceneManagement/Scenes/WorldSceneRoot.h"
#include "Client/UI/Combat/Results/ChapterClearPopup.h"
#include "Client/UI/Instances/RiftJoinView.h"
#include "Client/UI/Instances/RiftPartyDamageSection.h"
#include "Client/UI/Screens/Popups.h"

namespace Tavro {

// Searches the objects below one chapter's node, or below the whole map when chapter is 0, and
// takes the first with the name. Chapters count from 1, so chapter 5 is ChapterNodes[4]. The same
// name can occur in several chapters, which is why the visits to the mines give one. The result is
// a point on the screen and holds until the map moves again.
Vec2 FindPlace(Veteran &player, const std::string &name, int chapter)
{
	if(TavroSceneManager::Instance().CurrentSceneType != SceneType::World)
		player.GoTo(SceneType::World);
	const WorldSceneRoot &map = *WorldSceneRoot::Instance;
	const Object &part = chapter ? *map.ChapterNodes[size_t(chapter - 1)] : map.Owner();
	const auto all = part.AllBelow<Object>();
	const auto place = std::ranges::find(all, name, [](const Ref<Object> &object) { return object->Name; });
	if(place == all.end())
		throw AutoPlayer::Stuck("There is no " + name + " on the map");
	const Vec2 middle = Layout::Screen.Center();
	// Drags until the place is within 560 of the middle in height, at most eight times. With the
	// middle at 960 and the place at 2400, the difference of -1440 is limited to -900 and halved,
	// so the finger goes from 1410 up to 510.
	for(int push = 0; push < 8 && std::abs((*place)->Area.Center().y - middle.y) > 560; ++push) {
		const Vec2 way{0, std::clamp(middle.y - (*place)->Area.Center().y, -900.f, 900.f) / 2};
		player.Drag(middle - way, middle + way, 1.5f);
		// The map may glide on after a drag, so it gets time to settle before the position is read
		// again.
		player.Run(1.5f);
	}
	return (*place)->Area.Center();
}

void GoToPlace(Veteran &player, const std::string &name, int chapter)
{
	player.TapAt(FindPlace(player, name, chapter));
	player.Run(1);
}

void EnterDungeon(Veteran &player)
{
	player.Tap("ChallengeButton");
	// The adventure is a fight too, so being in combat is not enough: the type must also have
	// changed from Adventure.
	player.WaitUntil("the fight", [] {
		const DungeonManager &fights = DungeonManager::Instance();
		return fights.CurDungeonType() != DungeonType::Adventure && fights.State() == DungeonState::InCombat;
	});
}

// The fight counts as over when the button back to the map can be tapped, which is also the button
// that ReturnToMap tries first.
void WaitForResult(Veteran &player)
{
	player.WaitUntil(
	    "the result", [&] { return player.CanTap("ToMapButton"); }, 400);
}

// Works with or without a result on the screen. Without one it leaves the running fight by the
// exit and confirms the question.
void ReturnToMap(Veteran &player)
{
	if(player.CanTap("ToMapButton"))
		player.Tap("ToMapButton");
	else {
		player.Tap("ExitButton");
		player.Tap("BtnDualYes");
	}
	player.WaitForScene(SceneType::World);
	player.Run(1);
}

void GiveRiftStones(StandIn::Hero &hero)
{
	for(int place = 0; const char *kind : {"fire.1", "ice.1", "earth.2", "holy.3", "shadow.4", "lightning.5", "fire.2"}) {
		DBSchema::DBRiftStone &stone = *hero.State.AddRiftStones();
		stone.SetProc("load");
		// The increment happens here, so the ids run from stone1 to stone7 and the counts below
		// from 7 down to 1: fire.1 has seven stones and fire.2 has one. An eighth kind would get a
		// count of 0.
		stone.SetDbid("stone" + std::to_string(++place));
		stone.SetUid(UidOf("rift_stone.", kind));
		stone.SetCount(8 - place);
	}
}

VISIT(WorldMap)
{
	player.Arrive();
	player.GoTo(SceneType::World);
	player.Look("road", 3);
	FindPlace(player, "MythrilDungeon", 5);
	player.Look("north");
	FindPlace(player, "MythrilDungeon", 1);
	player.Look("coast");
	player.Tap("DangerGradeButton");
	player.Look("danger");
	player.Tap("CloseButton");
	player.Run(.3f);
	// Taps directly because GoToPlace would let a further second pass, and the picture is meant
	// for an earlier moment.
	player.TapAt(FindPlace(player, "MysteryBoxPrefab"));
	player.Look("box", .6f);
	FindPlace(player, "BossDungeon");
	player.Look("isles");
	PopUp<ChapterClearPopup, UILayer::TopModalLayer>(UserManager::Instance()->AdventureChapterUid);
	player.Look("chapter", 3.2f);
}

VISIT(WorldMapOfABeginner)
{
	player.Arrive([](StandIn::Hero &hero) {
		const uint64_t chapter = UidOf("chapter.1"), road = UidOf("adventure_dungeon.1"),
		               stage = UidOf("adventure_stage.chapter1.2");
		// The best progress and the party's present place are set to the same stage, so the two
		// agree.
		DBSchema::DBAdventure &best = *hero.State.MutableAdventure();
		DBSchema::DBParty &party = *hero.State.MutableParty();
		best.SetMaxChapterUid(chapter);
		best.SetMaxDungeonUid(road);
		best.SetMaxStageUid(stage);
		party.SetChapterUid(chapter);
		party.SetDungeonUid(road);
		party.SetStageUid(stage);
		hero.State.MutableSettingItems()->Clear();
	});
	player.GoTo(SceneType::World);
	player.Look("coast");
	GoToPlace(player, "BastionDungeon");
	player.Look("locked");
	GoToPlace(player, "RiftDungeon");
	player.Look("stoneless");
}

VISIT(ChapterDungeon)
{
	player.Arrive([](StandIn::Hero &hero) { hero.State.MutablePartyInstance()->SetDangerGrade(4); });
	GoToPlace(player, "InstanceDungeon", 2);
	player.Look("found");
	player.Tap("OkButton");
	player.Look("map", 1);
	// The first visit to the place announced its discovery; with that confirmed, the same tap now
	// leads to the gate. Mine does the same.
	GoToPlace(player, "InstanceDungeon", 2);
	player.Look("gate");
	player.Tap("DetailButton");
	player.Tap("AffixSlots");
	player.Look("rule");
	player.PressBackKey();
	player.Run(.3f);
	EnterDungeon(player);
	player.Tap("BossSkillCastingIndicator");
	player.Look("next blow");
	player.PressBackKey();
	player.Look("fight", 4);
	WaitForResult(player);
	player.Look("result", 1.5f);
	ReturnToMap(player);
}

VISIT(Mine)
{
	// One stage is already cleared, so the list of levels does not start from nothing.
	player.Arrive(
	    [](StandIn::Hero &hero) { hero.State.MutablePartyInstance()->AddClearMineStageUids(UidOf("instance_mine.chapter1.2")); });
	GoToPlace(player, "MythrilDungeon", 1);
	player.Look("found");
	player.Tap("OkButton");
	player.Run(.5f);
	GoToPlace(player, "MythrilDungeon", 1);
	player.Look("levels");
	player.Tap("EnterButton");
	player.Look("gate");
	EnterDungeon(player);
	WaitForResult(player);
	player.Look("result", 1.5f);
	ReturnToMap(player);
	player.Look("cleared");
}

VISIT(LabyrinthAndBastion)
{
	player.Arrive();
	GoToPlace(player, "LabyrinthDungeon");
	// Wins no picture of its own: the labyrinth is played once so that the later pictures show it
	// after a fight.
	EnterDungeon(player);
	WaitForResult(player);
	ReturnToMap(player);
	GoToPlace(player, "LabyrinthDungeon");
	player.Look("labyrinth");
	player.Tap("ListButton");
	player.Look("levels");
	player.ClosePopups();
	GoToPlace(player, "BastionDungeon");
	player.Look("bastion");
}

VISIT(WorldBoss)
{
	player.Arrive();
	GoToPlace(player, "BossDungeon");
	EnterDungeon(player);
	player.Look("fight", 8);
	WaitForResult(player);
	player.Look("result", 1.5f);
	ReturnToMap(player);
	GoToPlace(player, "BossDungeon");
	player.Look("gate");
	player.Tap("RankButton");
	player.Look("ranking");
	player.PressBackKey();
	player.Tap("SkillInfoButton");
	player.Look("skills", 1);
	player.PressBackKey();
	player.Look("back", 1);
}

VISIT(BeatenWorldBoss)
{
	player.Arrive();
	player.GoTo(SceneType::World);
	// Changes the server's ledger while the client is already on the map, before the boss's place
	// is opened. Completion and zero health are set together, so the boss's state is consistent
	// for all heroes.
	for(auto &[id, hero] : player.Server.Game.Ledger.Heroes)
		for(DBInstanceWorldBoss &boss : *hero.State.MutableInstanceWorldBosses()) {
			boss.SetComplete(true);
			boss.SetCurrentHp(0);
		}
	GoToPlace(player, "BossDungeon");
	player.Look("gate", 4);
}

VISIT(TenRewards)
{
	player.Arrive();
	UserManager &user = *UserManager::Instance();
	// Uses the item through the client's own request, and the popup is filled from the server's
	// answer when it arrives.
	user.RequestItemUse(user.CharacterId, UidOf("item.purse.large"), false, 0, {}, {},
	                    [](const Protocol::ResItemUse &answer) { ShowAcquired(answer); });
	player.Look("purse", 4);
}

VISIT(ManyRewards)
{
	player.Arrive();
	google::protobuf::RepeatedPtrField<DBEquip> pieces;
	// Copies up to 17 pieces into a list of its own, so the hero's equipment is left as it is. A
	// hero with fewer pieces would show fewer.
	for(const auto &piece : UserManager::Instance()->Equips)
		if(pieces.size() < 17)
			*pieces.Add() = *piece;
	ShowAcquired(pieces);
	player.Look("seventeen", 4);
}

VISIT(Rift)
{
	player.Arrive(GiveRiftStones);
	GoToPlace(player, "RiftDungeon");
	player.Tap("RiftStoneSlot", 3);
	player.Look("stones");
	player.Tap("OpenButton");
	player.Look("opened", 1);
	// Opening the rift came first; the place is then visited again to enter it.
	GoToPlace(player, "RiftDungeon");
	EnterDungeon(player);
	player.Run(6);
	// Nobody else fights here.
	const Object &fight = CombatViewManager::Instance->Owner();
	// The views of the combat scene are filled by hand with the player's damage and with the
	// greeting for someone who joins.
	Fill(fight.Below<RiftPartyDamageSection>(true), UserManager::Instance()->CharacterId, 48'210);
	Fill(fight.Below<RiftJoinView>(true), Lang("lang.rift.desc.challenge.welcome", "Maren"),
	     Lang("lang.rift.desc.challenge.buff"));
	player.Look("fight");
	// Leaves without waiting for the result, so that the gate can be shown and the rift entered a
	// second time, now to the end.
	ReturnToMap(player);
	GoToPlace(player, "RiftDungeon");
	player.Look("gate");
	player.Tap("StatTab");
	player.Look("stats");
	EnterDungeon(player);
	WaitForResult(player);
	player.Look("result");
	ReturnToMap(player);
}

} // namespace Tavro
