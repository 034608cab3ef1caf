#pragma once

#include "EndToEnd/VisitTest.h"

#include "Client/UI/Screens/Popups.h"

namespace Tavro {

/// A player at the houses where things are drawn, raised and joined.
struct CraftTest : VisitTest {
	template <class T> Ref<T> Enter(auto... what)
	{
		const Ref<T> popup = PopUp<T, UILayer::LowerLayer>(what...);
		Player.Run(.5f);
		return popup;
	}
	void Refuse(const char *path) { Player.Refusals[path] = Protocol::ResponseInfo::ER_ITEM_NOT_ENOUGH; }
	/// Closes the message of a refusal, and lets the server accept requests again.
	void HearRefusal()
	{
		Player.Run(3);
		if(Player.CanTap("BtnDone"))
			Player.Tap("BtnDone");
		Player.Refusals.clear();
		Player.Run(.5f);
	}
	static uint64_t Owned(const char *key) { return User().GetItemCount(UidOf(key)); }
};

} // namespace Tavro
