/*
 * Projects a battlefield object's upper end to the screen on each frame, once Init has run.
 */
#include "UnitUIOffset.h"

#include "Client/SceneManagement/Scenes/CombatSceneRoot.h"

namespace Tavro {

DESCRIBE(UnitUIOffset, Component, Offset)

void UnitUIOffset::Init(Ref<StageCamera> targetCamera, Ref<Object> targetObject)
{
	_targetCamera = targetCamera;
	_targetObject = targetObject;
	_init = true;
}

void UnitUIOffset::SetOffset()
{
	if(!_init)
		return;
	// _targetCamera is only checked for presence; the projection below uses the main camera.
	if(!_targetObject || !_targetCamera)
		return SetActive(false);
	const Ref<StageCamera> camera = StageCamera::Main();
	if(!CombatSceneRoot::Instance || !camera)
		return;
	Vec3 point = _targetObject->Position();
	// A box 2 high at scale 1.5 lifts the point by 3, besides Offset.
	if(const Ref<BoxCollider> box = _targetObject->Below<BoxCollider>())
		point = point + Offset + Vec3{0, box->Size.y * box->Owner().WorldPose().scale.y, 0};
	Owner().SetPosition(camera->View().ToScreen(point));
}

} // namespace Tavro
