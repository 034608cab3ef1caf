/*
 * Runs one use of a pooled effect object. Init picks the controller by the type of the input and
 * lets it place the object, ShowVfx shows it and sets the timer, and HideVfx hides it and hands it
 * to AddressableManager.
 */
#include "VfxPilot.h"

#include "Client/Game/Effects/VfxUnitPropertyController.h"
#include "Client/Managers/AddressableManager.h"

namespace Tavro {

DESCRIBE(VfxPilot, Component)

void VfxPilot::Reset()
{
	CancelInvoke(&VfxPilot::HideVfx);
	if(const auto controller = std::exchange(_vfxController, nullptr))
		controller->Reset();
}

bool VfxPilot::Init(const std::string &vfxId, Ref<UnitModelView> actor, Ref<UnitModelView> target,
                    std::shared_ptr<const VfxBehaviour> input)
{
	if(dynamic_cast<const ProjectileVfxBehaviour *>(input.get()))
		_vfxController = std::make_shared<ProjectileVfxController>();
	else if(dynamic_cast<const ChainVfxBehaviour *>(input.get()))
		_vfxController = std::make_shared<ChainVfxController>();
	else
		_vfxController = std::make_shared<VfxController>();
	// Read before the call below, which moves `input` away.
	const float duration = input ? input->Duration : 0;
	if(!_vfxController->Init({vfxId, Owner(), actor, target, std::move(input), duration}))
		return false;
	Owner().Get<VfxUnitPropertyController>().If([&](VfxUnitPropertyController &properties) {
		properties.Init(vfxId, actor ? actor->UnitId() : ObjectId(), target ? target->UnitId() : ObjectId());
	});
	return true;
}

void VfxPilot::ShowVfx()
{
	if(!_vfxController)
		return;
	// A negative duration sets no timer, so the effect stays until HideVfx is called; 0 still sets
	// one.
	const float duration = _vfxController->Now().Duration;
	_vfxController->Show();
	if(duration >= 0)
		InvokeAfter(&VfxPilot::HideVfx, duration);
}

void VfxPilot::HideVfx()
{
	// An early hide must not be followed by the timer's, which would release the object twice.
	CancelInvoke(&VfxPilot::HideVfx);
	const float delay = _vfxController ? _vfxController->Hide() : 0;
	if(delay > 0)
		AddressableManager::Instance().DestroyAfter(Owner(), delay);
	else
		AddressableManager::Instance().Destroy(Owner());
}

} // namespace Tavro
