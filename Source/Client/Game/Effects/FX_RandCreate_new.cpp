#include "FX_RandCreate_new.h"

#include "Utils/TavroRandom.h"

namespace Tavro {

DESCRIBE(FX_RandCreate_new, Component, Fx_toCreate, _createCount, _creat_Interval, _ratioTime_a, _creat_OffsetVal,
         _OffsetCreateCount, _Offset_Interval, _ratioTime_b, _Offset_RndVal, rndRotVal, _destroyTime)

static float Scatter(float most)
{
	return TavroRandom::Range(-most, most);
}

static Vec3 Scatter(Vec3 most)
{
	return {Scatter(most.x), Scatter(most.y), Scatter(most.z)};
}

static float Drift(float &interval, float percent)
{
	return interval += Scatter(interval) * percent / 100;
}

void FX_RandCreate_new::OnEnable()
{
	StartRoutine(MakeBursts());
}

Routine FX_RandCreate_new::MakeBursts()
{
	co_await NextFrame();
	for(int burst = 0; burst < _OffsetCreateCount; ++burst) {
		StartRoutine(MakeCopies(_Offset_RndVal * float(burst)));
		co_await Seconds(Drift(_Offset_Interval, _ratioTime_b));
	}
}

Routine FX_RandCreate_new::MakeCopies(Vec3 offset)
{
	co_await NextFrame();
	for(int i = 0; i < _createCount && !Fx_toCreate.empty(); ++i) {
		if(const Ref<Object> original = Fx_toCreate[TavroRandom::Range(0, int(Fx_toCreate.size()))]) {
			Object &copy = original->Clone(&Owner());
			copy.SetLocalPosition(Owner().LocalPosition() + offset + Scatter(_creat_OffsetVal));
			copy.SetLocalEuler(Scatter(rndRotVal) / 2);
			copy.SetActive(true);
			copy.DestroyAfter(_destroyTime);
		}
		co_await Seconds(Drift(_creat_Interval, _ratioTime_a));
	}
}

} // namespace Tavro
