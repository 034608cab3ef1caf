#pragma once

#include "Client/SceneManagement/Scenes/CombatSceneRoot.h"
#include "Client/UI/Screens/Surroundings.h"

namespace Tavro {

/// The credits: a fight's scene without a fight. They count as seen once they have begun.
class StaffRollSceneRoot : public CombatSceneRoot {
public:
	void Describe(Description &d) override;

	Tavro::SceneType SceneType() const override { return Tavro::SceneType::StaffRoll; }
	void InitScene() override;

protected:
	Ref<Tavro::CombatViewManager> CreateCombatViewManager() override;
};

/// One hero of each class runs over the plain until the player goes home.
class StaffRollCombatViewManager : public CombatViewManager {
public:
	void Describe(Description &d) override;

	Tavro::CombatViewType CombatViewType() const override { return Tavro::CombatViewType::StaffRoll; }
	DungeonType FightKind() const override { return DungeonType::None; }
	/// The scene brings its own.
	std::string UiViewKey() const override { return {}; }
	uint64_t CurrentStageUid() override { return 0; }
	void Init() override;
	const GameData::ArtAreaInfoSpec *GetAreaInfo() const override;
	void PlayStageBgm(const GameData::ArtAreaInfoSpec *spec) override;
	void OnLoadDungeonBgScene(Ref<CombatBgSceneRoot> dungeonBgSceneRoot) override;
	bool InitCharacters() override { return false; }
	void InitMonsters() override {}

	/// Once.
	void MoveToTerritory();

private:
	bool _isQuitting = false;
	/// A change of party ends the credits early. The bars come back even then.
	Surroundings _around;
};

/// Hears the end of the names, and the player who has seen enough.
class StaffRollController : public Component {
public:
	void Describe(Description &d) override;

	void OnAnimationFinished() { MoveToTerritory(); }
	void OnClickBgButton();
	static void MoveToTerritory();
};

} // namespace Tavro
