#pragma once

#include "Engine/Objects/Object.h"

namespace Tavro {

/// Settings of the fight that are loaded like any other asset.
class GameAssetData : public Component {
public:
	void Describe(Description &d) override;
};

/// One member's position, relative to its group.
struct Formation {
	Vec3 PositionValue, RotationValue, ScaleValue{1, 1, 1};

	Vec3 Position() const { return _basePosition + PositionValue; }
	Quat Quaternion() const { return Quat::Euler(RotationValue); }
	void SetBasePosition(Vec3 basePosition) { _basePosition = basePosition; }

private:
	Vec3 _basePosition;
};
struct CameraFormation : Formation {
	float Fov = 0;
};

/// Lists of them, parted by semicolons. Each is up to nine numbers: a position, degrees, a scale; before those of a camera
/// stands its field of view.
void ReadValue(std::vector<Formation> &values, const std::string &text);
void ReadValue(std::vector<CameraFormation> &values, const std::string &text);

/// The positions of the units of a group.
class FormationAsset : public GameAssetData {
public:
	void Describe(Description &d) override;

	Vec3 BasePosition;
	std::vector<Formation> UnitFormations;

	int Count() const { return int(UnitFormations.size()); }
	/// None behind the last. Throws for a place before the first.
	Formation *GetFormation(int index);
};

/// Camera poses by the number of units; the last one serves for larger numbers.
class CameraFormationAsset : public GameAssetData {
public:
	void Describe(Description &d) override;

	std::vector<CameraFormation> CameraFormations;

	CameraFormation *GetFormation(int index);
};

} // namespace Tavro
