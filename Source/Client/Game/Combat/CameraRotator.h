#pragma once

#include "Engine/Time/Tween.h"

namespace Tavro {

/// Above the camera of a fight: while the party walks, it now and then goes a little way around it. Each place says from
/// where it may be seen, and what is never swept over. When a fight begins, it stands still.
class CameraRotator : public Component {
public:
	void Describe(Description &d) override;
	void OnFrame(float) override;

	/// How far one turn goes, in degrees.
	Vec2 AngleChangeRange{20, 80};
	bool StopRotatingOnCombat = true;
	/// Of the present or the last turn.
	float Start = 0, To = 0, Time = 0;
	Ease EaseType = Ease::Linear;
	float RotationY = 0;
	bool EnableRotation = false;

	/// From and to, in degrees. Those the wrong way round don't count.
	void SetAllowedCameraAngles(const std::vector<Vec2> &allowedAngles, const std::vector<Vec2> &blockedAngles);
	void SetRotation(float rotationY);
	static float NormalizeAngle(float angle);
	bool IsAllowedAngle(float angle) const;
	float GetNearestAllowedAngle(float angle) const;
	bool IsPassingBlockedAngle(float startRotY, float targetRotY) const;

private:
	void RotateCamera();
	bool SetTargetRotation();
	Ease GetRandomEase();

	Tween _rotationTween;
	Ease _previousEase = Ease::Linear;
	std::vector<Vec2> _allowedAngles, _blockedAngles;
};

} // namespace Tavro
