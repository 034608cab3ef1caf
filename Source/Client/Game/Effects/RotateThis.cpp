/*
 * Turns an object at a steady rate between a start delay and an optional end, and puts its play
 * time back to 0 whenever it is enabled or disabled.
 */
#include "RotateThis.h"

#include "Engine/Time/GameTime.h"
#include "Utils/TavroRandom.h"

namespace Tavro {

DESCRIBE(RotateThis, Component, m_speed, m_local, m_delay, m_duration, m_preserveRotation, m_ignoreTimeScale, m_randomInitialX,
         m_randomInitialY, m_randomInitialZ)

void RotateThis::Reset()
{
	m_playTime = 0;
	if(m_preserveRotation)
		SetRotation(m_preservedRotation);
	if(!m_randomInitialX && !m_randomInitialY && !m_randomInitialZ)
		return;
	const Vec3 now = Rotation().ToEuler();
	const auto angle = [](bool isRandom, float kept) { return isRandom ? TavroRandom::Range(0.f, 360.f) : kept; };
	SetRotation(Quat::Euler({angle(m_randomInitialX, now.x), angle(m_randomInitialY, now.y), angle(m_randomInitialZ, now.z)}));
}

void RotateThis::OnFrame(float seconds)
{
	// The exchange yields the time before this step, so without a delay the very first frame
	// already turns. The play time also grows during the delay.
	const float step = m_ignoreTimeScale ? GameTime::RealStep : seconds, time = std::exchange(m_playTime, m_playTime + step);
	if(time < m_delay || (m_duration > 0 && time > m_delay + m_duration))
		return;
	const Quat turn = Quat::Euler(m_speed * step);
	SetRotation(m_local ? Rotation() * turn : turn * Rotation());
}

} // namespace Tavro
