/*
 * Shows a grade as a caption on a coloured background. Each overload picks a matching pair of
 * functions, one for the name and one for the colour, and hands them to Show with the grade. Grade
 * 0 hides the tag and leaves its old text and colour in place.
 */
#include "GradeTag.h"

#include "GameDataManager/Tables/TextDataManager.h"

namespace Tavro {

DESCRIBE(GradeTag, Component, Background, Caption)

using Texts = TextDataManager;

void GradeTag::Invalidate(uint32_t grade)
{
	Show(grade, Texts::GetGradeText, Texts::GetGradeColor);
}
void GradeTag::Invalidate(GameData::RiftGradeType grade)
{
	Show(grade, Texts::RiftGradeToString, Texts::GetRiftGradeColor);
}
void GradeTag::Invalidate(GameData::BindingStoneGradeType grade)
{
	Show(grade, Texts::BindingGradeToString, Texts::GetBindingGradeColor);
}
void GradeTag::Invalidate(GameData::ExploreGradeType grade)
{
	Show(grade, Texts::ExploreGradeToString, Texts::GetExploreGradeColor, false);
}
void GradeTag::InvalidateMastery(uint32_t grade)
{
	Show(grade, Texts::GetMasteryGradeText, Texts::GetMasteryGradeColor);
}

void GradeTag::Show(uint32_t grade, std::string (*text)(uint32_t), Color (*color)(uint32_t), bool appear)
{
	// Without appear, a real grade leaves the active state alone, though the text and colour are
	// still set; grade 0 hides the tag either way.
	if(!grade || appear)
		Owner().SetActive(grade != 0);
	if(!grade)
		return;
	Caption.If([&](Label &caption) { caption.SetText(text(grade)); });
	Background.If([&](Image &background) { background.Color = color(grade); });
}

} // namespace Tavro
