#pragma once

#include "Engine/Objects/Object.h"

// What an effect, a background or a camera can carry to move by itself.

namespace Tavro {

/// Spins its object.
class RotateThis : public Component {
public:
	void Describe(Description &d) override;
	void OnCreate() override { m_preservedRotation = Rotation(); }
	void OnEnable() override { Reset(); }
	void OnDisable() override { Reset(); }
	void OnFrame(float seconds) override;

	void Set(Vec3 speed, bool local)
	{
		m_speed = speed;
		m_local = local;
	}

	/// Degrees a second, about its own axes or those of the world.
	Vec3 m_speed;
	bool m_local = true;
	/// 0: at once; for ever.
	float m_delay = 0, m_duration = 0;
	bool m_preserveRotation = false, m_ignoreTimeScale = false;
	bool m_randomInitialX = false, m_randomInitialY = false, m_randomInitialZ = false;

private:
	Quat Rotation() const { return m_local ? Owner().LocalRotation() : Owner().Rotation(); }
	void SetRotation(Quat rotation)
	{
		if(m_local)
			Owner().SetLocalRotation(rotation);
		else
			Owner().SetRotation(rotation);
	}
	void Reset();

	float m_playTime = 0;
	Quat m_preservedRotation;
};

/// Keeps its object turned to the main camera.
class BillBoard : public Component {
public:
	void Describe(Description &d) override;
	void OnFrame(float) override;
};

/// Moves its object along a smooth curve, which chance may bend.
class TATRandomPathAnimation : public Component {
public:
	void Describe(Description &d) override;
	void OnStart() override;
	void OnFrame(float seconds) override;

	/// Three numbers for each point, in the object's own space; the first point stands for where it starts.
	std::vector<float> ctrPointPos;
	/// 0: for ever.
	float life = 1, speed = 1;
	bool randomPath = false, follow = true, loop = false;
	/// While off, it stands still.
	bool _loop = true;
	/// How far and how often the curve is bent.
	float randomValue = 0, randomFrequancy = 0;

	std::vector<Vec3> refPointPos;

private:
	static constexpr size_t Smoothness = 10;

	void Randomize();
	Quat RotationAt(size_t index) const;

	size_t indexWayPoint = 0;
};

/// Has a camera's rig follow a target from behind and above. The wheel zooms.
class SmoothFollow : public Component {
public:
	void Describe(Description &d) override;
	void OnCreate() override;
	void OnLateFrame() override;
	void Reset();

	Ref<Object> Target, TargetOfTarget;
	float MinFov = 25, MaxFov = 90, BaseFov = 60;
	float Distance = 5, Height = 5, HeightDamping = 0, RotationDamping = 0;
	/// Close behind the target, looking at whom it fights.
	bool ActiveActionCamera = false;

private:
	void Follow();

	Pose _base;
	float _currentFov = 0;
};

} // namespace Tavro
