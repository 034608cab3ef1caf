#include "ArenaDungeon.h"

#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/UI/Arena/ArenaEnterPopup.h"
#include "Client/UI/Screens/OwnRequest.h"
#include "Client/UI/Screens/Popups.h"
#include "Client/UI/ShortCut/TavroLockedShortCut.h"

#include <protocol.pb.h>

namespace Tavro {

DESCRIBE(ArenaDungeon, MapNode, OnClick, OnDisabledClick)

void ArenaDungeon::OnCreate()
{
	Owner().Get<TavroLockedShortCut>().If(
	    [](TavroLockedShortCut &lock) { lock.ExternalConditionQualified = UserManager::Instance()->InMainServer(); });
}

void ArenaDungeon::OnClick()
{
	if(IsLocked() || !IsInteractable())
		return OnDisabledClick();
	auto request = OwnRequest<Protocol::ReqArenaInfo>();
	if(TakeClick(.3f))
		_info.Send(request, [](const Protocol::ResArenaInfo &answer) { PopUp<ArenaEnterPopup>(answer); });
}

void ArenaDungeon::OnDisabledClick()
{
	Toast(UserManager::Instance()->InMainServer() ? Key("lang.arena.desc.button.block") : Key("lang.toast.arena.mainserver"));
}

} // namespace Tavro
