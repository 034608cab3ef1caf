/*
 * Each frame that has both a main camera and a Node, places the owner over that node.
 */
#include "WorldNodeUI.h"

#include "Client/UI/Combat/UnitHud.h"

namespace Tavro {

DESCRIBE(WorldNodeUI, Component, Node)

void WorldNodeUI::OnFrame(float)
{
	if(const Ref<StageCamera> camera = StageCamera::Main(); camera && Node)
		PlaceOver(Owner(), *camera, Node->Position(), {});
}

} // namespace Tavro
