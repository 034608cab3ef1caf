#pragma once

#include "Engine/Time/Tween.h"

namespace Tavro {

/// On the combat camera's parent: orbits it a little now and then while the party walks, within the angles that the area allows.
/// It stops when a fight begins.
class CameraRotator : public Component {
public:
	void Describe(Description &d) override;
	void OnFrame(float) override;

	/// How far one turn goes, in degrees.
	Vec2 AngleChangeRange{20, 80};
	bool StopRotatingOnCombat = true;
	/// The angles, duration and ease of the current or the last turn.
	float Start = 0, To = 0, Time = 0;
	Ease EaseType = Ease::Linear;
	float RotationY = 0;
	bool EnableRotation = false;

	/// Ranges in degrees. Reversed ranges are ignored.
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
