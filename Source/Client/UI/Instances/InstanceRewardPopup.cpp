/*
 * Shows the outcome of an instance fight, with one Invalidate overload for each kind of server
 * response. Each overload sets the optional sections itself, so a reused popup doesn't keep those
 * of an earlier fight. The finish view stands in for the victory and defeat views, which is why it
 * is set after the base class has shown its result.
 */
#include "InstanceRewardPopup.h"

#include "Client/SceneManagement/Scenes/CombatSceneRoot.h"
#include "Client/UI/Instances/RiftRankView.h"
#include "Client/UI/Instances/WorldBossScoreView.h"
#include "Client/UI/Rewards/ItemAcquirementPage.h"
#include "Client/UI/Screens/Fill.h"

#include <protocol.pb.h>

namespace Tavro {

DESCRIBE(InstanceRewardPopup, AdventureRewardPopup, ItemAcquirementPage, CombatFinishView, WorldBossScoreView, RiftRankView,
         OnClickExitButton, OnClickTimelineButton)

/// The page is active while it is filled, and stays so when there is something on it.
static void ShowGains(const Ref<ItemAcquirementPage> &page, const Gains &gains)
{
	SetActive(page, true);
	// The result of filling decides whether the page stays. A missing page counts as empty.
	SetActive(page, page && page->Invalidate(gains));
}

void InstanceRewardPopup::OnCreate()
{
	AdventureRewardPopup::OnCreate();
	SetUseHandleClose(false);
}

void InstanceRewardPopup::Invalidate(const Protocol::ResInstanceFinish &resInstanceFinish, bool isVictory)
{
	Invalidate(isVictory);
	ShowFinishView(false);
	// Gains are shown only after a victory.
	if(isVictory)
		ShowGains(ItemAcquirementPage, resInstanceFinish);
	else
		SetActive(ItemAcquirementPage, false);
	SetActive(WorldBossScoreView, false);
	SetActive(RiftRankView, false);
}

void InstanceRewardPopup::Invalidate(const Protocol::ResInstanceWorldBossFinish &resFinish, bool, int64_t totalDamageScore)
{
	ShowFinishView(true);
	ShowGains(ItemAcquirementPage, resFinish);
	SetActive(WorldBossScoreView, true);
	Fill(WorldBossScoreView, Tavro::WorldBossScoreView::ScoreOf(totalDamageScore));
	SetActive(RiftRankView, false);
}

void InstanceRewardPopup::Invalidate(const Protocol::ResInstanceRiftFinish &, bool isVictory)
{
	Invalidate(isVictory);
	// A rift fight that wasn't won swaps the defeat view, which the line before may have shown,
	// for the neutral one.
	ShowFinishView(!isVictory);
	SetActive(ItemAcquirementPage, false);
	SetActive(WorldBossScoreView, false);
	Fill(RiftRankView);
}

void InstanceRewardPopup::ShowFinishView(bool show)
{
	SetActive(CombatFinishView, show);
	// Hiding the finish view leaves the victory and defeat views as they are.
	if(!show)
		return;
	SetActive(VictoryView, false);
	SetActive(DefeatView, false);
}

void InstanceRewardPopup::OnClickExitButton()
{
	// The popup closes even when there is no combat scene to leave.
	Close();
	CombatSceneRoot::Instance.If([](CombatSceneRoot &root) { root.MoveToWorldmap(); });
}

void InstanceRewardPopup::OnClickTimelineButton()
{
	Close();
	if(CombatSceneRoot::Instance)
		CombatSceneRoot::Instance->CombatViewManager().If([](CombatViewManager &fight) { fight.OpenCombatRecordPopup(); });
}

} // namespace Tavro
