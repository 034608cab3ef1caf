/*
 * Multiplies two factors into the speed of the game: the current time scale, and a ratio that a
 * curve can drive. A change to either takes effect through `Apply`.
 */
#include "TimeScaleManager.h"

#include "Client/Game/Dungeon/DungeonManager.h"
#include "Engine/Time/GameTime.h"

#include <algorithm>

namespace Tavro {

void TimeScaleManager::SetCurrentTimeScale(float timeScale)
{
	_currentTimeScale = timeScale;
	Apply();
}

void TimeScaleManager::Apply() const
{
	// The dungeon gets the scale without the ratio, so it doesn't follow a speed curve.
	GameTime::Scale = _currentTimeScale * _gameSpeedRatio;
	DungeonManager::Instance().TimeScale = _currentTimeScale;
}

void TimeScaleManager::Reset()
{
	_currentTimeScale = _reservedTimeScale = _gameSpeedRatio = 1;
	Apply();
}

void TimeScaleManager::SetGameSpeedRatio(float ratio)
{
	_gameSpeedRatio = ratio;
	Apply();
}

void TimeScaleManager::SetGameSpeedCurve(Curve curve, float duration)
{
	_gameSpeedCurve = std::move(curve);
	_previousRealTime = GameTime::RealNow;
	_curveDuration = _duration = duration;
}

void TimeScaleManager::OnUpdateGameSpeedCurve(float value)
{
	if(_gameSpeedCurve)
		SetGameSpeedRatio(_gameSpeedCurve->At(value));
}

void TimeScaleManager::ReserveAndSetTimeScale(float timeScale)
{
	ReserveTimeScale();
	SetCurrentTimeScale(timeScale);
}

void TimeScaleManager::RestoreTimeScale()
{
	if(_reservedTimeScale <= 0)
		return;
	SetCurrentTimeScale(_reservedTimeScale);
	// Marks the reservation as used: another call does nothing until a scale is reserved again or
	// `Reset` runs.
	_reservedTimeScale = -1;
}

void TimeScaleManager::Update()
{
	if(_duration <= 0)
		return;
	// Measured in real time, because the curve itself changes the pace of game time. With a
	// duration of 2 and .5 left, the curve is read at 1 - .5 / 2 = .75.
	_duration -= float(GameTime::RealNow - _previousRealTime);
	_previousRealTime = GameTime::RealNow;
	if(_duration <= 0)
		SetGameSpeedRatio(1);
	else
		OnUpdateGameSpeedCurve(1 - std::clamp(_duration / _curveDuration, 0.f, 1.f));
}

} // namespace Tavro
