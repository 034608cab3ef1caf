/*
 * Turns a player's record into a fighting unit and adds the character's own combat rules. A
 * database record is copied into the shared form, whose loader resets the stats, loads the base
 * values by uid, adds the bonuses and fills the hit points last. LoadCombatSetting comes after
 * that, because it compares the deck's owner with the id taken from the record. When a fight
 * starts, binding skills are rebuilt for the present stage and the passive lists are switched on.
 * During the fight, DoSkill and ApplySkillEffect pass relic effects from one cast to the next
 * through two lists.
 */
#include "GameLogic/Units/Character.h"

#include "GameDataManager/Tables/GameDataManager.h"
#include "GameLogic/Dungeons/Dungeon.h"
#include "GameLogic/Log/Members.h"
#include "Utils/TavroException.h"
#include "Utils/Trunc.h"

namespace Tavro {

namespace {

/// The last level in the level table.
constexpr uint32_t HighestLevel = 200;
/// Beyond the last grade of every class. A message may claim any grade.
constexpr int32_t HighestGrade = 100;

} // namespace

bool Character::Load(uint64_t uid)
{
	// Only the lookup is capped: a claimed level of 250 gets the stats of level 200, while Level
	// itself stays 250.
	const auto *spec = GameDataManager::GetData<GameData::CharacterInfoSpec>(uid);
	if(!spec || !LoadBaseStats(spec->LevelPrefix(), std::min(Level, HighestLevel), 0))
		return false;
	Spec = spec;
	ClassType = spec->ClassType();
	RoleType = spec->RoleType();
	CombatSideType = CombatSideType::Player;
	UnitSize = 0.5f;
	AttackRange = spec->AttackRange();
	if(!LoadAttack(spec->AttackUid()))
		return false;
	// Scales the original value, so bonuses added later by the record loader are not multiplied.
	// With a factor of 2, a base of 1000 and an equipment bonus of 300 give 2300, not 2600.
	if(ObjectId.Class() == ObjectClass::CharacterArena) {
		UnitStat &maxHP = StatMap[GameData::ST_MaxHP];
		maxHP.SetOrig(TruncToInt64(float(maxHP.OrigStat) * Dungeon.Defs().Config().ArenaMaxHPFactor));
	}
	FinishLoading(uid);
	return true;
}

bool Character::Load(const DBSchema::DBCharacter &record)
{
	SharedCharInfo info;
	info.uid = record.uid();
	info.dbId = record.dbid();
	info.level = record.level();
	info.grade = record.grade();
	// The order must follow the numbers of StatType from 1 up, because the loader adds entry i to
	// stat i + 1.
	info.StatPoints = {record.STMaxHP(),   record.STAttackSpeed(), record.STAttackPower(), record.STDefence(), record.STHit(),
	                   record.STEvasion(), record.STCrit(),        record.STResilience(),  record.STCritDmg()};
	info.expertTalents.assign(record.experttalents().begin(), record.experttalents().end());
	info.weaponId = record.weaponid();
	info.armorId = record.armorid();
	info.cloakId = record.cloakid();
	info.helmetId = record.helmetid();
	info.gauntletId = record.gauntletid();
	info.bootsId = record.bootsid();
	return Load(info);
}

bool Character::Load(const SharedCharInfo &record)
{
	// The grade passives and talents below are appended, so without clearing them a second load
	// would double them. This happens before the uid is checked: a failed load leaves the
	// character without its old skills and stats.
	ActiveSkills.clear();
	PassiveSkills.clear();
	TalentSkills.clear();
	RelicSkills.clear();
	DbId = record.dbId;
	Level = uint32_t(record.level);
	// Load by uid keeps bonuses that are already in the map, so they have to be wiped here first.
	for(UnitStat &stat : StatMap)
		stat = {};
	if(!Load(record.uid))
		return false;

	LoadEquips({record.weaponId, record.armorId, record.helmetId, record.bootsId, record.gauntletId, record.cloakId});
	// Each entry is a number of points, not a stat value: 3 points at 10 per point add 30. The
	// product is taken in 64 bits.
	for(size_t i = 0; i < record.StatPoints.size(); ++i)
		StatMap[i + 1].Add(int64_t(record.StatPoints[i]) * GetCommonTalentStat(GameData::StatType(i + 1)));
	for(const uint64_t talent : record.expertTalents)
		AddTalentSkill(talent);
	Grade = record.grade;
	// The passives of the lower grades count too, so grade 3 collects those of grades 1, 2 and 3.
	// The cap bounds the loop for a huge claimed grade; Grade keeps the claimed value. A missing
	// grade is logged and skipped.
	for(int32_t i = 1; i <= std::min(Grade, HighestGrade); ++i) {
		const auto *grade = GameDataManager::GetData<GameData::CharacterGradeInfoSpec>(UidOf(Spec->GradePrefix(), ".", i));
		if(!grade)
			LogError("invalid grade info {0}.{1}", Spec->GradePrefix(), i);
		else if(grade->PassiveSkillUid()) {
			PassiveSkills.push_back(CreatePassive(grade->PassiveSkillUid()));
			PassiveSkills.back()->SetLevel(1);
		}
	}
	// Must follow LoadEquips, whose list it reads for the stat lines.
	OnLoadInternal();
	return true;
}

std::shared_ptr<Skill> Character::CreatePassive(uint64_t skillUid)
{
	// A wrong uid here stops the load with an exception, whereas a wrong skill on a piece of
	// equipment is only logged and left out.
	std::shared_ptr<Skill> skill = Dungeon.Bridge.CreateSkill(*this, skillUid);
	if(!skill || !skill->IsPassive())
		throw TavroException("invalid talent skill uid {0}", skillUid);
	return skill;
}

void Character::LoadEquips(std::initializer_list<std::string_view> equipIds)
{
	Equips.clear();
	EquipMainSkills.clear();
	EquipSubSkills.clear();
	// Equipment without a skill has uid 0, which is normal and not logged. The message takes the
	// character's uid first, then the skill's.
	const auto add = [this](std::vector<std::shared_ptr<Skill>> &skills, uint64_t skillUid, std::string_view message) {
		if(!skillUid)
			return;
		std::shared_ptr<Skill> skill = Skill::Create(skillUid, *this);
		if(!skill || !skill->IsPassive())
			return LogError(message, Uid, skillUid);
		skill->SetLevel(1);
		skills.push_back(std::move(skill));
	};
	for(const std::string_view id : equipIds) {
		// An empty slot or an id that yields no equipment is passed over, so Equips can be shorter
		// than the list of ids and its positions do not stand for slots.
		const std::shared_ptr<Equip> equip = id.empty() ? nullptr : Dungeon.Bridge.CreateEquip(*this, std::string(id));
		if(!equip)
			continue;
		Equips.push_back(equip);
		add(EquipMainSkills, equip->Info.MainSkillUid, " ({0}) Invalid Equip Main Skill ({1})");
		if(equip->IsMaxLevel())
			add(EquipSubSkills, equip->Info.SubSkillUid, " ({0}) Invalid Equip Unitque Skill ({1})");
	}
}

uint32_t Character::GetCommonTalentStat(GameData::StatType type)
{
	// The records are searched by stat because their numbers need not match those of StatType. The
	// first match wins, and a stat without a record gains nothing from its points.
	for(int i = 1; i <= 8; ++i)
		if(const auto *spec = GameDataManager::GetData<GameData::CommonTalentStatInfoSpec>(UidOf("common_talent_stat.", i));
		   spec && spec->StatType() == type)
			return spec->StatValue();
	return 0;
}

void Character::AddTalentSkill(uint64_t skillUid)
{
	// A talent that is learned again grows.
	for(const auto &skill : TalentSkills)
		if(skill->Def.Uid == skillUid)
			return skill->AddLevel();
	TalentSkills.push_back(CreatePassive(skillUid));
}

void Character::OnLoadInternal()
{
	for(const auto &equip : Equips) {
		// Lines without a stat are unused places in the fixed arrays and must not reach the map.
		const auto add = [this](const StatStruct &line) {
			if(line.StatType != GameData::ST_None)
				StatMap[line.StatType].Add(line.StatFinal);
		};
		for(const StatStruct &line : equip->Info.MainStats)
			add(line);
		for(const StatStruct &line : equip->Info.SubStats)
			add(line);
	}
	// The book's stats are stored from StatType 1 up, like the talent points. Its attack speed is
	// left out.
	if(const auto almanac = Dungeon.Bridge.GetAlmanacStat(*this))
		for(size_t i = 0; i < almanac->Stats.size(); ++i)
			if(i + 1 != GameData::ST_AttackSpeed)
				StatMap[i + 1].Add(int64_t(almanac->Stats[i]));
	for(const auto &stone : Dungeon.Bridge.GetBindingStones(*this))
		if(stone->StatType() != GameData::ST_None)
			StatMap[stone->StatType()].Add(stone->GetStat());
	// Has to stay last: MaxHP must already contain the bonuses above, or the character would start
	// below full health.
	CurHP = MaxHP();
}

bool Character::LoadCombatSetting(const Deck *deck)
{
	// Checked before anything is written, which is what leaves the character unchanged on failure.
	if(!deck || deck->CharacterId != DbId)
		return false;
	ActiveSkills.clear();
	// AddAttributePower accumulates, so a change of deck has to start from zero.
	AttributePowerMap.fill(0);
	for(const auto &skill : deck->ActiveSkills)
		if(skill) {
			ActiveSkills.push_back(skill);
			AddAttributePower(*skill, CombatLogCategory::None);
		}
	RelicSkills = deck->RelicSkills;
	// ActiveSkills leaves out the deck's empty slots but RelicSkills keeps them, so a relic may be linked to a later slot's
	// skill.
	for(size_t i = 0; i < ActiveSkills.size(); ++i)
		ActiveSkills[i]->Relic = i < RelicSkills.size() ? RelicSkills[i] : nullptr;

	// Sums per stat first, because several relics may raise the same one: 50 and 30 give a single
	// bonus of 80. Stats without a relic stay at zero, which removes the bonus of an earlier deck
	// in the loop below.
	std::array<int64_t, 10> relicStats{};
	for(const uint64_t uid : deck->Relics)
		if(const auto *relic = GameDataManager::GetData<GameData::RelicInfoSpec>(uid);
		   relic && StatOrNone(relic->MainStatType()) != GameData::ST_None)
			relicStats[relic->MainStatType()] += relic->MainStatValue();
	for(size_t i = 0; i < relicStats.size(); ++i)
		if(StatMap[i].RelicStat != relicStats[i])
			StatMap[i].SetRelic(relicStats[i]);
	return true;
}

std::string Character::Name() const
{
	if(!Spec)
		return {};
	if(ObjectId.Class() != ObjectClass::CharacterArena)
		return Spec->name();
	// Loading sets the side to Player, so "_D" appears only when the side was changed afterwards.
	return Spec->name() + (CombatSideType == CombatSideType::Player ? "_A" : "_D");
}

Skill *Character::GetCurRelicSkill() const
{
	// The position is one behind CurSkillIndex, and 0 wraps to the end: with four relics, 1 gives
	// the first and 0 the fourth. With no relics, size() - 1 wraps to a huge number, which the
	// bounds check turns into null.
	const size_t index = CurSkillIndex ? size_t(CurSkillIndex - 1) : RelicSkills.size() - 1;
	return index < RelicSkills.size() ? RelicSkills[index].get() : nullptr;
}

void Character::OnEnterCombat(CombatLogNode &logNode)
{
	// Rebuilt for each fight, since a stone's skill depends on the dungeon's present stage. The
	// list must be ready before OnEnterCombatForSkill activates it.
	BindingSkills.clear();
	for(const auto &stone : Dungeon.Bridge.GetBindingStones(*this))
		if(const uint64_t skillUid = stone->GetPassiveUid(Dungeon)) {
			BindingSkills.push_back(CreatePassive(skillUid));
			BindingSkills.back()->SetLevel(stone->Level);
		}
	Unit::OnEnterCombat(logNode);
}

void Character::OnEnterCombatForSkill(CombatLogNode &logNode)
{
	Unit::OnEnterCombatForSkill(logNode);
	for(const auto *skills : {&TalentSkills, &EquipMainSkills, &EquipSubSkills, &BindingSkills})
		ActivatePassives(*skills, logNode);
	// Uses the links made by LoadCombatSetting; a skill without a relic keeps its own cost.
	for(const auto &skill : ActiveSkills)
		if(skill->Relic)
			skill->SetChanagedManaCost(skill->Relic->GetManaCost());
}

SkillActionLogNode *Character::DoSkill(std::shared_ptr<Skill> skill, Unit &target, CombatLogNode &at)
{
	// A refused cast returns before the lists move, so the relic effects in force are not used up.
	if(!MayUseSkill())
		return nullptr;
	SkillActionLogNode *node = Unit::DoSkill(std::move(skill), target, at);
	// A relic effect lasts until the next use of a skill. The relic also fires for a cast that could not start.
	const bool isChanged = !RelicPreContinuousList.empty() || !RelicPostContinuousList.empty();
	// An effect applied during cast 1 waits in the post list, moves to the pre list when that cast
	// ends, works through cast 2 and is released after it. Releasing must come before the swap, or
	// the new effects would be dropped at once.
	ReleaseEffects(RelicPreContinuousList);
	RelicPreContinuousList.swap(RelicPostContinuousList);
	if(isChanged) {
		IsUpdatedEffect();
		OnUpdateEffect(node ? *node : at);
	}
	return node;
}

void Character::ApplySkillEffect(SkillEffectInst &effect, CombatLogNode &logNode)
{
	if(effect.EffectInstType != SkillEffectInstType::Relic)
		return Unit::ApplySkillEffect(effect, logNode);
	// The list takes the effect's address, so the effect must stay alive until DoSkill releases
	// it.
	RelicPostContinuousList.push_back(&effect);
	IsUpdatedEffect();
	logNode.AddDetailLog("Apply Relic Continuous {0}/{1}/{2}", effect.Name(), effect.StackCount(), effect.Def->MaxStack);
}

bool Character::OnDeadCompletely(const EventParam &param, CombatLogNode &logNode)
{
	if(ObjectId.Class() != ObjectClass::CharacterTest)
		return Unit::OnDeadCompletely(param, logNode);
	// The test character is put back to 1 hit point unless the dungeon allows extermination; the
	// result is false in both cases.
	if(!Dungeon.GetAllowExtermination())
		CurHP = 1;
	return false;
}

const GameData::ArtModelInfoSpec *Character::GetModelSpec(uint64_t uid, int32_t grade)
{
	const auto *spec = GameDataManager::GetData<GameData::CharacterInfoSpec>(uid);
	if(!spec)
		return nullptr;
	// The grade is not capped here, so one beyond the table is logged and gives no model.
	const auto *gradeSpec = GameDataManager::GetData<GameData::CharacterGradeInfoSpec>(UidOf(spec->GradePrefix(), ".", grade));
	if(!gradeSpec) {
		LogError("invalid grade info {0}.{1}", spec->GradePrefix(), grade);
		return nullptr;
	}
	return GameDataManager::GetData<GameData::ArtModelInfoSpec>(gradeSpec->ModelUid());
}

} // namespace Tavro
