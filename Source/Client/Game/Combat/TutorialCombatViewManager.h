#pragma once

#include "Client/Game/Combat/CombatViewManager.h"

namespace Tavro {

/// A new player's first fight, on the device. It stops where a guide has something to explain, and leads into the
/// adventure.
class TutorialCombatViewManager : public CombatViewManager {
public:
	void Describe(Description &d) override;

	Tavro::CombatViewType CombatViewType() const override { return Tavro::CombatViewType::Tutorial; }
	DungeonType FightKind() const override { return DungeonType::Tutorial; }
	std::string UiViewKey() const override { return "UI/Combat/TutorialUiCanvas"; }
	bool UseCameraRotation() const override { return false; }
	uint64_t CurrentStageUid() override;
	void Init() override;
	const GameData::ArtAreaInfoSpec *GetAreaInfo() const override;
	void PlayStageBgm(const GameData::ArtAreaInfoSpec *spec) override;
	void OnDungeonStateChanged(DungeonState current, DungeonState previous) override;
	uint64_t ApplyDungeonStateResult(const Step &result) override;
	void EnterStage() override;
	bool InitCharacters() override;
	void InitMonsters() override;
	void RewardComplete() override;
	void MoveToWorldmap() override;

	// For guides

	/// None while the scene shows another kind of fight.
	static Ref<TutorialCombatViewManager> Running();
	/// Called when no guide is running any more: resumes the fight, or enters the adventure.
	void GoOn();
	void SetCameraScale(float minFov, float maxFov, float hpViewScale);
	void MoveToAdventure();
	void ResumeCombat() { Dm().ResumeTutorial(); }
	void ExitCombat() { MoveToAdventure(); }

private:
	void Leave();

	float _hpViewScale = 2;
	bool _isOver = false;
};

} // namespace Tavro
