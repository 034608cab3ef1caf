#pragma once

#include "Engine/Objects/Object.h"

namespace Tavro {

/// Scatters short-lived copies of some effects, in bursts that wander.
class FX_RandCreate_new : public Component {
public:
	void Describe(Description &d) override;
	void OnEnable() override;

	std::vector<Ref<Object>> Fx_toCreate;
	/// The copies of one burst: their number, the interval in seconds, its random drift in percent, and how far they scatter.
	int _createCount = 1;
	float _creat_Interval = 1, _ratioTime_a = 10;
	Vec3 _creat_OffsetVal;
	/// The same for the bursts. Each burst is offset from the last by `_Offset_RndVal`.
	int _OffsetCreateCount = 10;
	float _Offset_Interval = 1, _ratioTime_b = 10;
	Vec3 _Offset_RndVal;
	/// The range of the random rotation, in degrees.
	Vec3 rndRotVal;
	float _destroyTime = 1;

private:
	Routine MakeBursts();
	Routine MakeCopies(Vec3 offset);
};

} // namespace Tavro
