/*
 * Packs passive, enhancement and event types into bit masks, so that a search can rule out an
 * effect with one test, and serves the definitions that match the loaded game data. Registering
 * and testing an event go through the same mapping to a bit, so they agree. The shared definitions
 * are rebuilt on request when the tables or their number of records have changed.
 */
#include "GameLogic/Definitions.h"

#include "GameDataManager/Tables/GameDataManager.h"
#include "GameLogic/DefinitionBuilder.h"

#include <mutex>

namespace Tavro {

namespace {

int EventBit(CombatEventType event)
{
	// The numbers of unit, action and effect events lie in three ranges. All other events share the last bit.
	const int value = int(event);
	// Each range follows the previous one without a gap: 200 to 275 gives bits 0 to 75, 300 to 375
	// gives 76 to 151, and 400 to 451 gives 152 to 203. A wider range would need new offsets here.
	return value >= 200 && value < 276   ? value - 200
	       : value >= 300 && value < 376 ? value - 224
	       : value >= 400 && value < 452 ? value - 248
	                                     : 255;
}

} // namespace

bool SkillCompInfo::IsAreaEffect() const
{
	const bool picksArea = Target == SkillTargetType::FriendAll || Target == SkillTargetType::FriendAllButSelf ||
	                       Target == SkillTargetType::EnemyAll || Target == SkillTargetType::EnemyAllButTarget ||
	                       Target == SkillTargetType::Summoner;
	// The type is tested first, so Actives is read only for an active entry, which must have at
	// least one component. In an array the first component decides for all.
	return SkillCompType == Tavro::SkillCompType::Active && Actives[0]->CanAreaEffect && picksArea;
}

uint32_t PassiveBit(PassiveSkillCompType type)
{
	switch(type) {
	case PassiveSkillCompType::Stat:
		return 1;
	case PassiveSkillCompType::Enhance:
		return 2;
	case PassiveSkillCompType::Mez:
		return 4;
	case PassiveSkillCompType::Immune:
		return 8;
	case PassiveSkillCompType::BarrierDamage:
		return 16;
	case PassiveSkillCompType::Taunt:
		return 32;
	case PassiveSkillCompType::SaveFromDeath:
		return 64;
	default:
		// A type without a bit adds nothing to a mask, so a mask test can't find it.
		return 0;
	}
}

uint32_t EnhanceBit(EnhanceType type)
{
	// The position in this list is the bit: Damage gives 1, IncomingDamage 4. The 32-bit result
	// leaves room for at most 32 types.
	constexpr EnhanceType types[] = {EnhanceType::Damage,
	                                 EnhanceType::DamageToBarrier,
	                                 EnhanceType::IncomingDamage,
	                                 EnhanceType::DamageByDefence,
	                                 EnhanceType::DamageByEnemyHp,
	                                 EnhanceType::AttackDamage,
	                                 EnhanceType::SkillDamage,
	                                 EnhanceType::SkillEffectDamage,
	                                 EnhanceType::IncomingAttackDamage,
	                                 EnhanceType::Heal,
	                                 EnhanceType::IncomingHeal,
	                                 EnhanceType::IncomingSkillDamage,
	                                 EnhanceType::HitProb,
	                                 EnhanceType::EvasionProb,
	                                 EnhanceType::IncomingSkillEffectDamage,
	                                 EnhanceType::CritProb,
	                                 EnhanceType::ResilienceProb,
	                                 EnhanceType::CritDamage,
	                                 EnhanceType::CastingSpeed,
	                                 EnhanceType::IncomingCritDamage,
	                                 EnhanceType::Barrier,
	                                 EnhanceType::DefencePanetration,
	                                 EnhanceType::Synastry};
	for(size_t i = 0; i < std::size(types); ++i)
		if(types[i] == type)
			return uint32_t(1) << i;
	return 0;
}

void EffectDef::RegisterEvent(CombatEventType event)
{
	const int bit = EventBit(event);
	// Event 300 has bit 76, which is bit 12 of EventKinds[1].
	EventKinds[bit / 64] |= uint64_t(1) << (bit % 64);
}

bool EffectDef::Handles(CombatEventType event) const
{
	const int bit = EventBit(event);
	// For events that share bit 255, true only means that one of them was registered.
	return EventKinds[bit / 64] >> (bit % 64) & 1;
}

std::shared_ptr<const Definitions> Definitions::Current()
{
	static std::mutex mutex;
	static std::shared_ptr<const Definitions> current;
	static size_t builtFrom = 0;

	// Held during the build too, so simultaneous callers wait for one result instead of each
	// building their own.
	const std::lock_guard lock(mutex);
	// A load replaces the tables first and then adds records to them, so the count tells when more have arrived.
	std::shared_ptr<const GameDataTables> tables = GameDataManager::GetTables();
	const size_t records = tables->CountRecords();
	// The current definitions keep their tables alive, so a new table can't reuse that address and
	// pass for the old one.
	if(!current || current->_tables != tables || builtFrom != records) {
		current = DefinitionBuilder(std::move(tables)).Build();
		// This count was taken before the build, so records that arrive during it cause another
		// build on the next call.
		builtFrom = records;
	}
	return current;
}

} // namespace Tavro
