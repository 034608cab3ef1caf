#pragma once

#include "Client/UI/Slots/SlotDataType.h"
#include "Engine/Objects/Object.h"

namespace Tavro {

/// So many sparks of a reward, from where it is shown to where it is counted.
struct RewardVfxInfo {
	SlotDataType RewardType = SlotDataType::None;
	Ref<Object> StartAnchor;
	uint32_t Count = 0;
	/// The object that the particles fly to.
	Ref<Object> TargetAnchor = {};
};

} // namespace Tavro
