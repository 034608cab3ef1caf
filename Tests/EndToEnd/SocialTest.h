#pragma once

#include "EndToEnd/VisitTest.h"

#include "Engine/Objects/World.h"

namespace Tavro {

/// A player among neighbours, who write, make friends and join parties.
struct SocialTest : VisitTest {
	StandIn::Hero &Other(const char *name) { return *Player.Server.Neighbours.Find(name); }
	/// Has the server refuse the next request to this path, and expects the message that says why.
	void BeRefused(const std::string &path, const std::string &button)
	{
		Player.Refusals[path] = Protocol::ResponseInfo::ER_PARTY_LOCKS;
		Press(button);
		Player.Refusals.clear();
		if(Player.CanTap("BtnDone"))
			Press("BtnDone");
	}
	template <class T> static size_t Count() { return World::FindAll<T>().size(); }
};

} // namespace Tavro
