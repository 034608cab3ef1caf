#include "MapNode.h"

#include "Client/UI/Screens/OwnRequest.h"
#include "Client/UI/ShortCut/TavroLockedShortCut.h"
#include "HttpConnection/NetworkManager.h"

#include <protocol.pb.h>

namespace Tavro {

void CheckInstances(Callback<const Protocol::ResInstanceCheck &> onAnswer, Callback<bool> ended)
{
	auto request = OwnRequest<Protocol::ReqInstanceCheck>();
	// No errand: several nodes may ask at once, and the map is redrawn from the records, whoever asked.
	NetworkManager::Instance().SendRequest(request, std::move(onAnswer), {.OnEnded = std::move(ended)});
}

void MapNode::Describe(Description &d)
{
	Component::Describe(d);
}

bool MapNode::TakeClick(float blockTime)
{
	if(std::exchange(_blocked, true))
		return false;
	InvokeAfter(&MapNode::OnReleaseBlock, blockTime);
	return true;
}

bool MapNode::IsLocked() const
{
	const auto lock = Owner().Get<TavroLockedShortCut>();
	return lock && lock->IsLocked();
}

} // namespace Tavro
