/*
 * Small helpers for the age of a timestamp, class emblems, notices and failure logs.
 */
#include "SocialHelper.h"

#include "Client/UI/Widgets/Images/TavroSpriteHelper.h"
#include "GameDataManager/Tables/GameDataManager.h"
#include "Utils/TavroTime.h"

using namespace std::chrono_literals;

namespace Tavro {

TimeSpan AgeOf(uint64_t timestamp)
{
	return std::chrono::milliseconds(ElapsedMs(TavroTime::UtcNowULong(), timestamp));
}

std::string AgeText(TimeSpan age)
{
	// The largest unit that fits at least once is used and the rest is dropped: 47 hours read as 1
	// day, 59 seconds as 0 minutes.
	if(age >= 24h)
		return Lang("lang.mail.receive.time.day", age / 24h);
	return age >= 1h ? Lang("lang.mail.receive.time.hr", age / 1h) : Lang("lang.mail.receive.time.min", age / 1min);
}

SpriteAtlasInfo GetClassEmblem(uint64_t characterUid, int grade)
{
	const auto *info = GameDataManager::GetData<GameData::CharacterInfoSpec>(characterUid);
	return info ? TavroSpriteHelper::GetClassInfo(info->ClassType(), grade) : SpriteAtlasInfo();
}

void ShowNotice(const std::string &text)
{
	UIManager::Instance()->ShowDialogPopup(Lang("lang.common.info.name"), text);
}

std::function<void()> LogFailure(const char *text)
{
	// Only the pointer is captured, so the text must outlive the returned function, as a string
	// literal does.
	return [text] { TavroLog::LogError(text); };
}

} // namespace Tavro
