#include "AutoHuntingRedDot.h"

#include "Client/Game/User/UserManager.h"

namespace Tavro {

DESCRIBE(AutoHuntingRedDot, RedDotView)

/// Each character has seen other things.
static std::string PreferenceKey(const AutoHuntingRedDot &dot)
{
	const Record<DBCharacter> character = UserManager::Instance()->CurrentCharacter();
	return (character ? character->Nickname() : "") + "_" + dot.RedDotKey();
}

static uint64_t ResetTimestamp()
{
	const Record<DBAdventure> &adventure = UserManager::Instance()->CurrentAdventure;
	return adventure ? adventure->AutoHuntingResetTimestamp() : 0;
}

void AutoHuntingRedDot::OnCreate()
{
	LoadState();
	UpdateState();
}

void AutoHuntingRedDot::LoadState() { _clickResetTimestamp = UserManager::LoadPlayerPrefTimeStamp(PreferenceKey(*this)); }

void AutoHuntingRedDot::SaveState()
{
	_clickResetTimestamp = ResetTimestamp();
	UserManager::SavePlayerPrefTimeStamp(PreferenceKey(*this), _clickResetTimestamp);
}

void AutoHuntingRedDot::UpdateState()
{
	const bool isNew = _clickResetTimestamp < ResetTimestamp();
	if(!IsInitialized || isNew != IsVisible)
		ShowRedDot(isNew);
}

} // namespace Tavro
