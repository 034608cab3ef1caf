#pragma once

#include "Client/UI/Widgets/Images/SpriteAtlasInfo.h"

namespace Tavro {

namespace GameData {
enum ClassType : int;
enum EquipGradeType : int;
enum SkillAttributeType : int;
} // namespace GameData

/// What the damage meter counts.
NAMED_ENUM(DamageMeterType, Damage = 0, Heal = 1, Hit = 2)
/// How the attribute of one side stands against that of the other.
NAMED_ENUM(AttributeRelationType, None = 0, VeryDisadvantage = 1, Disadvantage = 2, Neutral = 3, Advantage = 4, VeryAdvantage = 5)

/// The pictures that many screens choose in the same way: emblems, frames by grade, marks of attributes. What has no
/// picture gives no name, which hides the image.
class TavroSpriteHelper {
public:
	/// The emblem of a class; finer at grades 6, 11 and 16.
	static SpriteAtlasInfo GetClassInfo(GameData::ClassType classType, int grade);
	/// The same by the uid of a character of the tables.
	static SpriteAtlasInfo GetClassInfo(uint64_t uid, int grade);
	static SpriteAtlasInfo GetSkillAttributeSpriteInfo(GameData::SkillAttributeType attribute);
	static SpriteAtlasInfo GetSkillElementCategorySpriteInfo(GameData::SkillAttributeType attribute);
	static SpriteAtlasInfo GetSkillGradeSpriteInfo(GameData::EquipGradeType grade);
	static SpriteAtlasInfo GetSlotBgGradeSpriteInfo(GameData::EquipGradeType grade, bool isRelic = false);
	static SpriteAtlasInfo GetSlotBgSpriteInfoWithTier(int tier, bool isRelic = false);
	static SpriteAtlasInfo GetDamageMeterTypeSpriteInfo(DamageMeterType meterType);
	static SpriteAtlasInfo GetDamageMeterGraphSpriteInfo(DamageMeterType meterType);
	static SpriteAtlasInfo GetAttributeAdvantageInfo(AttributeRelationType relation);
};

} // namespace Tavro
