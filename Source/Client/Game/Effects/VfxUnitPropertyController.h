#pragma once

#include "Engine/Objects/Object.h"
#include "GameLogic/ObjectId.h"

namespace Tavro {

/// For effects that show something of the units they belong to.
class VfxUnitPropertyController : public Component {
public:
	void Describe(Description &d) override;
	void Init(const std::string &vfxId, const ObjectId &casterId, const ObjectId &targetId)
	{
		VfxId = vfxId;
		CasterId = casterId;
		TargetId = targetId;
	}
	virtual void Reset() { Init({}, {}, {}); }

	std::string VfxId;
	ObjectId CasterId, TargetId;
};

/// Shows as many of its objects as the target has stacks of an effect.
class VfxContinuousStackController : public VfxUnitPropertyController {
public:
	void Describe(Description &d) override;
	void OnFrame(float) override;

	/// The key of the effect.
	std::string ContinuousUidString;
	std::vector<Ref<Object>> ContinuousVfxs;
	uint32_t GetUnitContinuousStack() const;
};

/// Restarts all effects below it periodically.
class VfxBlinker : public Component {
public:
	void Describe(Description &d) override;
	void OnFrame(float seconds) override;

	float BlinkTime = 3;

private:
	float _timeCount = 0;
};

} // namespace Tavro
