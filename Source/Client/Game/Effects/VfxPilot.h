#pragma once

#include "Client/Game/Effects/VfxController.h"

namespace Tavro {

/// On every combat effect: places it as its clip says, shows it, and returns it to its pool when its time is over.
class VfxPilot : public Component {
public:
	void Describe(Description &d) override;

	/// Clears the state of the previous use.
	void Reset();
	/// False when the effect has no owner.
	bool Init(const std::string &vfxId, Ref<UnitModelView> actor, Ref<UnitModelView> target,
	          std::shared_ptr<const VfxBehaviour> input);
	void ShowVfx();
	void HideVfx();

private:
	std::shared_ptr<VfxController> _vfxController;
};

} // namespace Tavro
