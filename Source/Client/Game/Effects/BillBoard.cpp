#include "BillBoard.h"

#include "Engine/Rendering/StageCamera.h"

namespace Tavro {

DESCRIBE(BillBoard, Component)

void BillBoard::OnFrame(float)
{
	if(const Ref<StageCamera> camera = StageCamera::Main())
		Owner().LookAt(camera->Owner().Position());
}

} // namespace Tavro
