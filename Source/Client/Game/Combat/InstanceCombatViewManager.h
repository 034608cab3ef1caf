#pragma once

#include "Client/Game/Combat/SpecialCombatViewManager.h"
#include "Client/Game/User/Records.h"

namespace Tavro {

class BossHpView;
class InstanceCombatRecordBar;
class InstanceCombatRecordPopup;
class InstanceRewardPopup;

/// A fight in a labyrinth, a bastion, a chapter's dungeon or a mine: one boss with a bar of its own. When it is decided, the
/// game server is asked for the result.
class InstanceCombatViewManager : public SpecialCombatViewManager {
public:
	void Describe(Description &d) override;

	Tavro::CombatViewType CombatViewType() const override { return Tavro::CombatViewType::Instance; }
	DungeonType FightKind() const override { return DungeonType::Instance; }
	std::string UiViewKey() const override { return "UI/Combat/InstanceUiCanvas"; }
	void Init() override;
	bool InitUiView(Ref<Object> uiCanvasGo) override;
	const GameData::ArtAreaInfoSpec *GetAreaInfo() const override;
	void PlayStageBgm(const GameData::ArtAreaInfoSpec *spec) override;
	void OnDungeonStateChanged(DungeonState current, DungeonState previous) override;
	void EnterStage() override;
	void InitMonsters() override;
	void GetStageReward() override;
	void OpenCombatRecordPopup() override;

	Ref<Tavro::InstanceCombatRecordBar> InstanceCombatRecordBar;
	Ref<Tavro::BossHpView> BossHpView;

protected:
	void RequestStop() override;
	void PutAway() override;
	/// The boss's uid: empty when the data does not name one, 0 for a fight without a boss.
	virtual std::optional<uint64_t> FindBoss() const;
	/// True when the boss stays hidden until its summoning effect.
	virtual bool HidesBossOnLoad() const { return false; }
	/// The common handling of all results. The caller fills the popup.
	Ref<InstanceRewardPopup> OnFinish(const DBInstanceProcess &process,
	                                  const google::protobuf::RepeatedPtrField<DBSkill> &skills);
	/// Whether the fight that the player has tried was won, by what the run has become.
	static bool HasWon(const DBInstanceProcess &process);
	/// The first boss of a stage's record.
	template <class Spec> static std::optional<uint64_t> BossOf(const Spec *stage)
	{
		return stage && !stage->BossUids().empty() ? std::optional<uint64_t>(stage->BossUids()[0]) : std::nullopt;
	}

	/// Logs a run of a kind that this fight doesn't show, which has no boss then.
	static uint64_t WrongCriteriaType(const DBInstanceProcess &process);

	std::string _instanceProcessId;

private:
	Ref<InstanceCombatRecordPopup> _instanceCombatRecordPopup;
};

/// No fight is of this kind yet.
class RaidCombatViewManager : public CombatViewManager {
public:
	void Describe(Description &d) override;
	DungeonType FightKind() const override { return DungeonType::None; }
};

} // namespace Tavro
