/*
 * Fills one row made of a tag and a description. The text overloads all end in Show, which turns
 * on either Tag or Offset, so a row without a tag takes the spacer instead. The overload for a
 * skill result instead looks its type up in a table and changes only the tag's text and colour.
 */
#include "SetInfoElem.h"

#include "Client/UI/Screens/Fill.h"

namespace Tavro {

DESCRIBE(SetInfoElem, Component, Tag, Offset, TagText, Description)

void SetInfoElem::Show(bool hasTag, const std::string &description)
{
	SetActive(Tag, hasTag);
	SetActive(Offset, !hasTag);
	SetText(Description, description);
}

void SetInfoElem::Invalidate(const std::string &tagText, const std::string &description)
{
	SetText(TagText, tagText);
	Show(true, description);
}

void SetInfoElem::Invalidate(int set, const std::string &description)
{
	Invalidate(Lang("lang.common.set", set), description);
}

void SetInfoElem::Invalidate(const std::string &description)
{
	Show(false, description);
}

// Being the one interrupted gets the Fail colour, while SkillResult_Interrupt gets Success. A type
// that is not in the table ends in false, which lets the caller hide the row.
bool SetInfoElem::Invalidate(GameData::SkillResultType resultType)
{
	using namespace GameData;
	static constexpr Color Success{91, 226, 12}, Fail{214, 46, 35};
	static constexpr struct {
		SkillResultType Type;
		Key Name;
		Color Tint;
	} results[] = {{SkillResult_Damage, "lang.skill.result.type.damage.name", Success},
	               {SkillResult_Heal, "lang.skill.result.type.heal.name", Success},
	               {SkillResult_Enhance, "lang.skill.result.type.enhance.name", Success},
	               {SkillResult_Week, "lang.skill.result.type.week.name", Success},
	               {SkillResult_Interrupt, "lang.skill.result.type.interrupt.name", Success},
	               {SkillResult_Interrupted, "lang.skill.result.type.interrupted.name", Fail},
	               {SkillResult_Immune, "lang.skill.result.type.immune.name", Fail}};
	for(const auto &result : results)
		if(result.Type == resultType)
			return InvalidateSkillResult(Lang(result.Name), result.Tint);
	return false;
}

bool SetInfoElem::InvalidateSkillResult(const std::string &tagText, Color tagColor)
{
	SetText(TagText, tagText);
	if(Tag)
		SetColor(Tag->Get<Image>(), tagColor);
	return true;
}

} // namespace Tavro
