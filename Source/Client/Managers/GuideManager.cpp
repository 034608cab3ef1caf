#include "GuideManager.h"

#include "GameDataManager/Tables/GameDataManager.h"

#include <messages.h>

namespace Tavro {

bool GuideManager::DispatchGuideEvent(GuideEventType type, const std::vector<std::string> &arguments)
{
	OnGuideEvent(type, arguments);
	return false;
}

const GameData::GameLockInfoSpec *GuideManager::GetGameLockInfo(const std::string &shortCutTag)
{
	for(const auto *lock : GameDataManager::GetDataList<GameData::GameLockInfoSpec>())
		if(lock->ShortCutKey() == shortCutTag)
			return lock;
	return nullptr;
}

} // namespace Tavro
