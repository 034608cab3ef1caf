#pragma once

#include "Client/Game/Combat/CombatRecorder.h"
#include "Client/UI/Popup/TavroPopup.h"

namespace Tavro {

class BossInfoUI;
class TavroImageLabel;
class TavroNumberText;
class TavroScrollRect;
class TimelineAnchor;
class TimelineSkillIcon;
class UnitBaseView;
enum class DamageMeterType : int32_t;

/// A boss fight along its time, while it runs or afterwards: a lane for each of the party and one for the boss, with the
/// skills where they were used and bars as long as they were cast. Beside each hero stands his share of the work.
class CombatRecordPopup : public TavroPopup {
public:
	void Describe(Description &d) override;
	void OnFixedStep() override;

	/// Shows the record from its beginning.
	virtual void Init(std::shared_ptr<ICombatRecordProvider> provider);
	virtual void SetStageName();
	virtual void InvalidateBoss();
	/// Adds what has happened since the last time.
	void Invalidate() override;
	void SetStageNameText(const std::string &name);

	void ChangeDamageMeterType();
	/// The view follows the fight unless the player has taken hold of it.
	void OnBeginDrag();
	void OnEndDrag();
	void ResetAutoSlide();
	void OnClickSkill(const SkillActionLogNode &logNode);
	void OnClickOk() { Close(); }
	virtual void OnClickHelpButton();

	Ref<TavroImageLabel> TimelineTimeSample;
	Ref<TimelineSkillIcon> TimelineSkillSample;
	Ref<TavroText> StageName;
	Ref<TavroNumberText> RunTime;
	Ref<TavroScrollRect> ScrollView;
	Ref<Object> Content, TimeAnchor;
	Ref<BossInfoUI> Boss;
	/// Each with a `TavroBar` beside it, and with the lane of the same place.
	std::vector<Ref<UnitBaseView>> Characters;
	Ref<TimelineAnchor> BossAnchor;
	std::vector<Ref<TimelineAnchor>> CharacterAnchors;
	/// Switches the quantity that the meters show, and names it.
	Ref<TavroButton> MeterButton;
	std::shared_ptr<ICombatRecordProvider> CombatRecordProvider;

private:
	static constexpr float PixelPerSecond = 50, OffsetX = 480, RefreshTime = .1f, HoldAutoSlideTime = 3;

	void Clear();
	void BindCharacters();
	void AddTimeAxisUnit(float unitTime, const std::string &unitText);
	void InvalidateTimeAxis();
	void ShowRunTime(float seconds);
	void UpdateContentWidth(float width);
	void SlideToEnd();
	void InvalidateDamageMeters();
	const DamageMeterValue *GetDamageMeterValue(const ObjectId &unitId);
	void InvalidateTimeline(const CombatRecordLogNode &entry);
	Ref<TimelineAnchor> LaneOf(const ObjectId &casterId) const;
	/// Ends the bar that is open for this use of a skill; none when there is none.
	Ref<TimelineSkillIcon> CloseCastingBar(const ObjectId &skillId);
	Ref<TimelineSkillIcon> CreateTimelineSkillIcon(const Ref<Object> &parent, const CombatRecordLogNode &entry, bool isBoss);

	std::vector<Ref<Object>> _clones;
	/// Who each of `Characters` is in the record.
	std::vector<ObjectId> _units;
	std::unordered_map<ObjectId, Ref<TimelineSkillIcon>> _castingIcons;
	/// As they were at the end: the recorder may go on to another fight.
	std::unordered_map<ObjectId, DamageMeterValue> _damageMeters;
	uint64_t _stageUid = 0, _lastUpdateTimestamp = 0;
	DamageMeterType _damageMeterType{};
	float _timeCount = 0, _lastUpdateTime = 0;
	/// `_lastUpdate`: it was drawn once more after the end.
	bool _autoSlide = true, _isFinished = false, _lastUpdate = false;
};

/// The record of a fight outside the adventure, from which the fight can also be left.
class InstanceCombatRecordPopup : public CombatRecordPopup {
public:
	void Describe(Description &d) override;

	void Init(std::shared_ptr<ICombatRecordProvider> provider) override;
	void SetStageName() override;
	void InvalidateBoss() override;
	void Expand();
	void OnClickCollapseButton() { Close(); }
	void OnClickExitButton();
	void OnClickHelpButton() override;

	Ref<TavroButton> CollapseButton, ExpandButton;
};

class WorldBossCombatRecordPopup : public InstanceCombatRecordPopup {
public:
	void Describe(Description &d) override;
};

} // namespace Tavro
