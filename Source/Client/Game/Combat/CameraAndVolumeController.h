#pragma once

#include "Client/Game/Combat/CameraRay.h"

namespace Tavro {

/// Switches the combat camera and its layers when the player enters or leaves the fight.
class CameraAndVolumeController : public Component {
public:
	void Describe(Description &d) override;

	Ref<StageCamera> MainCamera;
	Ref<CameraRay> CameraFocus;
	std::vector<std::string> EnabledLayerMask, DisabledLayerMask;

	/// Runs once; the other functions call it when needed.
	void Init();
	void Enable() { Switch(true); }
	void Disable() { Switch(false); }

private:
	void Switch(bool on);

	bool _init = false;
};

} // namespace Tavro
