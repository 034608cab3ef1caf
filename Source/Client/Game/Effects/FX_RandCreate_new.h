#pragma once

#include "Engine/Objects/Object.h"

namespace Tavro {

/// Scatters short-lived copies of some effects, in bursts that wander.
class FX_RandCreate_new : public Component {
public:
	void Describe(Description &d) override;
	void OnEnable() override;

	std::vector<Ref<Object>> Fx_toCreate;
	/// Of one burst: how many, how long between two, by how many percent that drifts, and how far they scatter.
	int _createCount = 1;
	float _creat_Interval = 1, _ratioTime_a = 10;
	Vec3 _creat_OffsetVal;
	/// The same of the bursts; each stands one step further than the last.
	int _OffsetCreateCount = 10;
	float _Offset_Interval = 1, _ratioTime_b = 10;
	Vec3 _Offset_RndVal;
	/// In degrees.
	Vec3 rndRotVal;
	float _destroyTime = 1;

private:
	Routine MakeBursts();
	Routine MakeCopies(Vec3 offset);
};

} // namespace Tavro
