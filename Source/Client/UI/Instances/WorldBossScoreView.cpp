#include "WorldBossScoreView.h"

#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/UI/Screens/Fill.h"

namespace Tavro {

DESCRIBE(WorldBossScoreView, TavroView, CurrentScoreLabel, BestScoreLabel, NewRecordEffectGo, TodayBestRecordEffectGo)

void WorldBossScoreView::Invalidate(uint64_t currentScore)
{
	const UserManager &user = *UserManager::Instance();
	SetText(CurrentScoreLabel, TavroString::Format("{0:N0}", currentScore));
	SetText(BestScoreLabel, TavroString::Format("{0:N0}", std::max(user.WorldBossBestScore, currentScore)));
	SetActive(NewRecordEffectGo, currentScore > user.WorldBossBestScore);
	SetActive(TodayBestRecordEffectGo, currentScore > user.WorldBossTodayBestScore);
}

} // namespace Tavro
