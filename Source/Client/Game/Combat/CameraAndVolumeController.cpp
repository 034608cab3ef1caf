#include "CameraAndVolumeController.h"

namespace Tavro {

DESCRIBE(CameraAndVolumeController, Component, MainCamera, CameraFocus, EnabledLayerMask, DisabledLayerMask)

void CameraAndVolumeController::Init()
{
	if(!std::exchange(_init, true) && EnabledLayerMask.empty() && MainCamera)
		EnabledLayerMask = MainCamera->Sees;
}

void CameraAndVolumeController::Switch(bool on)
{
	Init();
	MainCamera.If([&](StageCamera &camera) {
		camera.Sees = on ? EnabledLayerMask : DisabledLayerMask;
		camera.SetEnabled(on);
	});
}

} // namespace Tavro
