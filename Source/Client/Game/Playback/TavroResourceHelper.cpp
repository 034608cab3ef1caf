/*
 * Picks the shared timeline for an element or a class with a switch over fixed keys. The results
 * are string literals, so callers may keep the pointer and never free it. A value outside the
 * cases gives an empty string, not null.
 */
#include "TavroResourceHelper.h"

#include <messages.h>

using namespace Tavro::GameData;

namespace Tavro {

const char *TavroResourceHelper::GetCastingPlayableDirectorName(SkillAttributeType attributeType)
{
	switch(attributeType) {
	case SAT_Fire:
		return "TL_Common_Fire_Cast_01";
	case SAT_Ice:
		return "TL_Common_Ice_Cast_01";
	case SAT_Earth:
		return "TL_Common_Earth_Cast_01";
	case SAT_Lightning:
		return "TL_Common_Lightning_Cast_01";
	case SAT_Holy:
		return "TL_Common_Holy_Cast_01";
	case SAT_Shadow:
		return "TL_Common_Shadow_Cast_01";
	default:
		return "";
	}
}

const char *TavroResourceHelper::GetRiftBuffPlayableDirectorName(ClassType classType)
{
	switch(classType) {
	case CT_Warrior:
		return "TL_Common_Riftbuff_01";
	case CT_Mage:
		return "TL_Common_Riftbuff_02";
	case CT_Druid:
		return "TL_Common_Riftbuff_03";
	case CT_Rogue:
		return "TL_Common_Riftbuff_04";
	default:
		return "";
	}
}

} // namespace Tavro
