#include "CameraRotator.h"

#include "Client/Game/Dungeon/DungeonManager.h"
#include "Utils/TavroRandom.h"

namespace Tavro {

DESCRIBE(CameraRotator, Component, AngleChangeRange, StopRotatingOnCombat)

void CameraRotator::SetAllowedCameraAngles(const std::vector<Vec2> &allowedAngles, const std::vector<Vec2> &blockedAngles)
{
	const auto isWrong = [](Vec2 range) { return range.x > range.y; };
	std::erase_if(_allowedAngles = allowedAngles, isWrong);
	std::erase_if(_blockedAngles = blockedAngles, isWrong);
}

void CameraRotator::OnFrame(float)
{
	const bool isTurning = _rotationTween.IsRunning();
	if(DungeonManager::Instance().State() == DungeonState::Exploration) {
		if(!isTurning && EnableRotation)
			RotateCamera();
	}
	else if(StopRotatingOnCombat && isTurning) {
		if(!IsAllowedAngle(RotationY))
			SetRotation(GetNearestAllowedAngle(RotationY));
		_rotationTween.Cancel();
	}
}

void CameraRotator::SetRotation(float rotationY)
{
	RotationY = rotationY;
	Owner().SetLocalEuler({0, rotationY, 0});
}

void CameraRotator::RotateCamera()
{
	if(TavroRandom::Prob() >= .8f) {
		// It rests for a moment.
		Start = To = RotationY;
		Time = .5f + float(TavroRandom::Range(0, 1000)) * .001f;
		_rotationTween = Tween::Call(*this, Time, {});
		return;
	}
	if(!SetTargetRotation())
		return;
	Time = std::max(std::abs(Start - To) * .1f, 2.f);
	EaseType = GetRandomEase();
	_rotationTween = Tween::Value(*this, Start, To, Time, [this](float angle) { SetRotation(angle); }).SetEase(EaseType);
}

bool CameraRotator::SetTargetRotation()
{
	const float start = NormalizeAngle(std::trunc(RotationY)), step = TavroRandom::Range(AngleChangeRange.x, AngleChangeRange.y);
	const float target = TavroRandom::Prob() < .5f ? start - step : start + step;
	if(!IsAllowedAngle(target) || IsPassingBlockedAngle(start, target))
		return false;
	Start = start;
	To = target;
	return true;
}

float CameraRotator::NormalizeAngle(float angle)
{
	if(angle < 0)
		angle += 360 * std::ceil(-angle / 360);
	if(angle > 360)
		angle -= 360 * std::ceil((angle - 360) / 360);
	return angle;
}

bool CameraRotator::IsAllowedAngle(float angle) const
{
	angle = NormalizeAngle(angle);
	return std::any_of(_allowedAngles.begin(), _allowedAngles.end(),
	                   [=](Vec2 range) { return range.x <= angle && angle <= range.y; });
}

float CameraRotator::GetNearestAllowedAngle(float angle) const
{
	const float from = NormalizeAngle(angle);
	float nearest = angle, best = 9999;
	for(const Vec2 range : _allowedAngles)
		for(const float edge : {range.x, range.y})
			if(std::abs(from - edge) < best) {
				best = std::abs(from - edge);
				nearest = edge;
			}
	return nearest;
}

bool CameraRotator::IsPassingBlockedAngle(float startRotY, float targetRotY) const
{
	std::vector<Vec2> swept{{std::min(startRotY, targetRotY), std::max(startRotY, targetRotY)}};
	if(targetRotY < 0)
		swept = {{0, startRotY}, {targetRotY + 360, 360}};
	else if(targetRotY > 360)
		swept = {{startRotY, 360}, {0, targetRotY - 360}};
	for(const Vec2 blocked : _blockedAngles)
		for(const Vec2 way : swept)
			if(blocked.y >= way.x && blocked.x <= way.y)
				return true;
	return false;
}

/// Two eases that start slowly never follow each other.
Ease CameraRotator::GetRandomEase()
{
	std::vector<Ease> next{Ease::Linear, Ease::InQuad, Ease::InOutQuad};
	if(_previousEase == Ease::Linear)
		next = {Ease::OutQuad, Ease::InQuad, Ease::InOutQuad};
	else if(_previousEase == Ease::InQuad)
		next = {Ease::Linear, Ease::OutQuad};
	return _previousEase = next[size_t(TavroRandom::Range(0, 10'000)) % next.size()];
}

} // namespace Tavro
