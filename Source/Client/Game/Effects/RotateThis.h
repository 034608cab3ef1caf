#pragma once

#include "Engine/Objects/Object.h"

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
	/// The start delay and the duration; 0 means no delay and endless.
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

} // namespace Tavro
