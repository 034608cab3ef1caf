/*
 * Lets effect objects follow unit data or time, frame by frame: one component matches its active
 * objects to a stack count, another switches its owner off and on.
 */
#include "VfxUnitPropertyController.h"

#include "Client/Game/Combat/UnitReference.h"

namespace Tavro {

DESCRIBE(VfxUnitPropertyController, Component)
DESCRIBE(VfxContinuousStackController, VfxUnitPropertyController, ContinuousUidString, ContinuousVfxs)
DESCRIBE(VfxBlinker, Component, BlinkTime)

uint32_t VfxContinuousStackController::GetUnitContinuousStack() const
{
	const uint64_t uid = UidOf(ContinuousUidString);
	if(const SharedUnit *unit = UnitReference::GetUnit(TargetId))
		for(const SharedSkillEffectInst &effect : unit->ContinuousList)
			if(effect.uid == uid)
				return effect.StackCount;
	return 0;
}

void VfxContinuousStackController::OnFrame(float)
{
	uint32_t left = GetUnitContinuousStack();
	for(const Ref<Object> &effect : ContinuousVfxs)
		if(effect) {
			// With 2 stacks and three objects, the first two are on and the third is off. Empty
			// entries use up no stack.
			effect->SetActive(left > 0);
			// Stops at 0, as the unsigned count would wrap around.
			left -= left > 0;
		}
}

void VfxBlinker::OnFrame(float seconds)
{
	_timeCount += seconds;
	if(_timeCount <= BlinkTime)
		return;
	_timeCount = 0;
	Owner().SetActive(false);
	Owner().SetActive(true);
}

} // namespace Tavro
