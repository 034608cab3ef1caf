/*
 * Holds what fighters have in common: loading stats and skills, choosing and starting actions,
 * mana, and the course of a fight. In a tick the running action advances first, then the state
 * machine, which calls DoAction when the unit may act, and last the continuous effects. DoAction
 * prefers an instant skill, then the current rotation skill at full mana, then the basic attack.
 * Starting a skill empties the mana and moves the rotation on. OnEnterCombat resets HP, mana and
 * rotation for a new fight, so stats and skills must be loaded by then.
 */
#include "GameLogic/Units/Unit.h"

#include "GameDataManager/Tables/GameDataManager.h"
#include "GameLogic/Dungeons/Dungeon.h"
#include "Utils/TavroCombatLog.h"
#include "Utils/TavroException.h"
#include "Utils/TavroLog.h"

namespace Tavro {

Unit::Unit(Tavro::Dungeon &dungeon, ObjectClass type) : Dungeon(dungeon), ObjectId(ObjectManager::GetId(type)), FSM(*this) {}

Unit::~Unit()
{
	ReleaseEffects(ContinuousList);
	ReleaseEffects(_tempList);
	ReleaseEffects(RelicPreContinuousList);
	ReleaseEffects(RelicPostContinuousList);
}

void Unit::RefuseReload() const
{
	// FinishLoading sets this flag, so a load that failed before that point may be tried again.
	if(_isLoaded)
		throw TavroException("Already loaded object {0}", ObjectId.Text());
}

bool Unit::LoadBaseStats(std::string_view levelPrefix, uint32_t level, int64_t critDmg)
{
	const auto *spec = GameDataManager::GetData<GameData::LevelInfoSpec>(UidOf(levelPrefix, ".", level));
	if(!spec)
		return false;
	// The order must match the numbering of StatMap, where slot 0 is left out: maximum HP goes to
	// 1, critical damage to 9.
	const int64_t stats[] = {spec->MaxHP(),   spec->AttackSpeed(), spec->AttackPower(), spec->defence(), spec->hit(),
	                         spec->evasion(), spec->crit(),        spec->resilience(),  critDmg};
	for(size_t i = 0; i < std::size(stats); ++i)
		StatMap[i + 1].SetOrig(stats[i]);
	return true;
}

bool Unit::LoadAttack(uint64_t skillUid)
{
	std::shared_ptr<Skill> skill = Skill::Create(skillUid, *this);
	if(!skill || skill->Def.Type != SkillType::Attack)
		return false;
	Attack = std::move(skill);
	return true;
}

void Unit::FinishLoading(uint64_t uid)
{
	Uid = uid;
	_isLoaded = true;
	// MaxHP needs the base stats, so they must be loaded before this call.
	CurHP = MaxHP();
	InitialPosition = Position = {};
}

void Unit::InitStartPosition(const TavroPosition &pos)
{
	InitialPosition.SetPos(pos.X, pos.Y);
	Position = pos;
}

void Unit::ResetPosition(const TavroPosition &initial, const TavroPosition &current, const TavroPosition &arrival)
{
	InitialPosition = initial;
	Position = current;
	ArrivalPosition = arrival;
}

// Skills

void Unit::AddSkill(std::shared_ptr<Skill> skill)
{
	if(!skill || skill->Def.Type == SkillType::Attack || skill->Def.Type == SkillType::External)
		return;
	(skill->IsPassive() ? PassiveSkills : ActiveSkills).push_back(std::move(skill));
}

Skill *Unit::GetSkill(const Tavro::ObjectId &skillId) const
{
	for(const auto &skill : ActiveSkills)
		if(skill->ObjectId == skillId)
			return skill.get();
	return nullptr;
}

std::optional<TargetList> Unit::GetAvailableTarget(const Tavro::ObjectId &skillId) const
{
	// An empty list says that the active skill exists; no list says that it doesn't.
	return GetSkill(skillId) ? std::optional(TargetList()) : std::nullopt;
}

void Unit::AddTarget(ActivateTargetState state, Unit &unit, TargetList &list)
{
	if(state == (unit.IsLive() ? ActivateTargetState::Alive : ActivateTargetState::Dead))
		list.push_back(&unit);
}

void Unit::AddAttributePower(const Skill &skill, CombatLogCategory category)
{
	const auto &powers = Dungeon.Defs().Config().SkillGradePower;
	// A grade outside the table counts as one without power: it is logged and adds nothing.
	const auto power = size_t(skill.Def.Grade) < powers.size() ? powers[skill.Def.Grade] : std::nullopt;
	if(!power)
		TavroCombatLog::LogError(category, "invalid grade sheet {0}", Uid);
	else if(skill.Def.Attribute != GameData::SAT_None)
		AttributePowerMap[skill.Def.Attribute] += *power;
}

std::shared_ptr<Skill> Unit::GetNextActiveSkill()
{
	if(ActiveSkills.empty())
		return nullptr;
	// Goes round the list: with three skills 0, 1, 2 and 0 again. An index at or past the end also
	// leads to 0.
	CurSkillIndex = size_t(CurSkillIndex + 1) < ActiveSkills.size() ? CurSkillIndex + 1 : 0;
	return ActiveSkills[CurSkillIndex];
}

std::shared_ptr<Skill> Unit::GetInstantSkill(bool)
{
	return nullptr;
}

SkillActionLogNode *Unit::DoAction(Unit &target, CombatLogNode &at)
{
	// An instant skill waits for neither mana nor the end of crowd control. If it can't start,
	// this call does nothing else and doesn't fall back to the attack.
	if(auto instant = GetInstantSkill(true)) {
		CurActiveSkill = instant;
		return DoSkill(std::move(instant), target, at);
	}
	if(!Attack) {
		TavroCombatLog::LogError(CombatLogCategory::Unit, "invalid attack instance");
		TavroLog::Assert(false);
		return nullptr;
	}
	// Crowd control holds back the skill but not the attack below, which also steps in when the
	// skill doesn't start.
	if(CurActiveSkill && CurMana >= MaxMana && MezState == MezType::None)
		if(SkillActionLogNode *node = DoSkill(CurActiveSkill, target, at))
			return node;
	return DoAttack(target, at);
}

SkillActionLogNode *Unit::DoAttack(Unit &target, CombatLogNode &at)
{
	CurAction = Attack;
	SkillActionLogNode *node = Attack->DoSkill(&target, at);
	if(!node)
		CurAction = nullptr;
	return node;
}

bool Unit::MayUseSkill() const
{
	// Summoned units are exempt from the pause target's limit. The limit covers skills only, as
	// DoAttack doesn't ask for it.
	if(Summoner)
		return true;
	switch(Dungeon.GetPauseTargetType()) {
	case PauseTargetType::PauseTarget_Knight:
		return ClassType == GameData::CT_Warrior;
	case PauseTargetType::PauseTarget_Rogue:
		return ClassType == GameData::CT_Rogue;
	case PauseTargetType::PauseTarget_Mage:
		return ClassType == GameData::CT_Mage;
	case PauseTargetType::PauseTarget_Druid:
		return ClassType == GameData::CT_Druid;
	case PauseTargetType::PauseTarget_Player:
		return CombatSideType == CombatSideType::Player;
	case PauseTargetType::PauseTarget_Monster:
		return CombatSideType == CombatSideType::Enemy;
	default:
		return true;
	}
}

SkillActionLogNode *Unit::DoSkill(std::shared_ptr<Skill> skill, Unit &target, CombatLogNode &at)
{
	if(!MayUseSkill())
		return nullptr;
	CurAction = skill;
	SkillActionLogNode *node = skill->DoSkill(&target, at);
	if(!node) {
		TavroCombatLog::LogError(CombatLogCategory::Unit, "DoSkill is failed. {0} ", skill->Name());
		CurAction = nullptr;
		return nullptr;
	}
	// OnSkillStart replaces CurActiveSkill, so the function's own pointer in `skill` is the one to
	// use from here on.
	OnSkillStart(*skill, *node);
	const EventParam param = {CombatEventCategory::Action, this, this, &target, &skill->Actor};
	if(skill->IsCasting()) {
		node->ApplyCasting(skill->Def.CastingTime);
		OnEvent(CombatEventType::OnCastingStart, param, *node);
	}
	else if(skill->IsChanneling()) {
		node->ApplyChanneling(skill->Def.CastingTime);
		OnEvent(CombatEventType::OnChannelingStart, param, *node);
	}
	return node;
}

void Unit::OnSkillStart(Skill &, CombatLogNode &)
{
	if(!IsLive())
		return;
	CurMana = 0;
	CurActiveSkill = GetNextActiveSkill();
	// A boss may have timed skills only, and no rotation.
	if(const int32_t cost = CurActiveSkill ? CurActiveSkill->GetManaCost() : 0; cost > 0)
		MaxMana = cost + _maxManaDiff;
	// The difference applies once. A cost of 100 with a difference of -20 gives 80; with -120 the
	// sum is negative and becomes 0, so the skill needs no mana.
	MaxMana = std::max(MaxMana, 0);
	_maxManaDiff = 0;
}

void Unit::OnSkill(Skill &, CombatLogNode &logNode)
{
	if(!IsLive())
		return;
	_isUpdatedEffect = true;
	// Mana set aside for the next skill comes in after OnSkillStart has emptied the bar, and the
	// exchange makes sure that it counts once.
	CurMana += std::exchange(_restoreNextMana, 0);
	Dungeon.OnAction(logNode);
}

void Unit::OnAttack(Skill &, CombatLogNode &logNode)
{
	if(!IsLive())
		return;
	_isUpdatedEffect = true;
	Dungeon.OnAction(logNode);
}

bool Unit::OnCancelCasting(CombatLogNode &logNode)
{
	const std::shared_ptr<Skill> action = CurAction;
	if(!action || !action->OnCancelCasting(logNode))
		return false;
	// A cancelled cast counts as a used skill: it brings in the mana set aside, and the dungeon
	// hears of it.
	OnSkill(*action, logNode);
	return true;
}

// Mana

void Unit::AddMana(int32_t count, CombatLogNode &logNode)
{
	if(count <= 0 || !CurActiveSkill)
		return;
	CurMana = std::min(MaxMana, CurMana + count);
	logNode.AddChild(MakeCompNode<AddManaSkillCompLogNode>(logNode, *this, this, nullptr));
}

int32_t Unit::ApplyMana(int32_t mana)
{
	if(!mana || !CurActiveSkill)
		return 0;
	const int32_t before = CurMana;
	// The result is the real change, not the request: at 90 of 100, adding 30 returns 10 and
	// taking 120 returns -90.
	CurMana = std::max(std::min(CurMana + mana, MaxMana), 0);
	return CurMana - before;
}

// The fight's course

void Unit::OnExploration(DungeonLogNode &step)
{
	FSM.Trigger(UnitTrigger::OnExploration, step.Make<ExplorationLogNode>());
}

void Unit::OnEnterCombat(CombatLogNode &logNode)
{
	const int32_t skillIndex = CurSkillIndex;
	OnUpdateStat(logNode);
	CurHP = MaxHP();
	// The next skill is the first.
	CurSkillIndex = int32_t(ActiveSkills.size());
	CurActiveSkill = GetNextActiveSkill();
	if(CurActiveSkill)
		MaxMana = CurActiveSkill->GetManaCost();
	CurSkillIndex = 0;
	CurMana = 0;
	OnEnterCombatForSkill(logNode);
	FSM.Trigger(UnitTrigger::OnEnterCombat, logNode);

	const auto *tutorial = Dungeon.CurStage() && !Summoner ? Dungeon.CurStage()->TutorialSpec : nullptr;
	if(!tutorial)
		return;
	if(tutorial->IsNextSkill() && CombatSideType == CombatSideType::Player) {
		// GetNextActiveSkill steps forward, so the saved index goes back by one: 2 becomes 1 and
		// then 2 again. A saved 0 stays 0 and leads to 1 if there is a second skill.
		CurSkillIndex = std::max(skillIndex - 1, 0);
		CurActiveSkill = GetNextActiveSkill();
		if(CurActiveSkill)
			MaxMana = CurActiveSkill->GetManaCost();
	}
	// Must follow the choice of the skill, which sets MaxMana.
	if(tutorial->IsManaMax())
		ResetMana(MaxMana);
}

void Unit::OnEnterCombatForSkill(CombatLogNode &logNode)
{
	ActivatePassives(PassiveSkills, logNode);
}

void Unit::ActivatePassives(const std::vector<std::shared_ptr<Skill>> &skills, CombatLogNode &logNode)
{
	const EventParam param = EventParam::OfUnit(*this);
	for(const auto &skill : skills)
		skill->OnEvent(CombatEventType::OnEnterCombat, param, logNode);
}

void Unit::Tick(uint64_t deltaTime, TickLogNode &tick)
{
	if(CurAction)
		CurAction->Tick(deltaTime, tick);
	FSM.Tick(deltaTime, tick);
	// Cleared only after the state machine has seen the finished action, its sign to leave
	// Actioning.
	if(CurAction && CurAction->IsActioned())
		CurAction = nullptr;
	TickEffects(deltaTime, tick);
}

void Unit::TickEffects(uint64_t deltaTime, TickLogNode &tick)
{
	const size_t count = ContinuousList.size();
	for(size_t i = 0; i < count; ++i) {
		SkillEffectInst &effect = *ContinuousList[i];
		effect.Tick(deltaTime, tick);
		// An ended effect is only flagged, since removing it here would change the list under the
		// loop.
		if(!effect.IsLive())
			_isUpdatedEffect = true;
		if(ContinuousList.size() != count) {
			TavroCombatLog::LogError(CombatLogCategory::Unit, "[Combat] Continuous List was changed.");
			break;
		}
	}
	OnUpdateEffect(tick);
}

void Unit::OnFinishStage(CombatLogNode &logNode)
{
	// Leads a unit on the player's side to Idle, where ResetUnitStatus runs, and others to
	// Destroyed.
	FSM.Trigger(UnitTrigger::OnFinishCombat, logNode);
}

void Unit::OnFinishCombat(CombatLogNode &logNode)
{
	if(IsCasting() || IsChanneling())
		OnCancelCasting(logNode);
}

void Unit::ResetUnitStatus()
{
	// Runs when the state machine enters Idle, so a dead unit on the player's side gets its HP
	// back once OnFinishStage is called.
	CurHP = MaxHP();
	CurBarrier = 0;
	CurMana = 0;
	MezState = MezType::None;
	ReleaseEffects(ContinuousList);
	// Effects that the last hit left pending must not enter the next fight.
	ReleaseEffects(_tempList);
}

} // namespace Tavro
