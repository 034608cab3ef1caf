/*
 * Launches swarms of sparks from rewards to their targets and closes the popup once they have
 * landed. Entries are collected first, then `Invalidate` launches them, and each projectile
 * reports back to `OnFinishRewardVfx`. Two running counters, launched and landed, are equal when
 * nothing is in flight. Launching does not empty the list, so `Init` must come before the entries
 * of a new round.
 */
#include "RewardVfxPopup.h"

#include "Client/Managers/ResourceManager.h"
#include "Client/Managers/UIManager.h"
#include "Client/UI/Rewards/RewardVfxProjectile.h"

namespace Tavro {

DESCRIBE(RewardVfxPopup, TavroPopup)

constexpr const char *StartRewardVfxPath = "UI/Etc/FX_UI_Battle_End_glow_trail_01",
                     *MovingRewardVfxPath = "UI/Etc/FX_UI_Battle_End_glow_trail_02",
                     *FinishRewardVfxPath = "UI/Etc/FX_UI_Battle_End_glow_trail_03";
constexpr float GlowTime = 2;

void RewardVfxPopup::AddRewardVfxInfo(RewardVfxInfo info, const Ref<Object> &targetAnchor)
{
	info.TargetAnchor = targetAnchor;
	_rewardVfxInfos.push_back(std::move(info));
}

void RewardVfxPopup::Invalidate()
{
	if(Owner().IsActive())
		for(const RewardVfxInfo &info : _rewardVfxInfos)
			ShowRewardVfx(info.StartAnchor, info.TargetAnchor, info.Count);
	// Without a projectile in flight nothing would close the popup.
	if(_movingCount == _finishCount)
		ClosePopup();
}

void RewardVfxPopup::ShowRewardVfx(const Ref<Object> &startAnchor, const Ref<Object> &targetAnchor, uint32_t count)
{
	if(!startAnchor || !targetAnchor)
		return;
	// Both positions are read once, so sparks don't follow an anchor that moves later.
	const Vec3 start = startAnchor->Position(), target = targetAnchor->Position();
	// Large swarms leave faster: the last of 5 starts after 0.4 s, the last of 10 after about 0.3
	// s.
	const float step = count > 5 ? .033f : .1f;
	for(uint32_t i = 0; i < count; ++i) {
		ShowGlow(StartRewardVfxPath, start);
		ResourceManager::Instance()
		    ->Instantiate<RewardVfxProjectile>(MovingRewardVfxPath, true, Owner())
		    .If([&](RewardVfxProjectile &projectile) {
			    // Counted only when the projectile exists. Counting a failed one would keep the
			    // counters apart, and the popup would never close.
			    ++_movingCount;
			    projectile.Move(start, target, step * float(i), {this, [this](Vec3 position) { OnFinishRewardVfx(position); }});
		    });
	}
}

void RewardVfxPopup::OnFinishRewardVfx(Vec3 targetPosition)
{
	// With 3 launched, the third landing starts the closing. The delay equals `GlowTime`, which
	// leaves the last glow time to play.
	if(++_finishCount == _movingCount)
		InvokeAfter(&RewardVfxPopup::ClosePopup, CloseDelay);
	ShowGlow(FinishRewardVfxPath, targetPosition);
}

void RewardVfxPopup::ShowGlow(const char *path, Vec3 position)
{
	const Ref<Object> glow = ResourceManager::Instance()->Instantiate(path, true, Owner());
	if(!glow)
		return;
	glow->Scale = {1, 1};
	glow->SetPosition(position);
	ResourceManager::DestroyAfter(glow, GlowTime);
}

void RewardVfxPopup::ClosePopup()
{
	UIManager::Instance()->ClosePopup(*this);
}

} // namespace Tavro
