#pragma once

#include "Client/UI/Widgets/Text/RemainTime.h"
#include "Client/UI/World/MapNode.h"
#include "Rules/Instances.h"

namespace Tavro {

/// The world boss on its island: how much is left of it, and how often the player may still fight it. While it is awaited, the
/// island asks the server a few times whether it has come.
class WorldBossDungeon : public MapNode {
public:
	void Describe(Description &d) override;
	void OnFixedStep() override;

	using OnEnter = TavroType::FunctionParam<const Record<DBInstanceWorldBoss> &>;
	void Invalidate(const Record<DBInstanceWorldBoss> &worldBoss, uint64_t bestScore, uint64_t todayBestScore, OnEnter callback);
	void OnClick();
	void Trigger() override;
	/// Also considers members who joined the party too late, but neither leagues nor used-up attempts.
	static WorldBossState GetStateForParty(const DBInstanceWorldBoss &worldBoss);

	Ref<TavroText> Title, TicketCount, BossHpCaption;
	Ref<Object> BannerInactive, BannerActive, IslandInactive, IslandActive, TicketTag, HpBar;
	Ref<RemainTime> ExpireTime;
	Ref<Image> BossHpSlider;

private:
	static constexpr int MostRefreshes = 4;

	void ShowBoss();
	void OnInstanceCheck();

	Record<DBInstanceWorldBoss> _dungeon;
	uint64_t _bestScore = 0, _todayBestScore = 0;
	OnEnter _callback;
	WorldBossState _state = WorldBossState::None;
	bool _waitForUpdate = false;
	int _refreshCount = 0;
};

} // namespace Tavro
