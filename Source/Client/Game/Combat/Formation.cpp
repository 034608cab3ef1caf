#include "Formation.h"

#include <algorithm>
#include <sstream>

namespace Tavro {

DESCRIBE(GameAssetData, Component)
DESCRIBE(FormationAsset, GameAssetData, BasePosition, UnitFormations)
DESCRIBE(CameraFormationAsset, GameAssetData, CameraFormations)

template <class T> static void ReadAll(std::vector<T> &values, const std::string &text)
{
	values.clear();
	std::istringstream lines(text);
	for(std::string line; std::getline(lines, line, ';');) {
		std::vector<float> numbers;
		ReadValue(numbers, line);
		T &value = values.emplace_back();
		size_t i = 0;
		const auto take = [&](float &into) {
			if(i < numbers.size())
				into = numbers[i++];
		};
		if constexpr(requires { value.Fov; })
			take(value.Fov);
		for(Vec3 *part : {&value.PositionValue, &value.RotationValue, &value.ScaleValue}) {
			take(part->x);
			take(part->y);
			take(part->z);
		}
	}
}
void ReadValue(std::vector<Formation> &values, const std::string &text)
{
	ReadAll(values, text);
}
void ReadValue(std::vector<CameraFormation> &values, const std::string &text)
{
	ReadAll(values, text);
}

Formation *FormationAsset::GetFormation(int index)
{
	if(index >= Count())
		return nullptr;
	Formation &formation = UnitFormations.at(size_t(index));
	formation.SetBasePosition(BasePosition);
	return &formation;
}

CameraFormation *CameraFormationAsset::GetFormation(int index)
{
	return CameraFormations.empty() ? nullptr : &CameraFormations.at(size_t(std::min(index, int(CameraFormations.size()) - 1)));
}

} // namespace Tavro
