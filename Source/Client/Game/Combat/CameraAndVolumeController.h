#pragma once

#include "Client/Game/Combat/CameraRay.h"

namespace Tavro {

/// Switches the camera of a fight on when the player comes to it, and off when he leaves. It sees other layers then.
class CameraAndVolumeController : public Component {
public:
	void Describe(Description &d) override;

	Ref<StageCamera> MainCamera;
	Ref<CameraRay> CameraFocus;
	std::vector<std::string> EnabledLayerMask, DisabledLayerMask;

	/// Once; the others do it when needed.
	void Init();
	void Enable() { Switch(true); }
	void Disable() { Switch(false); }

private:
	void Switch(bool on);

	bool _init = false;
};

} // namespace Tavro
