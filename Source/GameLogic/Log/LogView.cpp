#include "GameLogic/Log/SkillLogNodes.h"

#include "GameDataManager/Tables/GameDataManager.h"
#include "GameDataManager/Tables/TextDataManager.h"
#include "GameLogic/GameDataBridge.h"
#include "GameLogic/Log/SkillResult.h"
#include "Utils/TavroEnum.h"
#include "Utils/TavroException.h"
#include "Utils/TavroUtil.h"

#include <algorithm>

using namespace Tavro::GameData;

namespace Tavro {

namespace {

template <class Spec> std::string NameOf(uint64_t uid)
{
	const Spec *spec = GameDataManager::GetData<Spec>(uid);
	return spec ? spec->name() : std::string();
}

/// Makes the row for one node, with names from the snapshot of its step.
class RowMaker {
public:
	RowMaker(const CombatLogNode &node, const IGameDataBridge &bridge) : _node(node), _bridge(bridge) {}

	CombatLogType Type = CombatLogType::None;
	/// None for a node without a row.
	std::optional<std::string> Message;

	void GetLogInner()
	{
		using Node = CombatLogNodeType;
		if(const auto *passive = _node.As<PassiveSkillCompLogNode>()) {
			if(const std::string name = passive->GetPassiveName(); !name.empty())
				Row(CombatLogType::PassiveSkillComp, *passive, InvalidAction, "{0} {1} is ACTIVE to {2}", name, Target);
			return;
		}
		switch(_node.GetClassType()) {
		case Node::SkillAction:
		case Node::SkillActionCancelCasting: {
			const auto &action = *_node.As<SkillActionLogNode>();
			const auto type = action.SkillType == SkillType::Attack ? CombatLogType::Attack : CombatLogType::SkillActive;
			const std::string skill = SkillName(action.SkillUid, InvalidAction);
			if(type == CombatLogType::Attack)
				Row(type, action, InvalidAction, "{0} Attack to {1}", Target);
			else if(action.CastingTime)
				Row(type, action, InvalidAction, "{0} DoSkill Casting to {1} ({2}) : Mana({3}), CastingTime({4})", Target, skill,
				    action.ManaCost, action.CastingTime);
			else
				Row(type, action, InvalidAction, "{0} DoSkill to {1} ({2}) : Mana({3})", Target, skill, action.ManaCost);
			break;
		}
		case Node::SkillInvokeAction:
		case Node::SkillActionCompleteCasting: {
			const auto &action = *_node.As<SkillActionLogNode>();
			if(action.SkillType != SkillType::Casting && action.SkillType != SkillType::Channeling)
				break;
			const std::string skill = SkillName(action.SkillUid, InvalidAction);
			if(_node.GetClassType() == Node::SkillInvokeAction)
				Row(CombatLogType::SkillActive, action, InvalidAction, "{0} Invoked {1} ({2}-{3}) : Mana({4}), CastingTime({5})",
				    Target, action.ResultType, skill, action.ManaCost, action.CastingTime);
			else
				Row(CombatLogType::SkillActive, action, InvalidAction,
				    "{0} Casting Complete {1} ({2}) : Mana({3}), CastingTime({4})", Target, skill, action.ManaCost,
				    action.CastingTime);
			break;
		}
		case Node::SkillActionChannelingTick: {
			const auto &tick = *_node.As<ChannelingTickLogNode>();
			if(tick.SkillType == SkillType::Channeling && HasSkill(tick.SkillUid))
				Row(CombatLogType::SkillActive, tick, nullptr, "{0} Channeling to {1} ({2}) : Time({3}/{4})", Target,
				    SkillName(tick.SkillUid), tick.CurChennelingTick, tick.MaxChennelingTick);
			break;
		}
		case Node::RelicSkillAction: {
			const auto &relic = *_node.As<RelicActionLogNode>();
			if(HasSkill(relic.RelicSkillUid))
				Row(CombatLogType::SkillActive, relic, nullptr, "{0} Use(Relic) to {1} ({2}))", Target,
				    SkillName(relic.RelicSkillUid));
			break;
		}
		case Node::SkillEvent: {
			const auto &event = *_node.As<SkillEventLogNode>();
			if(const auto owner = UnitName(event.OwnerId))
				Put(CombatLogType::SkillActive, "{0} OnEvent({1})", *owner, event.EventType);
			break;
		}
		case Node::SkillPassive: {
			const auto &passive = *_node.As<SkillPassiveLogNode>();
			if(const auto caster = UnitName(passive.CasterId); caster && HasSkill(passive.PassiveSkillUid))
				Put(CombatLogType::SkillPassive, "{0} SkillPassive OnActive ({1})", *caster, SkillName(passive.PassiveSkillUid));
			break;
		}
		case Node::Damage: {
			const auto &damage = *_node.As<DamageSkillCompLogNode>();
			if(damage.IsImmune)
				Row(CombatLogType::ActiveSkillComp, damage, InvalidAction, "{0} Damage Immune to {1}", Target);
			else
				Row(CombatLogType::ActiveSkillComp, damage, InvalidAction, "{0} Damage {1} to {2}", damage.FinalDamage(), Target);
			break;
		}
		case Node::Heal: {
			const auto &heal = *_node.As<HealSkillCompLogNode>();
			Row(CombatLogType::ActiveSkillComp, heal, InvalidAction, "{0} Heal {1} to {2}", heal.FinalHeal(), Target);
			break;
		}
		case Node::Dispel: {
			const auto &dispel = *_node.As<DispelSkillCompLogNode>();
			Row(CombatLogType::ActiveSkillComp, dispel, InvalidDispel, "{0} Dispel Count({1}) to {2}", dispel.Result, Target);
			break;
		}
		case Node::AbsorbContinuous: {
			const auto &absorb = *_node.As<AbsorbContinuousSkillCompLogNode>();
			Row(CombatLogType::ActiveSkillComp, absorb, InvalidDispel, "{0} Absorb Count({1}) to {2}", absorb.Result, Target);
			break;
		}
		case Node::Interrupt:
			Row(CombatLogType::SkillActive, *_node.As<InterruptSkillCompLogNode>(), "invalid cancel casting log node",
			    "{0} Casting Canceled {1} ", Target);
			break;
		case Node::RestoreMana: {
			const auto &mana = *_node.As<RestoreManaSkillCompLogNode>();
			Mana(mana, "RestoreMana", mana.Result, mana.RestoreCount);
			break;
		}
		case Node::ConsumeMana: {
			const auto &mana = *_node.As<ConsumeManaSkillCompLogNode>();
			Mana(mana, "ConsumeMana", mana.Result, mana.ConsumeCount);
			break;
		}
		case Node::RestoreNextMana: {
			const auto &mana = *_node.As<RestoreNextManaSkillCompLogNode>();
			Mana(mana, "RestoreNextMana", mana.Result, mana.RestoreCount);
			break;
		}
		case Node::DecreaseManaCost: {
			const auto &mana = *_node.As<DecreaseManaCostSkillCompLogNode>();
			Mana(mana, "DecreaseManaCost", mana.Result, mana.DecreaseCount);
			break;
		}
		case Node::AbsorbMana: {
			const auto &mana = *_node.As<AbsorbManaSkillCompLogNode>();
			Row(CombatLogType::ActiveSkillComp, mana, InvalidAction, "{0} Absorbe({1}->{2}/{3}) to {4}", mana.TargetResult,
			    mana.OwnerResult, mana.AbsorbCount, Target);
			break;
		}
		case Node::AddContinuous: {
			const auto &add = *_node.As<AddContinuousLogNode>();
			Row(CombatLogType::ContinuousSkillComp, add, InvalidAction,
			    add.IsImmune ? "{0} {1} Immune to {2}" : "{0} AddContinuous {1} to {2}",
			    NameOf<SkillContinuousInfoSpec>(add.SkillCompUid), Target);
			break;
		}
		case Node::RemoveContinuous: {
			const auto &removed = *_node.As<RemoveContinuousLogNode>();
			Row(CombatLogType::ContinuousSkillComp, removed, InvalidAction, "{0} RemoveContinuous {1} to {2}",
			    NameOf<SkillContinuousInfoSpec>(removed.SkillCompUid), Target);
			break;
		}
		case Node::ChangeContinuousDuration: {
			const auto &change = *_node.As<ChangeContinuousDurationLogNode>();
			Row(CombatLogType::ActiveSkillComp, change, InvalidAction, "{0} ChangeDuration {1}({2}) to {3}",
			    change.ChangedDuration, change.ChangedContinuousIds.size(), Target);
			break;
		}
		default:
			break;
		}
	}

private:
	static constexpr const char *InvalidAction = "invalid action log node", *InvalidDispel = "invalid dispel skillcomp log node";
	/// A placeholder argument for the name of the node's target.
	struct TargetName {};
	static constexpr TargetName Target{};

	std::optional<std::string> UnitName(const ObjectId &id) const
	{
		const DungeonLogNode *step = _node.DungeonLogNode;
		const SharedUnit *unit = step && step->SharedInstance ? step->SharedInstance->GetUnit(id) : nullptr;
		return unit ? std::optional(unit->GetName(_bridge)) : std::nullopt;
	}
	bool HasSkill(uint64_t uid) const { return _bridge.GetSpec<SkillInfoSpec>(uid); }
	std::string SkillName(uint64_t uid, const char *ifMissing = nullptr) const
	{
		const SkillInfoSpec *spec = _bridge.GetSpec<SkillInfoSpec>(uid);
		if(!spec && ifMissing)
			throw TavroException(ifMissing);
		return spec ? spec->name() : std::string();
	}

	void Put(CombatLogType type, std::string_view format, const auto &...args)
	{
		Type = type;
		Message = TavroString::Format(format, args...);
	}
	/// A row about a caster, whose name is {0}, and a target. When one is unknown there is no row, or an exception with the
	/// message `ifMissing`.
	void Row(CombatLogType type, const SkillActorLogNode &actor, const char *ifMissing, std::string_view format,
	         const auto &...args)
	{
		const auto caster = UnitName(actor.CasterId), target = UnitName(actor.TargetId);
		if(!caster || !target) {
			if(ifMissing)
				throw TavroException(ifMissing);
			return;
		}
		const auto value = [&target](const auto &arg) -> decltype(auto) {
			if constexpr(std::is_same_v<std::decay_t<decltype(arg)>, TargetName>)
				return (*target);
			else
				return (arg);
		};
		Put(type, format, *caster, value(args)...);
	}
	void Mana(const SkillActorLogNode &node, std::string_view name, int32_t result, uint32_t asked)
	{
		Row(CombatLogType::ActiveSkillComp, node, InvalidAction, "{0} {1}({2}/{3}) to {4}", name, result, asked, Target);
	}

	const CombatLogNode &_node;
	const IGameDataBridge &_bridge;
};

} // namespace

std::vector<CombatLogData> CombatLogNode::GetLogs(const IGameDataBridge &bridge, int32_t &index) const
{
	std::vector<CombatLogData> rows;
	GetLog(bridge, index, rows);
	return rows;
}

void CombatLogNode::GetLog(const IGameDataBridge &bridge, int32_t &index, std::vector<CombatLogData> &rows) const
{
	RowMaker row(*this, bridge);
	row.GetLogInner();
	const auto *action = As<SkillActionLogNode>();
	if(row.Message)
		rows.push_back({CurTick, std::move(*row.Message), index++, 0, action ? action->CasterId : ObjectId(), this, row.Type});
	for(const CombatLogNode *child : Childs)
		child->GetLog(bridge, index, rows);
	if(action && action->RelicLogNode)
		action->RelicLogNode->GetLog(bridge, index, rows);
}

std::string SkillActorLogNode::GetName() const
{
	if(const auto *event = As<SkillEventLogNode>())
		return TavroString::Format("{0}({1})", event->OwnerName, event->EventType);
	if(const auto *relic = As<RelicActionLogNode>())
		return NameOf<SkillInfoSpec>(relic->RelicSkillUid);
	if(const auto *passive = As<SkillPassiveLogNode>())
		return NameOf<SkillPassiveInfoSpec>(passive->PassiveSkillUid);
	if(const auto *comp = As<SkillCompLogNode>()) {
		std::string name = NameOf<SkillActiveInfoSpec>(comp->SkillCompUid);
		if(name.empty())
			name = NameOf<SkillContinuousInfoSpec>(comp->SkillCompUid);
		return name.empty() ? NameOf<SkillPassiveInfoSpec>(comp->SkillCompUid) : name;
	}
	return NameOf<SkillInfoSpec>(SkillUid);
}

SkillAttributeType SkillActionLogNode::SkillAttribute() const
{
	const SkillInfoSpec *spec = GameDataManager::GetData<SkillInfoSpec>(SkillUid);
	return spec ? spec->SkillAttribute() : SAT_None;
}

std::string SkillActionLogNode::PlayableDirectorName() const
{
	const SkillInfoSpec *spec = GameDataManager::GetData<SkillInfoSpec>(SkillUid);
	return spec ? spec->PlayableDirectorName() : std::string();
}

std::string PassiveSkillCompLogNode::GetPassiveName() const
{
	switch(GetClassType()) {
	case CombatLogNodeType::MezPassive:
		return TavroString::Format("Mez({0})", As<MezPassiveSkillCompLogNode>()->MezType);
	case CombatLogNodeType::BarrierPassive:
		return TavroString::Format("Barrier({0})", As<BarrierPassiveSkillCompLogNode>()->MaxAmount);
	case CombatLogNodeType::SaveFromDeath:
		return TavroString::Format("SaveFromDeath({0})", As<SaveFromDeathPassiveSkillCompLogNode>()->CurHP);
	case CombatLogNodeType::TransferDamage: {
		const auto &transfer = *As<TransferDamagePassiveSkillCompLogNode>();
		return TavroString::Format("TransferDamage({0}/{1})", transfer.TransferDamge, transfer.TotalDamage);
	}
	case CombatLogNodeType::ConvertToTrueDamage:
		return "ConvertToTrueDamge";
	case CombatLogNodeType::Vampiric:
		return "Vampiric";
	case CombatLogNodeType::ReflectDamage:
		return "ReflectDamage";
	default:
		return {};
	}
}

// Floating texts

SctMessageInfo::SctMessageInfo(Tavro::SctMessageType type, bool isMiss, bool isImmune, std::string_view mainMessage,
                               std::string_view subMessage)
    : SctMessageType(isImmune ? SctMessageType::Immune
                     : isMiss ? SctMessageType::Miss
                              : type)
{
	if(isImmune || isMiss)
		mainMessage = subMessage = {};
	MainMessage = mainMessage.empty() ? GetMainMessage(SctMessageType) : std::string(mainMessage);
	MainMessage += subMessage;
}

SctMessageInfo::SctMessageInfo(MezType mezType)
{
	switch(mezType) {
	case MezType::Silence:
		SctMessageType = SctMessageType::Silence;
		break;
	case MezType::Sleep:
		SctMessageType = SctMessageType::Sleep;
		break;
	case MezType::Stun:
		SctMessageType = SctMessageType::Stun;
		break;
	case MezType::Fortify:
		SctMessageType = SctMessageType::Fortify;
		break;
	case MezType::Exausted:
		SctMessageType = SctMessageType::Exausted;
		break;
	default:
		SctMessageType = SctMessageType::Info;
	}
	MainMessage = GetMainMessage(SctMessageType);
}

std::string SctMessageInfo::GetMainMessage(Tavro::SctMessageType type)
{
	const std::string name = NamesOf<Tavro::SctMessageType>().NameOf(int(type));
	return TextDataManager::GetText("lang.sct.text." + name + ".name", name);
}

std::string SctMessageInfo::ToString() const
{
	return TavroString::Format("Sct : {0}, {1}", SctMessageType, MainMessage);
}

Tavro::SctMessageInfo SkillCompLogNode::SctMessageInfo() const
{
	const auto amount = [](const char *sign, uint64_t value) { return sign + TavroUtil::GetNumberText(value, true, false, 0); };
	if(const auto *damage = As<DamageSkillCompLogNode>())
		return {damage->IsCritical ? SctMessageType::DamageCritical : SctMessageType::Damage, damage->IsMiss, IsImmune,
		        amount("-", damage->FinalDamage())};
	if(const auto *heal = As<HealSkillCompLogNode>())
		return {heal->IsCritical ? SctMessageType::HealCritical : SctMessageType::Heal, heal->IsMiss, IsImmune,
		        amount("+", heal->FinalHeal())};
	if(As<InterruptSkillCompLogNode>())
		return {SctMessageType::Interrupt, false, false, {}};
	if(const auto *mez = As<MezPassiveSkillCompLogNode>())
		return Tavro::SctMessageInfo(mez->MezType);
	if(const auto *absorb = As<AbsorbDamageLogNode>())
		return {SctMessageType::Absorb, false, IsImmune, {}, TavroString::Format("({0})", absorb->AbsorbAmount)};
	return {};
}

SkillCompResultType SkillCompLogNode::GetLogType() const
{
	if(As<DamageSkillCompLogNode>())
		return SkillCompResultType::Deal;
	if(As<HealSkillCompLogNode>())
		return SkillCompResultType::Heal;
	if(const auto *add = As<AddContinuousLogNode>())
		return add->BenefitType == ContinuousBenefitType::Buff ? SkillCompResultType::Buff : SkillCompResultType::Debuff;
	return SkillCompResultType::None;
}

// The summary of one use of a skill

std::vector<SkillCompResultStruct> SkillInvokeActionLogNode::GetSkillResultStruct() const
{
	struct Sum {
		uint32_t Count = 0;
		uint64_t Total = 0;
	};
	Sum damage, heal;
	/// How often each effect was applied, in the order in which they were first.
	std::vector<std::pair<uint64_t, uint32_t>> buffs, debuffs;
	for(const CombatLogNode *child : Childs) {
		if(const auto *hit = child->As<DamageSkillCompLogNode>()) {
			++damage.Count;
			damage.Total += hit->FinalDamage();
		}
		else if(const auto *healing = child->As<HealSkillCompLogNode>()) {
			++heal.Count;
			heal.Total += healing->FinalHeal();
		}
		else if(const auto *add = child->As<AddContinuousLogNode>()) {
			auto &effects = add->GetLogType() == SkillCompResultType::Buff ? buffs : debuffs;
			auto known =
			    std::find_if(effects.begin(), effects.end(), [add](const auto &one) { return one.first == add->SkillCompUid; });
			if(known == effects.end())
				known = effects.insert(known, {add->SkillCompUid, 0});
			++known->second;
		}
	}

	std::vector<SkillCompResultStruct> result, explained;
	const auto line = [&result](SkillCompResultType type, const char *key, const auto &...args) {
		result.push_back({type, {}, TavroString::Format(TextDataManager::GetText(std::string_view(key)), args...)});
	};
	if(damage.Count)
		line(SkillCompResultType::Deal, "lang.skill.timeline.active.damage.desc", damage.Count, damage.Total);
	if(heal.Count)
		line(SkillCompResultType::Heal, "lang.skill.timeline.active.heal.desc", heal.Count, heal.Total);
	const auto effects = [&](const auto &list, SkillCompResultType type, const char *key) {
		for(const auto &[uid, count] : list)
			if(const auto *spec = GameDataManager::GetData<SkillContinuousInfoSpec>(uid)) {
				line(type, key, count, spec->name());
				if(spec->VisibleInfo())
					explained.push_back({SkillCompResultType::Continuous, spec->name(), spec->desc()});
			}
	};
	effects(buffs, SkillCompResultType::Buff, "lang.skill.timeline.continuous.buff.desc");
	effects(debuffs, SkillCompResultType::Debuff, "lang.skill.timeline.continuous.debuff.desc");
	result.insert(result.end(), explained.begin(), explained.end());
	return result;
}

} // namespace Tavro
