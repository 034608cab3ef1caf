#pragma once

#include "Engine/Animation/Curve.h"
#include "Utils/ITavroInit.h"
#include "Utils/Singleton.h"

#include <optional>

namespace Tavro {

/// How fast the game runs: the speed that the player chose, or what a timeline makes of it for a moment.
class TimeScaleManager : public Singleton<TimeScaleManager>, public ITavroInit {
public:
	float CurrentTimeScale() const { return _currentTimeScale; }
	void SetCurrentTimeScale(float timeScale);
	void Apply() const;
	void Reset();
	/// On top of the scale: by hand, or along a curve over so many real seconds. A curve needs `Update` in every frame.
	void SetGameSpeedRatio(float ratio);
	void SetGameSpeedCurve(Curve curve, float duration);
	/// Sets the ratio from the curve, at a position from 0 to 1.
	void OnUpdateGameSpeedCurve(float value);

	/// Remembers the present scale, to come back to it once.
	void ReserveTimeScale() { _reservedTimeScale = _currentTimeScale; }
	void ReserveAndSetTimeScale(float timeScale);
	void RestoreTimeScale();

	void Awake() override {}
	void Start() override {}
	void Update() override;
	void Destroy() override { _gameSpeedCurve.reset(); }

private:
	float _currentTimeScale = 1, _reservedTimeScale = 1, _gameSpeedRatio = 1;
	std::optional<Curve> _gameSpeedCurve;
	float _curveDuration = 0, _duration = 0;
	double _previousRealTime = 0;
};

} // namespace Tavro
