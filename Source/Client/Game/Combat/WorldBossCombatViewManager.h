/*
 * Declares the world boss variant of the instance fight and the scene root that creates it. The
 * overrides fix what other fights may take from an area, such as background and music, and add the
 * score view and the requests to finish or stop.
 */
#pragma once

#include "Client/Game/Combat/InstanceCombatViewManager.h"
#include "Client/SceneManagement/Scenes/CombatSceneRoot.h"

namespace Tavro {

class WorldBossScoreView;

/// The fight against the world boss, in its cave. It can't be won alone: what counts is the score.
class WorldBossCombatViewManager : public InstanceCombatViewManager {
public:
	void Describe(Description &d) override;

	Tavro::CombatViewType CombatViewType() const override { return Tavro::CombatViewType::WorldBoss; }
	DungeonType FightKind() const override { return DungeonType::WorldBoss; }
	std::string UiViewKey() const override { return "UI/Combat/WorldBossUiCanvas"; }
	void Init() override;
	bool InitUiView(Ref<Object> uiCanvasGo) override;
	int GetBossHpStackCount(uint64_t bossUid) const override;
	// Null does no harm to the background or the music, as both overrides below ignore the area
	// they are given.
	const GameData::ArtAreaInfoSpec *GetAreaInfo() const override { return nullptr; }
	SceneType GetBgSceneType(const GameData::ArtAreaInfoSpec *) const override { return SceneType::CombatBgWorldBossCave; }
	void PlayStageBgm(const GameData::ArtAreaInfoSpec *spec) override;
	uint64_t ApplyDungeonStateResult(const Step &result) override;
	// There is no walk between stages to play here; the fighters only take their places.
	void Exploration() override { StandReady(); }
	void EnterCombat() override;
	/// The characters stay hidden until the background is loaded.
	bool InitCharacters() override;
	void GetStageReward() override;

	// Found in InitUiView, refreshed with each step and hidden once the result arrives.
	Ref<WorldBossScoreView> ScoreView;

protected:
	void RequestStop() override;
	std::optional<uint64_t> FindBoss() const override;
	void OnBattlefieldReady() override;
	bool HidesBossOnLoad() const override { return true; }
};

class WorldBossSceneRoot : public CombatSceneRoot {
public:
	void Describe(Description &d) override;
	Tavro::SceneType SceneType() const override { return Tavro::SceneType::WorldBoss; }

protected:
	// Initialises the manager before returning it, so callers need not call Init.
	Ref<Tavro::CombatViewManager> CreateCombatViewManager() override;
};

} // namespace Tavro
