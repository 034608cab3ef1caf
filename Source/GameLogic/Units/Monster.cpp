/*
 * Builds a monster from its definition and gives it level-based stats, timed skills and special
 * rules for each kind of object. Load must come before SetLevel, which reads the loaded record to
 * calculate the stats. World and rift bosses take their hit points from preset values instead of
 * the growth formula. Skills with a start time wait in InstantSkills and go ahead of the normal
 * choice once due; the others join the normal skills. The static methods read the game data
 * without needing a monster.
 */
#include "GameLogic/Units/Monster.h"

#include "GameDataManager/Tables/GameDataManager.h"
#include "GameLogic/Dungeons/Dungeon.h"
#include "Utils/Trunc.h"

namespace Tavro {

namespace {

constexpr int32_t EnrageSec = 60;

} // namespace

bool Monster::Load(uint64_t uid)
{
	RefuseReload();
	const MonsterDef *def = Dungeon.Defs().GetMonster(uid);
	if(!def)
		return false;
	Spec = def->Spec;
	Grade = def->Grade;
	RoleType = GameData::RT_Dealer;
	CombatSideType = CombatSideType::Enemy;
	AttackRange = Spec->AttackRange();
	const bool isWorldBoss = ObjectId.Class() == ObjectClass::MonsterWorldBoss;
	UnitSize = isWorldBoss ? 30 : IsBoss() ? 1.5f : 1;
	if(!LoadAttack(Spec->AttackUid()))
		return false;

	// The modifier scales the attribute powers and the result is cut to a whole number: 1.5 times
	// 25 gives 37.
	const float modifier = Dungeon.GetAttributeModifier();
	const std::pair<GameData::SkillAttributeType, int32_t> powers[] = {
	    {GameData::SAT_Fire, Spec->FireValue()},   {GameData::SAT_Ice, Spec->IceValue()},
	    {GameData::SAT_Earth, Spec->EarthValue()}, {GameData::SAT_Lightning, Spec->LightningValue()},
	    {GameData::SAT_Holy, Spec->HolyValue()},   {GameData::SAT_Shadow, Spec->ShadowValue()}};
	for(const auto &[attribute, power] : powers)
		AttributePowerMap[attribute] = TruncTo<uint32_t>(modifier * float(power));

	const uint64_t enrageUid = UidOf(GetCrazySkillUidStr());
	// The enrage skill goes in before the others, so once its 60 seconds have passed it is found
	// first in the list. If it is missing, the boss still loads without it.
	if(IsBoss()) {
		if(auto enrage = Skill::Create(enrageUid, *this))
			AddInstantSkill(std::move(enrage), EnrageSec, true);
		else
			LogError("invalid boss crazy skill");
	}
	const auto &startSecs = Spec->SkillStartSecs();
	// The two lists are read with the same index, so they must be equally long.
	if(startSecs.size() != Spec->SkillStartInstant().size()) {
		LogError("invalid start sec & instant");
		return false;
	}
	// Counts only the skills that are kept, because the start lists have no entries for the
	// skipped ones. If the enrage skill is followed by A and B, A uses entry 0 and B entry 1.
	int taken = 0;
	for(const uint64_t skillUid : Spec->skills()) {
		if(!skillUid || skillUid == "skill.adv.crazy.skill1"_uid || skillUid == enrageUid)
			continue;
		const int i = taken++;
		std::shared_ptr<Skill> skill = Skill::Create(skillUid, *this);
		// No entry, or a start time of 0, makes it a normal skill.
		if(i < startSecs.size() && startSecs[i])
			AddInstantSkill(std::move(skill), int32_t(startSecs[i]), Spec->SkillStartInstant()[i]);
		else
			AddSkill(std::move(skill));
	}
	FinishLoading(uid);
	return true;
}

std::string_view Monster::GetCrazySkillUidStr() const
{
	return ObjectId.Class() == ObjectClass::MonsterWorldBoss ? "skill.worldboss.crazy" : "skill.common.crazy";
}

void Monster::SetLevel(uint32_t level)
{
	Level = level;
	const ObjectClass kind = ObjectId.Class();
	const bool isWorldBoss = kind == ObjectClass::MonsterWorldBoss, isRiftBoss = kind == ObjectClass::MonsterRift;
	// In a rift the dungeon's modifier applies to the boss only; elsewhere it applies to every monster.
	const float scale = isRiftBoss == (Dungeon.DungeonType == DungeonType::Rift) ? 1 + Dungeon.GetMonsterMod() : 1;
	// Relies on these stats having consecutive numbers. A world boss is calculated at level 0 and
	// without the scale, so its other stats do not depend on the given level.
	for(int i = GameData::ST_MaxHP; i <= GameData::ST_Resilience; ++i) {
		const auto type = GameData::StatType(i);
		const int32_t factor = Dungeon.Defs().Config().StatFactors[type];
		if(type == GameData::ST_MaxHP && (isWorldBoss || isRiftBoss))
			StatMap[type].SetOrig(_initMaxHP);
		else
			StatMap[type].SetOrig(isWorldBoss ? GetStat(type, *Spec, 0, factor) : GetStat(type, *Spec, level, factor, scale));
	}
	// Comes after the stats because MaxHP reads them. A rift boss may start wounded but not above
	// its maximum.
	CurHP = isWorldBoss ? _initCurHP : isRiftBoss ? std::min(_initCurHP, MaxHP()) : MaxHP();
}

int64_t Monster::GetStat(GameData::StatType type, const GameData::MonsterInfoSpec &monster, uint32_t level, int32_t constValue)
{
	const auto grown = [&](int32_t base, float mod) { return CalcStat(base, mod, level, constValue); };
	switch(type) {
	case GameData::ST_MaxHP:
		return grown(monster.MaxHP(), monster.MaxHPMod());
	// Attack speed does not grow with the level, and the overload with a strength leaves it
	// unscaled too. A stat not listed here is 0.
	case GameData::ST_AttackSpeed:
		return monster.AttackSpeed();
	case GameData::ST_AttackPower:
		return grown(monster.AttackPower(), monster.AttackPowerMod());
	case GameData::ST_Defence:
		return grown(monster.Defence(), monster.DefenceMod());
	case GameData::ST_Hit:
		return grown(monster.Hit(), monster.HitMod());
	case GameData::ST_Evasion:
		return grown(monster.Evasion(), monster.EvaisionMod());
	case GameData::ST_Crit:
		return grown(monster.Crit(), monster.CritMod());
	case GameData::ST_Resilience:
		return grown(monster.Resilience(), monster.ResilienceMod());
	default:
		return 0;
	}
}

int64_t Monster::GetStat(GameData::StatType type, const GameData::MonsterInfoSpec &monster, uint32_t level, int32_t constValue,
                         float strength)
{
	const int64_t value = GetStat(type, monster, level, constValue);
	// The scaled value is cut to a whole number: 101 at strength 1.5 gives 151.
	return type == GameData::ST_AttackSpeed ? value : TruncToInt64(strength * float(value));
}

void Monster::OnUpdateCurHP(int64_t curHP)
{
	if(ObjectId.Class() == ObjectClass::MonsterWorldBoss)
		ResetHP(curHP);
}

uint64_t Monster::GroupUid() const
{
	// Needs a loaded monster, unlike Name, which returns an empty string before loading.
	return Spec->GroupUid();
}

std::string Monster::Name() const
{
	return Spec ? Spec->name() : std::string();
}

float Monster::MoveSpeed() const
{
	return ObjectId.Class() == ObjectClass::MonsterTest ? 0 : IsBoss() ? 1 : 2;
}

void Monster::AddInstantSkill(std::shared_ptr<Skill> skill, int32_t startSec, bool isInstant)
{
	// Takes care of the null that Skill::Create may return for an unknown uid, so Load need not
	// check it.
	if(!skill || !skill->IsUsable())
		return;
	skill->ResetManaCost();
	InstantSkills.push_back({std::move(skill), startSec, isInstant});
}

std::shared_ptr<Skill> Monster::GetNextActiveSkill()
{
	// Passing false accepts a due skill of either kind, so a timed skill comes before the normal
	// choice.
	std::shared_ptr<Skill> due = GetInstantSkill(false);
	return due ? due : Unit::GetNextActiveSkill();
}

std::shared_ptr<Skill> Monster::GetInstantSkill(bool isInstant)
{
	for(auto one = InstantSkills.begin(); one != InstantSkills.end(); ++one) {
		// Start times are in seconds and the combat tick is in milliseconds: 60 is due from tick
		// 60000 on.
		if(int64_t(one->StartSec) * 1000 > int64_t(Dungeon.CurCombatTick()))
			continue;
		// The first due skill holds its place: if it is not instant, a caller that wants an
		// instant one gets nothing, even when one is due behind it.
		if(isInstant && !one->IsInstant)
			return nullptr;
		// Taken out of the list, so each entry is used once.
		std::shared_ptr<Skill> skill = std::move(one->Skill);
		InstantSkills.erase(one);
		return skill;
	}
	return nullptr;
}

void Monster::OnEnterCombat(CombatLogNode &logNode)
{
	Unit::OnEnterCombat(logNode);
	// Set after the base call, so that these bosses enter the fight with their preset hit points
	// whatever that call left.
	if(ObjectId.Class() == ObjectClass::MonsterRift || ObjectId.Class() == ObjectClass::MonsterWorldBoss)
		CurHP = _initCurHP;
}

bool Monster::OnDeadCompletely(const EventParam &param, CombatLogNode &logNode)
{
	if(ObjectId.Class() != ObjectClass::MonsterTest)
		return Unit::OnDeadCompletely(param, logNode);
	// The test monster is left with 1 hit point, so it can go on being hit.
	CurHP = 1;
	return false;
}

void Monster::OnBeingHit(const EventParam &param, CombatLogNode &logNode)
{
	if(ObjectId.Class() != ObjectClass::MonsterTutorial)
		return;
	const bool isTroll = Uid == "tutorial.troll.1"_uid;
	if(!isTroll && Uid != "tutorial.goblin.1"_uid)
		return;
	const bool isSkill =
	    param.Comp && param.Comp->Actor.ActorType == SkillActorType::Skill && param.Comp->Actor.SkillType != SkillType::Attack;
	// A basic attack never triggers this rule. For the goblin any caster's skill will do, but the
	// troll needs a mage's.
	if(!isSkill || (isTroll && (!param.Caster || param.Caster->ClassType != GameData::CT_Mage)))
		return;
	// The hit's damage becomes the whole of the remaining hit points. Nodes of another kind are
	// left alone.
	if(auto *hit = logNode.As<DamageSkillCompLogNode>())
		hit->Damage = float(CurHP);
}

const GameData::ArtModelInfoSpec *Monster::GetModelSpec(uint64_t uid)
{
	const auto *spec = GameDataManager::GetData<GameData::MonsterInfoSpec>(uid);
	return spec && spec->ModelUid() ? GameDataManager::GetData<GameData::ArtModelInfoSpec>(spec->ModelUid()) : nullptr;
}

std::string Monster::GetModelName(uint64_t uid)
{
	const auto *model = GetModelSpec(uid);
	return model ? model->ModelName() : std::string();
}

float Monster::GetAttributeModifier(GameData::DungeonCriteriaType dungeonType, uint64_t stageUid, uint32_t grade)
{
	// A missing record is logged and counts as 1, which leaves the attribute powers unchanged.
	const auto logError = [](std::string_view format, const auto &arg) {
		TavroCombatLog::LogError(CombatLogCategory::Dungeon, format, arg);
		return 1.0f;
	};
	// A labyrinth is looked up by its stage, a rift or chapter by its grade, as in "rift_grade.3".
	// The table holds the part to add, so 0.3 becomes 1.3. Other dungeons use 1 without a lookup.
	if(dungeonType == GameData::DCT_Labyrinth) {
		const auto *stage = GameDataManager::GetData<GameData::InstanceLabyrinthInfoSpec>(stageUid);
		return stage ? 1 + stage->AttributeModifier() : logError("Invalid stage uid : {0}", stageUid);
	}
	if(dungeonType != GameData::DCT_Rift && dungeonType != GameData::DCT_Chapter)
		return 1;
	const bool isRift = dungeonType == GameData::DCT_Rift;
	const std::string key = (isRift ? "rift_grade." : "instance_grade.") + std::to_string(grade);
	const auto *spec = GameDataManager::GetData<GameData::InstanceGradeInfoSpec>(Key(key));
	return spec ? 1 + spec->AttributeModifier()
	            : logError(isRift ? "Invalid rift grade uid : {0}" : "Invalid grade uid : {0}", key);
}

} // namespace Tavro
