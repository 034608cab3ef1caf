#include "ArenaRewardPopup.h"

#include "Client/SceneManagement/Scenes/CombatSceneRoot.h"
#include "Client/UI/Rewards/ItemAcquirementPage.h"
#include "Client/UI/Screens/Fill.h"

#include <protocol.pb.h>

namespace Tavro {

DESCRIBE(ArenaRewardPopup, AdventureRewardPopup, ItemAcquirementPage, OnClickExitButton)

void ArenaRewardPopup::Invalidate(const Protocol::ResArenaFinishBattle &answer, bool victory, int rpDelta)
{
	Invalidate(victory);
	SetActive(ItemAcquirementPage, ItemAcquirementPage && ItemAcquirementPage->Invalidate(answer));
	SetStageName(
	    TavroString::Format("{0} {1}{2}", Lang("lang.arena.ranking.short"), rpDelta > 0 ? "+" : "-", std::abs(int64_t(rpDelta))));
}

void ArenaRewardPopup::OnClickExitButton()
{
	Close();
	CombatSceneRoot::Instance.If([](CombatSceneRoot &fight) { fight.MoveToWorldmap(); });
}

} // namespace Tavro
