#pragma once

#include "Client/Game/Effects/VfxController.h"

namespace Tavro {

/// On every effect of a fight: puts it where its clip says, shows it, and gives it back when its time is over.
class VfxPilot : public Component {
public:
	void Describe(Description &d) override;

	/// Holds nothing of an earlier time any more.
	void Reset();
	/// False when there is nobody for it to belong to.
	bool Init(const std::string &vfxId, Ref<UnitModelView> actor, Ref<UnitModelView> target,
	          std::shared_ptr<const VfxBehaviour> input);
	void ShowVfx();
	void HideVfx();

private:
	std::shared_ptr<VfxController> _vfxController;
};

} // namespace Tavro
