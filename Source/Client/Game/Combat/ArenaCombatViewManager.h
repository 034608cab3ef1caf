#pragma once

#include "Client/Game/Combat/SpecialCombatViewManager.h"

namespace Tavro {

class ArenaCombatRecordBar;
class ArenaPartyView;
class SuddenDeathAlertView;
class TimelinePlayer;

/// Shows an arena duel: plays the intro, announces sudden death, and ends with the change of the player's points.
class ArenaCombatViewManager : public SpecialCombatViewManager {
public:
	void Describe(Description &d) override;

	Ref<TimelinePlayer> IntroPlayableDirector;
	Ref<Tavro::ArenaPartyView> ArenaPartyView;
	Ref<Tavro::ArenaCombatRecordBar> ArenaCombatRecordBar;
	Ref<Tavro::SuddenDeathAlertView> SuddenDeathAlertView;

	Tavro::CombatViewType CombatViewType() const override { return Tavro::CombatViewType::Arena; }
	DungeonType FightKind() const override { return DungeonType::Arena; }
	std::string UiViewKey() const override { return "UI/Combat/ArenaUiCanvas"; }
	std::string ModelViewKey() const override { return "UI/Combat/ArenaCombatModelView"; }
	SceneType GetBgSceneType(const GameData::ArtAreaInfoSpec *) const override { return SceneType::CombatBgArena; }
	void Init() override;
	bool InitUiView(Ref<Object> uiCanvasGo) override;
	void PlayStageBgm(const GameData::ArtAreaInfoSpec *) override;
	/// Null while the intro plays.
	Step UpdateDungeonState() override;
	uint64_t ApplyDungeonStateResult(const Step &result) override;
	void EnterStage() override;
	void EnterCombat() override;
	void Exploration() override;
	bool InitCharacters() override;
	void InitMonsters() override;
	void GetStageReward() override;
	/// A duel has no record.
	void OpenCombatRecordPopup() override {}

	/// The sudden-death damage bonus in percent, after this many milliseconds of combat.
	static int GetSuddenDeathAdditionalDamagePercent(uint64_t combatTick);

protected:
	void RequestStop() override;
	void PutAway() override;

private:
	static constexpr float IntroTime = 6;

	void PlayIntro();
	/// Ends the intro and shows the fighters' cards.
	void StopIntro();
	void ShowSuddenDeathAlertView(bool visible, int additionalDamagePercent);
	void OnArenaFinish(const Protocol::ResArenaFinishBattle &answer, int rpDelta);

	/// The highest time that the intro has reached, in seconds.
	float _introPlayTime = 0;
	bool _isFighting = false;
	int _suddenDeathAdditionalDamagePercent = 0;
};

} // namespace Tavro
