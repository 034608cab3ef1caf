#pragma once

#include "Client/Game/User/Records.h"
#include "Client/SceneManagement/SceneRoot.h"

namespace Tavro {

namespace Protocol {
class ResInstanceCheck;
}
class ArenaDungeon;
class FitToChildText;
class InstanceBastionDungeon;
class InstanceLabyrinthDungeon;
class ModelRenderTexture;
class MysteryBox;
class RiftDungeon;
class RiftOpenEffect;
class ScrollArea;
class TavroButton;
class TestDungeonSetting;
class WorldBossDungeon;
class WorldmapChapter;
enum class RiftState;

/// The world map: the chapters along the road, and the places beside it. It asks the server how they stand whenever it is
/// shown, follows the player's records, and opens the popup of a place that is pressed.
class WorldSceneRoot : public AdditiveSceneRoot {
public:
	void Describe(Description &d) override;
	void OnCreate() override { ShowPlaces(false); }
	void OnEnable() override;

	static inline Ref<WorldSceneRoot> Instance;
	/// Places to scroll to, beside the chapters, which count from 0.
	static constexpr int DungeonsIndex = 1000, ArenaIndex = 2000;
	/// The setting that holds the day on which a box was last pointed at.
	static constexpr std::string_view MysteryBoxKey = "MysteryBoxGuide";

	Tavro::SceneType SceneType() const override { return Tavro::SceneType::World; }
	void InitScene() override;
	void EnterScene() override;

	void InstanceCheck();
	/// Schedules one redraw for any number of changes.
	void InstanceProcessUpdated();
	void UpdateDungeons();

	/// For guides: where the map shall be, now or as soon as it is drawn.
	void SetWorldScrollIndex(int index);
	/// By the tag of a short-cut; only the first scroll of a showing goes there.
	void SetWorldScrollShortCut(std::string shortCut);
	void ScrollToChapter(int index);
	void ScrollToShortCut(const std::string &shortcut);
	/// Scrolls the object to the middle of the view, as far as the map's edges allow.
	void CenterOnItem(const Ref<Object> &target);

	void OnDangerGradeButton();
	void RiftOpened(bool open);
	/// "2026-3-7"
	static std::string Now();

	// For developers; the buttons are hidden.
	void OnClickTestDungeonButton();
	void OnClickTestPvpDungeonButton();
	void OnClickTutorialDungeonButton();
	static void OnEnterTestDungeon(const TestDungeonSetting &setting);
	void OnEnterTestWorldBossDungeon();
	Ref<TavroButton> TestDungeonButton, TutorialDungeonButton, TestPvpDungeonButton;

	Ref<ScrollArea> MapScrollView;
	Ref<InstanceBastionDungeon> BastionDungeon;
	Ref<InstanceLabyrinthDungeon> LabyrinthDungeon;
	Ref<WorldBossDungeon> BossDungeon;
	Ref<Tavro::RiftDungeon> RiftDungeon;
	Ref<Tavro::ArenaDungeon> ArenaDungeon;
	/// Where the chapters lie, in their order, and where boxes can lie.
	std::vector<Ref<Object>> ChapterNodes, MysteryBoxNodes;
	Ref<WorldmapChapter> Prefab;
	Ref<MysteryBox> MysteryBoxPrefab;
	/// Inactive until the map is first refreshed.
	Ref<Object> WorldBossObject, RiftObject, RiftBG;
	/// Lent to the popup of a dungeon, for its boss.
	Ref<ModelRenderTexture> MonsterRenderer;
	Ref<FitToChildText> DangerGrade;
	Ref<RiftOpenEffect> NewRiftEffect;

private:
	Routine UpdateChapters();
	void AddChapter();
	void ShowChapter(int index);
	void ShowOpenDungeons(WorldmapChapter &node, int index, uint64_t chapterUid);
	Routine UpdateMysteryBoxes();
	void PointAtMysteryBox();
	void ShowPlaces(bool show);
	void UpdatePlaces();
	void UpdateDailyPlaces();
	void AnnounceWorldBoss();
	void ScrollOnce();

	/// Debounces presses: false within `blockTime` seconds of the last accepted one.
	bool TakeClick(float blockTime);
	void ReleaseDungeonClick() { _dungeonClicked = false; }
	/// `isOffTheRoad`: the next visit scrolls to the dungeons beside the road.
	template <class Setting> Callback<const Record<Setting> &> OnDungeonClicked(bool isOffTheRoad);
	void OnInstanceCheck(const Protocol::ResInstanceCheck &answer);
	void OnWorldBossClicked();
	void OnWorldBossCheck(const Protocol::ResInstanceCheck &answer);
	void OnRiftClicked(RiftState state, const Record<DBInstanceRift> &rift);

	/// The party's chapter and stage, counted from 1.
	int _currentChapterIndex = 1, _currentStageIndex = 1;
	std::vector<Ref<WorldmapChapter>> _chapters;
	std::vector<Ref<MysteryBox>> _mysteryBoxes;
	std::string _scrollShortCut;
	/// The player's scores against the world boss, from the last check.
	uint64_t _bestScore = 0, _todayBestScore = 0;
	RoutineHandle _updateChapters;
	/// This showing has scrolled to its place.
	bool _worldmapEntered = false;
	bool _dungeonClicked = false;
};

} // namespace Tavro
