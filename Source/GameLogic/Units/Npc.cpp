/*
 * Builds a companion from its character record: base stats for the current level, a basic attack,
 * then up to four active skills made from the record's skill items. SetSkills later replaces these
 * with skills that match another character's attributes, and needs the record that Load stores.
 * UpdateLevel may also run before Load, which then reads the stored level.
 */
#include "GameLogic/Units/Npc.h"

#include "GameDataManager/Tables/GameDataManager.h"
#include "GameLogic/Dungeons/Dungeon.h"

namespace Tavro {

namespace {

/// The base of a companion's critical damage.
constexpr int64_t BaseCritDmg = 50;

} // namespace

bool Npc::Load(uint64_t uid)
{
	const auto *spec = GameDataManager::GetData<GameData::CharacterInfoSpec>(uid);
	if(!spec || !LoadBaseStats(spec->LevelPrefix(), Level, BaseCritDmg))
		return false;
	Spec = spec;
	ClassType = spec->ClassType();
	RoleType = spec->RoleType();
	CombatSideType = CombatSideType::Player;
	UnitSize = 0.5f;
	AttackRange = spec->AttackRange();
	if(!LoadAttack(spec->AttackUid()))
		return false;

	ActiveSkills.clear();
	// AddAttributePower adds to this map, so a second Load must start from zero.
	AttributePowerMap.fill(0);
	for(const uint64_t itemUid : spec->InitialSkillUids()) {
		// Counts the skills added, not the items read, so an item without a usable skill takes no
		// place.
		if(ActiveSkills.size() == 4)
			break;
		if(!AddSkillOf(itemUid))
			return false;
	}
	for(const auto &skill : ActiveSkills)
		AddAttributePower(*skill, CombatLogCategory::NPC);
	FinishLoading(uid);
	return true;
}

bool Npc::AddSkillOf(uint64_t skillItemUid)
{
	const auto *item = GameDataManager::GetData<GameData::SkillItemSpec>(skillItemUid);
	if(!item) {
		LogError("invalid skill item : {0}", skillItemUid);
		return false;
	}
	if(auto skill = Skill::Create(item->SkillUid(), *this); skill && skill->IsUsable())
		ActiveSkills.push_back(std::move(skill));
	return true;
}

void Npc::UpdateLevel(uint32_t level)
{
	Level = level;
	if(Spec)
		LoadBaseStats(Spec->LevelPrefix(), level, BaseCritDmg);
}

void Npc::SetSkills(const std::vector<uint64_t> &charSkillUids)
{
	if(!Spec)
		return LogError("cant load skill");
	ActiveSkills.clear();
	for(const uint64_t uid : charSkillUids) {
		const SkillDef *skill = Dungeon.Defs().GetSkill(uid);
		if(!skill || skill->Attribute == GameData::SAT_None)
			continue;
		// The record has four skills for each attribute.
		const size_t index = 4 * (skill->Attribute - GameData::SAT_Fire) + ActiveSkills.size();
		// With one skill added already, an attribute one above SAT_Fire gives 4 * 1 + 1 = 5, the
		// second of that attribute's four.
		if(index < size_t(Spec->initialskilluids_size()))
			AddSkillOf(Spec->initialskilluids(int(index)));
		else
			LogError("cant load skill index {0}", index);
	}
}

std::string Npc::Name() const
{
	return CombatSideType == CombatSideType::Player ? "_A" : "_D";
}

} // namespace Tavro
