#pragma once

#include "Client/Game/Combat/InstanceCombatViewManager.h"

namespace Tavro {

class DynamicRiftRankView;
class RiftBuffView;
class RiftJoinView;
class RiftPartyDamageSection;

/// A fight in a rift. The other members fight the same boss out of sight; their arrivals and their damage are read from each step
/// before it is shown.
class RiftCombatViewManager : public InstanceCombatViewManager {
public:
	void Describe(Description &d) override;

	DungeonType FightKind() const override { return DungeonType::Rift; }
	std::string UiViewKey() const override { return "UI/Combat/RiftUiCanvas"; }
	bool InitUiView(Ref<Object> uiCanvasGo) override;
	int GetBossHpStackCount(uint64_t bossUid) const override;
	SceneType GetBgSceneType(const GameData::ArtAreaInfoSpec *areaInfoSpec) const override;
	void PlayStageBgm(const GameData::ArtAreaInfoSpec *spec) override;
	uint64_t ApplyDungeonStateResult(const Step &result) override;
	void EnterCombat() override;
	void InitMonsters() override;
	void GetStageReward() override;

	Ref<Tavro::RiftJoinView> RiftJoinView;
	Ref<DynamicRiftRankView> RiftRankView;
	Ref<Tavro::RiftBuffView> RiftBuffView;
	Ref<RiftPartyDamageSection> RiftPartyDamage;

protected:
	void RequestStop() override;
	std::optional<uint64_t> FindBoss() const override;
	bool HidesBossOnLoad() const override { return true; }

private:
	static constexpr int DeepestStep = 1024;

	void TraverseRiftOnlyLogNode(const CombatLogNode *logNode, int step);
	void PerformRiftOnlyLogNode(const CombatLogNode &logNode);
	void ShowRiftBuffEffect(const std::string &nickName);
	void UpdateRiftBuff();
};

} // namespace Tavro
