#pragma once

#include "Client/UI/Models/MonsterPortrait.h"
#include "Client/UI/Widgets/Text/RemainTime.h"
#include "Client/UI/World/MapNode.h"

namespace Tavro {

class Animator;
class TavroButton;

enum class RiftState {
	None,
	Active,
	Dead,
	/// It runs without the player.
	Unavailable,
	Expired
};

/// A rift boss's portrait, in the frame of its grade.
class RiftMonsterIcon : public Component {
public:
	void Describe(Description &d) override;

	void Invalidate(const Record<DBInstanceRift> &dungeon);
	/// Of a rift stone; 0 for none.
	void Invalidate(uint64_t uid);
	void SetGrade(GameData::RiftGradeType grade);
	void Inactive() { ShowMonster(false); }
	void DoActive() { Fire("Active"); }
	void DoUnlock() { Fire("Unlock"); }
	void DoClear() { Fire("Clear"); }

	Ref<MonsterPortrait> Portrait;
	Ref<Object> EmptyState, GradeObject, EffectObject;
	Ref<Object> GradeFrame1, GradeFrame2, GradeFrame3, GradeFrame4, GradeFrame5;
	Ref<Object> GradeEffect1, GradeEffect2, GradeEffect3, GradeEffect4, GradeEffect5;
	Ref<Tavro::Animator> Animator;

private:
	void ShowStage(uint64_t stageUid, int grade);
	void ShowMonster(bool show);
	void Fire(const char *trigger);
};

/// The place where rifts open. Another member may have opened one meanwhile, so a press asks the server first.
class RiftDungeon : public MapNode {
public:
	void Describe(Description &d) override;
	void OnFixedStep() override;

	using OnEnter = Callback<RiftState, const Record<DBInstanceRift> &>;
	void Invalidate(const Record<DBInstanceRift> &dungeon, OnEnter callback);
	void OnClick();
	void Trigger() override { OnClick(); }
	void ReleaseButton();
	/// When a member joined the party; 0 for a non-member.
	static uint64_t JoinTimestamp(const DBParty *party, std::string_view characterId);

	Ref<Object> RiftInactive, RiftActive, HpBar, PartyClearTag, UnavailableTag;
	Ref<RemainTime> ExpireTime;
	Ref<RiftMonsterIcon> BossIcon;
	Ref<TavroButton> RiftButton;
	Ref<Image> BossHpSlider;
	Ref<TavroText> BossHpCaption;

private:
	void OnInstanceCheck();

	Record<DBInstanceRift> _dungeon;
	OnEnter _callback;
	RiftState _state = RiftState::None;
	float _elapse = 0;
	bool _isAsking = false;
};

/// Tells of a rift that has just opened, once for each.
class RiftOpenEffect : public Component {
public:
	void Describe(Description &d) override;

	/// Returns whether there was a new rift to announce.
	bool Invalidate();
	void Hide() { Owner().SetActive(false); }
	static std::string GetKey(const DBInstanceRift *rift) { return rift ? rift->Dbid() + "_OPEN_EVENT" : ""; }

	Ref<TavroText> Message;
};

/// Shows how much is left of the boss of a rift; the bar hides until the combat server has told of that rift.
void ShowRiftHealth(const DBInstanceRift &rift, const Ref<Object> &bar, const Ref<Image> &fill, const Ref<TavroText> &caption);

} // namespace Tavro
