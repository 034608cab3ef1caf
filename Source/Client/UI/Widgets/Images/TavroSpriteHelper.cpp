/*
 * Translates classes, grades and other enumeration values into sprite names of the Common atlas.
 * Nothing is loaded here: the result is a description to hand to an image. Fixed sets of pictures
 * come from name tables read through Pick, while class emblems and frames get names composed from
 * numbers. Grades pass through TierOf first, and each caller decides what an unknown grade falls
 * back to.
 */
#include "TavroSpriteHelper.h"

#include "Client/Game/Combat/UnitReference.h"
#include "Utils/TavroLog.h"
#include "Utils/TavroString.h"

#include <messages.h>

#include <algorithm>
#include <span>

namespace Tavro {

using GameData::EquipGradeType;

// The colour keeps its transparent default, so the image's own colour is left alone.
static SpriteAtlasInfo Common(std::string name)
{
	return {TavroSpriteAtlasType::Common, std::move(name)};
}
// Gives Color() explicitly, so that the frame doesn't take on a colour the image had before.
static SpriteAtlasInfo White(std::string name)
{
	return {TavroSpriteAtlasType::Common, std::move(name), Color()};
}

/// By the number of an enumeration member; an empty name for all others.
static SpriteAtlasInfo Pick(std::span<const char *const> names, int number)
{
	// A table must follow the numbers of its enumeration without gaps: number 2 takes the third
	// name.
	return Common(number >= 0 && number < int(names.size()) ? names[number] : "");
}

/// Two grades make a tier; -1 for what is no grade.
static int TierOf(EquipGradeType grade)
{
	// Grades 1 and 2 give tier 1, grades 3 and 4 tier 2. A valid grade 0 gives (0 + 1) / 2 = 0,
	// which is different from the -1 for an invalid one.
	return GameData::EquipGradeType_IsValid(grade) ? (grade + 1) / 2 : -1;
}

SpriteAtlasInfo TavroSpriteHelper::GetClassInfo(GameData::ClassType classType, int grade)
{
	std::string_view keyword = TavroString::GetClassKeyword(classType);
	if(keyword.empty()) {
		// CT_None is expected to have no emblem; another class without a keyword is an error. Both
		// get the empty name.
		if(classType != GameData::CT_None)
			TavroLog::LogError("Unknown classType : {0}", int(classType));
		return Common("");
	}
	// The grade is held within 1 and 20 and cut into four steps of five: 5 gives (5 - 1) / 5 + 1 =
	// 1, 6 gives 2, and 20 or more gives 4.
	return Common(TavroString::Format("class{0}_{1}_{2}", int(classType), keyword, (std::clamp(grade, 1, 20) - 1) / 5 + 1));
}

SpriteAtlasInfo TavroSpriteHelper::GetClassInfo(uint64_t uid, int grade)
{
	return GetClassInfo(UnitReference::GetClassType(uid), grade);
}

SpriteAtlasInfo TavroSpriteHelper::GetSkillAttributeSpriteInfo(GameData::SkillAttributeType attribute)
{
	static const char *const NAMES[] = {
	    "", "icon_eleFire", "icon_eleWater", "icon_eleEarth", "icon_eleLightning", "icon_eleHoly", "icon_eleShadow"};
	return Pick(NAMES, attribute);
}

SpriteAtlasInfo TavroSpriteHelper::GetSkillElementCategorySpriteInfo(GameData::SkillAttributeType attribute)
{
	// Attribute 3 takes number 04 and attribute 4 takes 03, so these names can't be composed from
	// the attribute's number.
	static const char *const NAMES[] = {"",
	                                    "icon_eleCategory01",
	                                    "icon_eleCategory02",
	                                    "icon_eleCategory04",
	                                    "icon_eleCategory03",
	                                    "icon_eleCategory05",
	                                    "icon_eleCategory06"};
	return Pick(NAMES, attribute);
}

SpriteAtlasInfo TavroSpriteHelper::GetSkillGradeSpriteInfo(EquipGradeType grade)
{
	int tier = TierOf(grade);
	// Tier 0 counts as unknown here, unlike for slot backgrounds. It and -1 are logged and drawn
	// as tier 1, "slot_skillT01", so a frame is still named.
	if(tier < 1)
		TavroLog::LogError("Unknown Skill Grade Type : {0}", grade);
	return White(TavroString::Format("slot_skillT{0:00}", std::max(1, tier)));
}

SpriteAtlasInfo TavroSpriteHelper::GetSlotBgGradeSpriteInfo(EquipGradeType grade, bool isRelic)
{
	int tier = TierOf(grade);
	// Tier 0 is a proper background; only an invalid grade is logged, and it then uses tier 0 too.
	if(tier < 0)
		TavroLog::LogError("Unknown Equip Grade Type : {0}", grade);
	return GetSlotBgSpriteInfoWithTier(std::max(0, tier), isRelic);
}

SpriteAtlasInfo TavroSpriteHelper::GetSlotBgSpriteInfoWithTier(int tier, bool isRelic)
{
	// The relic flag matters at tier 0 alone: "slot_itemT00_relic", but "slot_itemT02" with or
	// without it.
	return White(TavroString::Format("slot_itemT{0:00}{1}", tier, isRelic && tier == 0 ? "_relic" : ""));
}

SpriteAtlasInfo TavroSpriteHelper::GetDamageMeterTypeSpriteInfo(DamageMeterType meterType)
{
	static const char *const NAMES[] = {"icon_meterDeal", "icon_meterHeal", "icon_meterDamage"};
	// Pick is silent about unknown numbers, so they are logged here; the cast catches negative
	// ones too. The answer is then an empty name.
	if(size_t(meterType) >= std::size(NAMES))
		TavroLog::LogError("Unknown DamageMeterType : {0}", meterType);
	return Pick(NAMES, int(meterType));
}

SpriteAtlasInfo TavroSpriteHelper::GetDamageMeterGraphSpriteInfo(DamageMeterType meterType)
{
	static const char *const NAMES[] = {"graph_red", "graph_green", "graph_yellow"};
	if(size_t(meterType) >= std::size(NAMES))
		TavroLog::LogError("Unknown DamageMeterType : {0}", meterType);
	return Pick(NAMES, int(meterType));
}

SpriteAtlasInfo TavroSpriteHelper::GetAttributeAdvantageInfo(AttributeRelationType relation)
{
	// The pictures count against the enumeration: VeryDisadvantage, 1, takes 05 and VeryAdvantage,
	// 5, takes 01. None has an empty name, which hides the mark.
	static const char *const NAMES[] = {
	    "", "icon_compareAtt05", "icon_compareAtt04", "icon_compareAtt03", "icon_compareAtt02", "icon_compareAtt01"};
	return Pick(NAMES, int(relation));
}

} // namespace Tavro
