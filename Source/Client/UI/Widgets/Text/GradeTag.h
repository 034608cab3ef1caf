#pragma once

#include "Engine/UI/Image.h"
#include "Engine/UI/Label.h"

namespace Tavro {

namespace GameData {
enum BindingStoneGradeType : int;
enum EquipGradeType : int;
enum ExploreGradeType : int;
enum RiftGradeType : int;
enum SkillGradeType : int;
} // namespace GameData

/// The name of a grade on its colour. Without a grade it hides.
class GradeTag : public Component {
public:
	void Describe(Description &d) override;

	void Invalidate(uint32_t grade);
	void Invalidate(GameData::EquipGradeType grade) { Invalidate(uint32_t(grade)); }
	void Invalidate(GameData::SkillGradeType grade) { Invalidate(uint32_t(grade)); }
	void Invalidate(GameData::RiftGradeType grade);
	void Invalidate(GameData::BindingStoneGradeType grade);
	/// Leaves a hidden tag hidden.
	void Invalidate(GameData::ExploreGradeType grade);
	void InvalidateMastery(uint32_t grade);

	Ref<Image> Background;
	Ref<Label> Caption;

private:
	void Show(uint32_t grade, std::string (*text)(uint32_t), Color (*color)(uint32_t), bool appear = true);
};

} // namespace Tavro
