/*
 * Decides whether the auto hunting dot is lit by comparing two times: the adventure's present
 * reset and the reset that the player last saw. SaveState stores the present reset as seen, so the
 * dot stays off until a later one arrives. The member spares UpdateState, which runs every frame,
 * from reading the device.
 */
#include "AutoHuntingRedDot.h"

#include "Client/Game/User/UserManager/UserManager.h"

namespace Tavro {

DESCRIBE(AutoHuntingRedDot, RedDotView)

/// The key is per character.
static std::string PreferenceKey()
{
	const Record<DBCharacter> character = UserManager::Instance()->CurrentCharacter();
	return (character ? character->Nickname() : "") + "_" + AutoHuntingRedDot::AutoHuntingKey;
}

static uint64_t ResetTimestamp()
{
	const Record<DBAdventure> &adventure = UserManager::Instance()->CurrentAdventure;
	// Without an adventure 0 is returned, which is never later than a saved time, so no dot
	// appears.
	return adventure ? adventure->AutoHuntingResetTimestamp() : 0;
}

void AutoHuntingRedDot::OnCreate()
{
	LoadState();
	UpdateState();
}

void AutoHuntingRedDot::LoadState()
{
	_clickResetTimestamp = UserManager::LoadPlayerPrefTimeStamp(PreferenceKey());
}

void AutoHuntingRedDot::SaveState()
{
	_clickResetTimestamp = ResetTimestamp();
	UserManager::SavePlayerPrefTimeStamp(PreferenceKey(), _clickResetTimestamp);
}

bool AutoHuntingRedDot::IsNew()
{
	// Reads the device directly, since no instance is at hand to hold the loaded time.
	return UserManager::LoadPlayerPrefTimeStamp(PreferenceKey()) < ResetTimestamp();
}

void AutoHuntingRedDot::UpdateState()
{
	const bool isNew = _clickResetTimestamp < ResetTimestamp();
	// Switches the dot only on a change, except for the first time, when its state must be set in
	// any case.
	if(!IsInitialized || isNew != IsVisible)
		ShowRedDot(isNew);
}

} // namespace Tavro
