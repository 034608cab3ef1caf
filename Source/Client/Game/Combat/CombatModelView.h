#pragma once

#include "Client/Game/Combat/UnitModelView.h"
#include "GameLogic/Log/Snapshots.h"

#include <map>

namespace Tavro {

/// The unit views of a fight: one row for the party and one for its enemies. The views are reused as units come and go.
class CombatModelView : public Component {
public:
	using Views = std::vector<Ref<UnitModelView>>;
	void Describe(Description &d) override;

	Views CharacterModeViews, MonsterModelViews;

	void Init() { _init = true; }
	/// 0 for the first monster of a model since the last list, then 1, 2, and so on.
	static int GetMonsterModelIndex(const std::string &modelKey) { return monsterModelDict[modelKey]++; }
	Ref<UnitModelView> GetUnitModelView(const ObjectId &unitId) const;
	int GetCharacterIndex(const ObjectId &unitId) const;
	/// Whether all party members' models are loaded.
	bool IsCharactersPartySetComplete() const;

	// Binds the party's views; a null list clears them.
	void SetCharacterList(const TavroList<SharedCharacter> *charList);
	/// `hideBossOnLoad`: a boss shows himself only when he enters.
	void SetMonsterList(const std::vector<const SharedUnit *> &monList, bool hideBossOnLoad);
	/// Moves the free view that it returns to the layer of its side.
	Ref<UnitModelView> GetVacantModelView(bool isCharacter) const;
	/// Minions beyond the free views get no model.
	void SummonMinions(const std::vector<ObjectId> &minionIds, bool isCharacterMinions);
	void ReleaseCharacters();
	void ReleaseMonsters();
	/// Models without units, for the credits.
	void SetCharacterModels(const std::vector<std::string> &modelKeys, const std::vector<Vec3> &positions);

	void HideCharacterModelResource(bool hideHpView);
	/// At most one boss makes an entrance.
	void CheckShowBossAppearance();
	void CheckHideBossAppearance();
	void HideMonsters();
	void ShowRiftBuffEffect(const std::string &unitDbid);
	void ShowLevelUpEffect(const std::string &unitDbid);
	void ShowWorldBossSummonEffect();
	void InvalidateCharacterState();
	void InvalidateMonstersState();
	/// The party's bars end their casts and hide with the dead.
	void CheckUnitAlive();
	/// Shows the death of those who still stand though they have died.
	void LayDownTheDead();
	void TutorialPause();

	// From one stage to the next
	void ReadyToEnterStage();
	/// Parents the dead monsters to the background, so that they scroll away with it.
	void TransitMonstersToBg(Ref<Object> parent);
	/// Lets the remaining monsters die. The second function is true once all are dissolving or gone.
	void ProgressToExploration();
	bool IsExplorationProgressible() const;
	/// Fades the monsters out without a death animation.
	void DisappearMonsters();
	bool IsDisappearingMonstersComplete() const;
	/// Moves the monsters out of sight.
	void ShiftMonsters();

	void CharactersRunForward();
	bool AllCharactersRunningInPlace() const;
	void CharactersStopForward();
	void CharactersVictory();

private:
	/// Calls `use` for each view that exists.
	static void Each(const Views &views, const std::function<void(UnitModelView &)> &use);
	static bool All(const Views &views, const std::function<bool(UnitModelView &)> &holds);
	static void Bind(const Views &views, const std::vector<const SharedUnit *> &units, const char *layer, bool hideBoss);

	static inline std::map<std::string, int> monsterModelDict;
	bool _init = false;
};

} // namespace Tavro
