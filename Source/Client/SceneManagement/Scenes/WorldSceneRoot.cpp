#include "WorldSceneRoot.h"

#include "Client/Game/Dungeon/DungeonManager.h"
#include "Client/Game/User/Settings/SettingManager.h"
#include "Client/Game/User/User.h"
#include "Client/Managers/GuideManager.h"
#include "Client/Managers/SoundManager.h"
#include "Client/SceneManagement/Scenes/GnbSceneRoot.h"
#include "Client/SceneManagement/TavroSceneManager.h"
#include "Client/Tools/TestFight.h"
#include "Client/UI/Instances/DangerGradeInfoPopup.h"
#include "Client/UI/Instances/InstanceDungeonPopup.h"
#include "Client/UI/Instances/RiftEnterPopup.h"
#include "Client/UI/Models/ModelRenderTexture.h"
#include "Client/UI/Screens/Popups.h"
#include "Client/UI/ShortCut/TavroShortCut.h"
#include "Client/UI/World/ArenaDungeon.h"
#include "Client/UI/World/DailyDungeon.h"
#include "Client/UI/World/MysteryBox.h"
#include "Client/UI/World/RiftDungeon.h"
#include "Client/UI/World/WorldBossDungeon.h"
#include "Client/UI/World/WorldmapChapter.h"
#include "Engine/UI/CanvasGroup.h"
#include "Engine/UI/ScrollArea.h"
#include "Utils/TavroTime.h"

#include <protocol.pb.h>

using namespace Tavro::GameData;

namespace Tavro {

DESCRIBE(WorldSceneRoot, AdditiveSceneRoot, MapScrollView, BastionDungeon, LabyrinthDungeon, BossDungeon, RiftDungeon,
         ArenaDungeon, ChapterNodes, MysteryBoxNodes, Prefab, MysteryBoxPrefab, MonsterRenderer, DangerGrade, NewRiftEffect,
         WorldBossObject, RiftObject, RiftBG, SetWorldScrollIndex, SetWorldScrollShortCut, OnDangerGradeButton, TestDungeonButton,
         TutorialDungeonButton, TestPvpDungeonButton, OnClickTestDungeonButton, OnClickTestPvpDungeonButton,
         OnClickTutorialDungeonButton, OnEnterTestWorldBossDungeon)

template <class T> static Record<T> First(const RecordList<T> &records)
{
	return records.empty() ? nullptr : records[0];
}

// ---- Coming

void WorldSceneRoot::InitScene()
{
	AdditiveSceneRoot::InitScene();
	Instance = this;
	for(const auto &button : {TestDungeonButton, TutorialDungeonButton, TestPvpDungeonButton})
		SetActive(button, false);
	// The places of the day say how long they are open, but don't count by themselves.
	InvokeRepeating(&WorldSceneRoot::UpdateDailyPlaces, 30, 30);
}

void WorldSceneRoot::EnterScene()
{
	GnbSceneRoot::Instance.If([](GnbSceneRoot &bars) { bars.ShowGnbVfx(Tavro::SceneType::World); });
	AdditiveSceneRoot::EnterScene();
	TavroSceneManager::Instance().SetActiveScene(Tavro::SceneType::World);
	SetActive(NewRiftEffect, false);
	SoundManager::Instance().PlayVoice(18, 20, true);
}

void WorldSceneRoot::OnEnable()
{
	_worldmapEntered = false;
	User().OnInstanceProcessUpdate.Add({WhileEnabled(), [this] { InstanceProcessUpdated(); }});
	// Until the server has answered, and if it never does, the map shows what is known.
	InvokeAfter(&WorldSceneRoot::UpdateDungeons, 0);
	InstanceCheck();
}

void WorldSceneRoot::InstanceCheck()
{
	// No errand: nothing is paid, and a check may overlap the one for a press on the world boss.
	CheckInstances({this, [this](const Protocol::ResInstanceCheck &answer) { OnInstanceCheck(answer); }});
}

void WorldSceneRoot::OnInstanceCheck(const Protocol::ResInstanceCheck &answer)
{
	_bestScore = answer.WorldBossBestScore();
	_todayBestScore = answer.WorldBossTodayBestScore();
}

void WorldSceneRoot::InstanceProcessUpdated()
{
	if(!IsInvoking(&WorldSceneRoot::UpdateDungeons))
		InvokeAfter(&WorldSceneRoot::UpdateDungeons, .1f);
}

// ---- Drawing

void WorldSceneRoot::UpdateDungeons()
{
	if(!IsActiveAndEnabled())
		return;
	const UserManager &user = User();
	if(!GameDataManager::GetData<AdventureDungeonInfoSpec>(user.AdventureDungeonUid))
		TavroLog::LogError("Cannot get AdventureDungeonInfoSpec for uid {0}", user.AdventureDungeonUid);
	_currentChapterIndex = int(std::max(user.AdventureChapterIndex(user.AdventureChapterUid), 1u));
	_currentStageIndex = int(std::max(user.AdventureStageIndex(user.AdventureStageUid), 1u));
	SetText(DangerGrade, DangerGradeInfoPopup::GetDangerText());
	if(_scrollShortCut.empty())
		ScrollOnce();
	_updateChapters.Stop();
	_updateChapters = StartRoutine(UpdateChapters());
}

Routine WorldSceneRoot::UpdateChapters()
{
	UpdatePlaces();
	co_await UpdateMysteryBoxes();
	for(size_t index = 0; Prefab && index < ChapterNodes.size(); ++index) {
		co_await NextFixedStep();
		if(index == _chapters.size())
			AddChapter();
		ShowChapter(int(index));
	}
	ScrollOnce();
	AnnounceWorldBoss();
}

void WorldSceneRoot::AddChapter()
{
	const size_t index = _chapters.size();
	const Ref<WorldmapChapter> node = _chapters.emplace_back(Clone(Prefab, ChapterNodes[index].Get()));
	if(index < 5)
		node->AddChildShortcutTag("world_chapter" + std::to_string(index));
}

void WorldSceneRoot::ShowChapter(int index)
{
	WorldmapChapter &node = *_chapters[size_t(index)];
	const auto &chapters = GameDataManager::GetDataList<ChapterInfoSpec>();
	const int number = index + 1, count = int(chapters.size());
	node.Owner().SetActive(number <= count);
	if(number > count)
		return;
	const ChapterInfoSpec *chapter = chapters[size_t(index)];
	const uint64_t last = GameDataManager::GetConfigUid("config.adventure.stage.final", 0);
	const bool hasReachedEnd =
	    number == count && last && User().CurrentAdventure && User().CurrentAdventure->MaxStageUid() == last;
	const auto *dungeon = GameDataManager::GetData<InstanceDungeonInfoSpec>(chapter->InstanceChapterUid());
	if(number == _currentChapterIndex && !hasReachedEnd)
		node.CurrentPosition(chapter, _currentChapterIndex, 1, _currentStageIndex);
	else if(!dungeon) {
		TavroLog::LogError("Chapter {0} has Invalid Dungeon Uid {1}.", chapter->Name(), chapter->InstanceChapterUid());
		return node.Owner().SetActive(false);
	}
	else if(number > _currentChapterIndex && dungeon->CriteriaType() == DCT_Mine)
		node.UnveiledMine(chapter);
	else if(number > _currentChapterIndex)
		node.UnveiledChapter(chapter);
	else if(dungeon->CriteriaType() == DCT_Mine)
		node.InitMine(chapter);
	else
		node.InitChapter(chapter);
	// In the same step: for no moment may a running dungeon offer to be opened anew.
	if(number < _currentChapterIndex || (number == _currentChapterIndex && number == count))
		ShowOpenDungeons(node, index, chapter->Uid());
}

void WorldSceneRoot::ShowOpenDungeons(WorldmapChapter &node, int index, uint64_t chapterUid)
{
	for(const auto &dungeon : User().InstanceChapters)
		if(dungeon->ChapterUid() == chapterUid)
			node.ShowInstanceDungeon(dungeon, index, OnDungeonClicked<DBInstanceChapter>(false));
	for(const auto &mine : User().InstanceMines)
		if(mine->ChapterUid() == chapterUid)
			node.ShowInstanceMine(mine, index, OnDungeonClicked<DBInstanceMine>(false));
}

void WorldSceneRoot::ShowPlaces(bool show)
{
	for(const Ref<Object> &place : {WorldBossObject, RiftObject, RiftBG})
		SetActive(place, show);
}

void WorldSceneRoot::UpdateDailyPlaces()
{
	Fill(LabyrinthDungeon, First(User().InstanceLabyrinths), OnDungeonClicked<DBInstanceLabyrinth>(true));
	Fill(BastionDungeon, First(User().InstanceBastions), OnDungeonClicked<DBInstanceBastion>(true));
	Fill(BossDungeon, First(User().InstanceWorldBossList), _bestScore, _todayBestScore,
	     WorldBossDungeon::OnEnter{this, [this](const Record<DBInstanceWorldBoss> &) { OnWorldBossClicked(); }});
}

void WorldSceneRoot::UpdatePlaces()
{
	ShowPlaces(true);
	UpdateDailyPlaces();
	Fill(RiftDungeon, User().GetLastRift(),
	     Tavro::RiftDungeon::OnEnter{
	         this, [this](RiftState state, const Record<DBInstanceRift> &rift) { OnRiftClicked(state, rift); }});
}

/// A box that is there already stays as it is, with its hint and its request.
Routine WorldSceneRoot::UpdateMysteryBoxes()
{
	auto records = User().MysteryBoxes;
	std::erase_if(records, [this](const auto &record) {
		return record->Complete() || size_t(record->Index()) >= MysteryBoxNodes.size() || !MysteryBoxPrefab;
	});
	for(const Ref<MysteryBox> &box : std::exchange(_mysteryBoxes, {})) {
		if(!box)
			continue;
		if(std::erase_if(records, [&](const auto &record) { return record->Dbid() == box->Box()->Dbid(); }))
			_mysteryBoxes.push_back(box);
		else
			box->Owner().Destroy();
	}
	for(const auto &record : records) {
		const Ref<MysteryBox> box = Clone(MysteryBoxPrefab, MysteryBoxNodes[size_t(record->Index())].Get());
		box->Owner().SetActive(true);
		box->Invalidate(record);
		_mysteryBoxes.push_back(box);
		co_await NextFixedStep();
	}
	PointAtMysteryBox();
}

/// At the first box, once a day.
void WorldSceneRoot::PointAtMysteryBox()
{
	std::erase_if(_mysteryBoxes, [](const Ref<MysteryBox> &box) { return !box; });
	CharacterSetting *settings = SettingManager::Instance().CharacterData();
	if(_mysteryBoxes.empty() || !settings || GuideManager::Instance().IsPlayingGuide() ||
	   settings->GetValue(MysteryBoxKey) == Now())
		return;
	std::ranges::min(_mysteryBoxes, {}, [](const auto &box) { return box->Box()->Index(); })->ShowTouchGuide();
	settings->SetValue(MysteryBoxKey, Now());
	settings->Flush();
}

std::string WorldSceneRoot::Now()
{
	return TavroTime::UtcNow().ToString("yyyy-M-d");
}

void WorldSceneRoot::AnnounceWorldBoss()
{
	const auto boss = First(User().InstanceWorldBossList);
	const auto &league = User().CurrentLeague;
	CharacterSetting *settings = SettingManager::Instance().CharacterData();
	if(!boss || !settings || (league && !league->Dbid().empty()) || TavroTime::UtcNowULong() >= boss->EndTimestamp())
		return;
	const auto tellOnce = [&](const char *flag, Key text) {
		const std::string key = flag + std::to_string(boss->DayNum());
		if(settings->GetBoolValue(key))
			return false;
		Toast(text);
		settings->SetValue(key, true);
		settings->Flush();
		return true;
	};
	if(!tellOnce("WORLDBOSS_APPEAR_", "lang.toast.worldboss.open") && boss->Complete())
		tellOnce("WORLDBOSS_DEAD_", "lang.toast.worldboss.die");
}

// ---- Scrolling

void WorldSceneRoot::ScrollOnce()
{
	if(std::exchange(_worldmapEntered, true))
		return;
	int32_t &last = User().LastChapter;
	if(last < 0)
		last = _currentChapterIndex - 1;
	if(_scrollShortCut.empty())
		ScrollToChapter(last);
	else
		ScrollToShortCut(_scrollShortCut);
}

void WorldSceneRoot::SetWorldScrollIndex(int index)
{
	_scrollShortCut.clear();
	User().LastChapter = index;
	if(_worldmapEntered)
		ScrollToChapter(index);
}

void WorldSceneRoot::SetWorldScrollShortCut(std::string shortCut)
{
	_scrollShortCut = std::move(shortCut);
	InstanceProcessUpdated();
}

void WorldSceneRoot::ScrollToChapter(int index)
{
	if(index >= ArenaIndex && ArenaDungeon)
		CenterOnItem(ArenaDungeon->Owner());
	else if(index >= DungeonsIndex && BastionDungeon)
		CenterOnItem(BastionDungeon->Owner());
	else if(size_t(index) < ChapterNodes.size())
		CenterOnItem(ChapterNodes[size_t(index)]);
	else
		TavroLog::LogError("[Worldmap] Chapter index {0} overflow. Chapter count {1}", index, ChapterNodes.size());
}

void WorldSceneRoot::ScrollToShortCut(const std::string &shortcut)
{
	if(shortcut.empty())
		return;
	for(const auto &box : _mysteryBoxes)
		if(box && box->ShortCut && box->ShortCut->ShortcutTag == shortcut)
			return CenterOnItem(box->Owner());
	for(const auto &chapter : _chapters)
		if(chapter->ShortCutTag() == shortcut || (chapter->MythrilDungeon && chapter->MythrilDungeon->ShortCut() == shortcut))
			return CenterOnItem(chapter->Owner().Parent());
}

void WorldSceneRoot::CenterOnItem(const Ref<Object> &target)
{
	if(!target || !MapScrollView)
		return;
	Layout::Now(*target);
	const Vec2 away = target->Area.Center() - MapScrollView->Owner().Area.Center();
	MapScrollView->GlideTo(MapScrollView->Pushed() + Vec2{away.x, -away.y}, 0);
}

// ---- Presses

bool WorldSceneRoot::TakeClick(float blockTime)
{
	if(std::exchange(_dungeonClicked, true))
		return false;
	InvokeAfter(&WorldSceneRoot::ReleaseDungeonClick, blockTime);
	return true;
}

template <class Setting> Callback<const Record<Setting> &> WorldSceneRoot::OnDungeonClicked(bool isOffTheRoad)
{
	return {this, [=, this](const Record<Setting> &setting) {
		        if(!TakeClick(.3f))
			        return;
		        PopUp<InstanceDungeonPopup>(setting, MonsterRenderer);
		        if(isOffTheRoad)
			        User().LastChapter = DungeonsIndex;
	        }};
}

void WorldSceneRoot::OnWorldBossClicked()
{
	if(TakeClick(.6f))
		CheckInstances({WhileEnabled(), [this](const Protocol::ResInstanceCheck &answer) { OnWorldBossCheck(answer); }});
}

void WorldSceneRoot::OnWorldBossCheck(const Protocol::ResInstanceCheck &answer)
{
	User().LastChapter = DungeonsIndex;
	OnInstanceCheck(answer);
	if(answer.InstanceWorldBosses().empty())
		return Toast("lang.toast.worldboss.challenge.fail.today");
	PopUp<InstanceDungeonPopup>(std::make_shared<DBInstanceWorldBoss>(answer.InstanceWorldBosses()[0]), _bestScore,
	                            _todayBestScore, MonsterRenderer);
}

void WorldSceneRoot::OnRiftClicked(RiftState state, const Record<DBInstanceRift> &rift)
{
	if(!IsActiveAndEnabled() || !TakeClick(1))
		return;
	User().LastChapter = DungeonsIndex;
	if(state == RiftState::Active)
		PopUp<InstanceDungeonPopup>(rift, MonsterRenderer);
	else if(state != RiftState::Unavailable)
		PopUp<RiftEnterPopup>(Callback<bool>{this, [this](bool open) { RiftOpened(open); }});
	else {
		Toast("lang.toast.rift.enter.fail");
		InstanceCheck();
	}
}

void WorldSceneRoot::RiftOpened(bool open)
{
	UpdatePlaces();
	if(!open)
		return;
	// Impatient taps would cover it with another place.
	MapScrollView.If([](ScrollArea &map) { CanvasGroup::AwaitSight(map.Owner()); });
	Fill(NewRiftEffect);
}

void WorldSceneRoot::OnDangerGradeButton()
{
	PopUp<DangerGradeInfoPopup>();
}

// ---- For developers

void WorldSceneRoot::OnClickTestDungeonButton()
{
	TestFight::AskForDungeon({this, OnEnterTestDungeon});
}

void WorldSceneRoot::OnEnterTestDungeon(const TestDungeonSetting &setting)
{
	TestFight::EnterDungeon(setting);
}

void WorldSceneRoot::OnClickTestPvpDungeonButton()
{
	TestFight::AskForArena();
}

void WorldSceneRoot::OnClickTutorialDungeonButton()
{
	TavroLog::LogError("OnClickTutorialDungeonButton");
	DungeonManager::Instance().JoinTutorial(User().CharacterId, "tutorial_dungeon.1"_uid);
}

void WorldSceneRoot::OnEnterTestWorldBossDungeon()
{
	TavroSceneManager::Instance().ResetPrimarySceneRoot();
	TavroSceneManager::Instance().LoadScene(Tavro::SceneType::WorldBoss, Scene::Single, true);
}

} // namespace Tavro
