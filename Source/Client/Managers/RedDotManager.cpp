#include "RedDotManager.h"

#include "Client/Game/User/UserManager.h"
#include "Utils/Find.h"

namespace Tavro {

DESCRIBE(RedDotManager, Component)

TagStatus::TagStatus(bool isSet) : TagStatus(isSet, TavroTime::UtcNowULong()) {}

void RedDotManager::UpdateTags(const Statuses &statuses)
{
	for(const auto &[tag, status] : statuses)
		_tagStatus.insert_or_assign(tag, status);
	OnStatusUpdate(_tagStatus);
}

const TagStatus *RedDotManager::GetStatus(RedDotTag tag) const
{
	return FindIn(_tagStatus, tag);
}

void RedDotManager::UpdateAlmanac()
{
	const uint64_t pause = 1000ull * std::max(GameDataManager::GetConfigNumber("config.collection.update.time", 60), 0);
	if(!IsInvoking(&RedDotManager::PollingAlmanacCheck) &&
	   (!_lastUpdateAlmanacTimestamp || ElapsedMs(TavroTime::UtcNowULong(), _lastUpdateAlmanacTimestamp) > pause))
		InvokeAfter(&RedDotManager::PollingAlmanacCheck, .1f);
}

void RedDotManager::PollingAlmanacCheck()
{
	_lastUpdateAlmanacTimestamp = TavroTime::UtcNowULong();
	UserManager::Instance()->AlmanacInfo();
}

} // namespace Tavro
