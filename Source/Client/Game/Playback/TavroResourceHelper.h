/*
 * Holds the fixed keys of shared timelines, and looks up those that depend on an element or a
 * class. There is no state, so everything is static.
 */
#pragma once

namespace Tavro {

namespace GameData {
// Declared with their underlying type, so that this header doesn't need the message definitions.
// The full enums must have `int` as well, or the two declarations conflict.
enum ClassType : int;
enum SkillAttributeType : int;
} // namespace GameData

/// The keys of the common timelines, which no skill names.
class TavroResourceHelper {
public:
	static constexpr const char *BarrierDirectorKey = "TL_Common_Barrier_01", *StunDirectorKey = "TL_Common_Stun_01",
	                            *SleepDirectorKey = "TL_Common_Sleep_01",
	                            *ExhaustedStartDirectorKey = "TL_MON_Dragonturtle_Groogy_1",
	                            *ExhaustedDirectorKey = "TL_MON_Dragonturtle_Groogy_2",
	                            *SilenceDirectorKey = "TL_Common_Silence_01", *DustDirectorKey = "TL_FX_Common_Step_Dust_01",
	                            *LevelUpDirectorKey = "TL_Common_LevelUp_01", *SummonDirectorKey = "TL_FX_Common_Summon",
	                            *FxAutoHuntingKey = "Effects.UI.TimeAcceleration.01",
	                            *PhoenixBarrierDirectorKey = "TL_Pheonix_Barrier_01", *AttackDirectorKey = "TL_Default_Attack_01",
	                            *ProjectileAttackDirectorKey = "TL_Default_Projectile_Attack_01";

	/// The casting timeline of an element; empty without one.
	static const char *GetCastingPlayableDirectorName(GameData::SkillAttributeType attributeType);
	// Empty for a class other than warrior, mage, druid or rogue.
	static const char *GetRiftBuffPlayableDirectorName(GameData::ClassType classType);
};

} // namespace Tavro
