#pragma once

#include "Client/SceneManagement/SceneType.h"
#include "Client/UI/Combat/BossInfoUI.h"
#include "Client/UI/Screens/Errand.h"
#include "Client/UI/Screens/Surroundings.h"
#include "Engine/Time/Tween.h"
#include "Rules/Instances.h"

namespace Tavro {

namespace Protocol {
class ResInstanceCheck;
}
class AffixItemSlot;
class CurrencyButton;
class DungeonMemberState;
class GradeTag;
class ModelRenderTexture;
class RewardSlot;
class SkillItemSlot;
class StageView;
class TavroButton;

/// Before every kind of dungeon: its boss, what it pays, who has been through it, and the way in. What it shows of each kind
/// stands in InstanceDungeonViews.cpp.
class InstanceDungeonPopup : public Component {
public:
	void Describe(Description &d) override;
	void OnCreate() override;
	void OnEnable() override { _around.HideNavigation().HideTopBar(); }
	void OnDisable() override { _around.HideNavigation(false).HideTopBar(false); }
	void OnFixedStep() override;
	void OnDestroy() override;

	// The renderer is lent; its models go with this popup. Without a record, or without its stage, the popup closes.
	using Renderer = Ref<ModelRenderTexture>;
	void Invalidate(Record<DBInstanceLabyrinth> labyrinth, Renderer modelRenderer);
	void Invalidate(Record<DBInstanceBastion> bastion, Renderer modelRenderer);
	void Invalidate(Record<DBInstanceChapter> chapterInfo, Renderer modelRenderer);
	/// Without a stage: the best that the party has cleared.
	void Invalidate(Record<DBInstanceMine> mineInfo, Renderer modelRenderer, uint64_t currentStageUid = 0);
	void Invalidate(Record<DBInstanceWorldBoss> worldBoss, uint64_t bestScore, uint64_t todayBestScore, Renderer modelRenderer);
	void Invalidate(Record<DBInstanceRift> rift, Renderer modelRenderer);
	/// For developers: any model in any place.
	void InvalidateTest(const std::string &modelKey, GameData::AreaType areaType, Renderer modelRenderer);

	/// -1 for any other kind.
	int InstanceChapterGrade() const { return _instanceChapter ? _instanceChapter->Grade() : -1; }
	/// The number at the end of a stage's key; 0 without one.
	static int StageIndexFromUid(uint64_t uid);

	void OnChallengeButton();
	void OnChallengeButtonDisabled();
	void OnCloseButton();
	void OnInfoButton();
	void OnStageList();
	void OnRankingList();
	void OnClickSkillInfoButton();
	void OnGuideButton() {}
	void OnStageChanged(uint64_t newStageUid);

	/// What slides in from above.
	Ref<Object> Body;
	Ref<StageView> ModelView;
	Ref<TavroText> Title, RemainTime;
	Ref<GradeTag> Grade;
	Ref<Object> DefaultBanner, MythrilBanner, WorldBossBanner, RiftBanner;
	Ref<Object> HpBarObject;
	Ref<Image> HpSlider;
	Ref<TavroText> HpCaption;
	Ref<BossInfoUI> BossInfo;
	std::vector<Ref<SkillItemSlot>> SkillSlots;
	Ref<Object> WorldbossBlockNotice, Affixes, MemberInfos, ScoreSection;
	std::vector<Ref<AffixItemSlot>> AffixSlots;
	std::vector<Ref<DungeonMemberState>> Members;
	Ref<TavroText> TodayBestScore, BestScore;

	Ref<Object> RewardChapter, RewardParty, RewardWorld, MythrilWeeklyObject, MythrilBonusObject;
	Ref<RewardSlot> MainReward, SubReward, PartyReward;
	std::vector<Ref<RewardSlot>> WorldRewards;
	Ref<TavroText> WorldRewardCaption, MythrilWeeklyReward;
	Ref<FitToChildText> MythrilBonus;

	Ref<TavroButton> ListButton, RankButton, ChallengeButton;
	Ref<TavroText> ListButtonCaption, ChallengeButtonCaption;
	Ref<CurrencyButton> PaidChallengeButton;

private:
	static constexpr float AnimationDuration = .1f, ReleaseDelay = .5f;

	// The views
	/// Hides all that only some kinds have, and shows what all have. Null, and the popup closes, when there is no such stage.
	template <class Spec, class Setting>
	const Spec *BeginView(GameData::DungeonCriteriaType type, const Setting &setting, uint64_t stageUid,
	                      const Ref<Object> &banner);
	/// The boss with its skills and its model; then the popup comes in.
	template <class Spec, class Setting> void FinishView(const Setting &setting, const Spec &spec, uint32_t bossLevel);
	void ClearView();
	void ClearBanner();
	void Refuse(const char *mistake);
	void UpdateRemainTime();
	void UpdateSkillInfo(const GameData::MonsterInfoSpec &boss);
	void UpdateAffixInfo(const std::vector<uint64_t> &affixes);
	void SetBossModel(const std::string &modelKey, const std::optional<GameData::AreaType> &areaType);
	void InvalidateMemberInfos(const DBInstanceChapter &chapter);
	void ShowMythrilLimit();
	void UpdateRiftTries(const DBInstanceRift &rift);
	void UpdateWorldReward(const auto &rewards, const auto &fill);
	void DoShowAnimation();

	// The way in
	void ChallengeMine();
	void SendInstanceStart();
	/// `start` is the request of `UserManager`, `join` the operation of `DungeonManager` for its answer.
	template <class Answer> void SendBossStart(auto start, auto join, SceneType scene);
	/// `join` is called when there is a connection to the combat server.
	void EnterFight(const std::function<void()> &join, const DBInstanceProcess *process, SceneType scene);
	/// After a refused start, and when a rift has ended: what the popup shows is out of date.
	void RequestCheck();
	void OnInstanceCheck(const Protocol::ResInstanceCheck &answer);
	void ReleaseChallengeButton() { _blocked = false; }

	GameData::DungeonCriteriaType _type{};
	/// Of the dungeon that is shown.
	std::string _settingId;
	uint64_t _endTimestamp = 0, _currentStageUid = 0;
	Record<DBInstanceChapter> _instanceChapter;
	Record<DBInstanceMine> _instanceMine;
	Record<DBInstanceRift> _instanceRift;
	WorldBossState _worldBossState = WorldBossState::None;
	InstanceBossInfo _bossInfo;
	const GameData::ArtAreaInfoSpec *_areaInfo = nullptr;
	Renderer _modelRender;

	Surroundings _around;
	Errand _request;
	Tween _popAnimation;
	/// The challenge button was pressed within the last `ReleaseDelay` seconds.
	bool _blocked = false;
	float _elapse = 0;
};

} // namespace Tavro
