#pragma once

#include "Engine/Objects/Object.h"

namespace Tavro {

/// Moves its object along a smooth curve, optionally randomized.
class TATRandomPathAnimation : public Component {
public:
	void Describe(Description &d) override;
	void OnStart() override;
	void OnFrame(float seconds) override;

	/// Three numbers for each point, in the object's own space; the first point stands for where it starts.
	std::vector<float> ctrPointPos;
	/// The life time in seconds (0 means endless), and the speed in units per second.
	float life = 1, speed = 1;
	bool randomPath = false, follow = true, loop = false;
	/// False stops the movement.
	bool _loop = true;
	/// The amplitude and the frequency of the random bends.
	float randomValue = 0, randomFrequancy = 0;

	std::vector<Vec3> refPointPos;

private:
	static constexpr size_t Smoothness = 10;

	void Randomize();
	Quat RotationAt(size_t index) const;

	size_t indexWayPoint = 0;
};

} // namespace Tavro
