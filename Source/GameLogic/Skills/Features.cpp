/*
 * Applies the features of an active component to its result in two phases. The pre phase sets
 * amplification, enhancement, ignore and force marks on the node; the post phase reads the damage
 * that the node then holds and turns a share of it into a heal. Both go through Run, which checks
 * a feature's conditions first and logs what took effect. The post phase therefore has to come
 * after the damage is worked out.
 */
#include "GameLogic/Dungeons/Dungeon.h"

namespace Tavro {

namespace {

// Returns whether the feature did anything. Run logs and marks the node only then, so a type that
// belongs to the post phase must give false here.
bool DoApplyPre(const FeatureDef &feature, ActiveSkillCompLogNode &node)
{
	switch(feature.Type) {
	case SkillFeatureType::AmplifyingOutput:
		node.AmplifyOutput(feature.Factor);
		return true;
	case SkillFeatureType::Enhance: {
		node.AddDetailLog("ApplyFeatureEnhance {0} : abs:{1}, percent {2}", feature.EnhanceType, feature.BaseAbsolute,
		                  feature.BasePercent);
		// Without a percent the amount takes the place of what was there.
		const bool isMore = feature.BasePercent > 0;
		node.AddEnhanceValue(feature.EnhanceType, float(feature.BaseAbsolute), isMore ? feature.BasePercent : 1, isMore ? 1 : 0);
		return true;
	}
	case SkillFeatureType::Ignore:
		switch(feature.IgnoreType) {
		case SkillFeatureIgnoreType::Critical:
			return node.IgnoreCritical = true;
		case SkillFeatureIgnoreType::Event:
			return node.IgnoreEvent = true;
		case SkillFeatureIgnoreType::Barrier:
			return node.IgnoreBarrier = true;
		case SkillFeatureIgnoreType::Immune:
			return node.IgnoreImmune = true;
		case SkillFeatureIgnoreType::Enhance:
			return node.IgnoreEnhance = true;
		case SkillFeatureIgnoreType::Defence:
			node.IgnoreDefenceFactor = feature.Factor;
			return node.IgnoreDefence = true;
		default:
			return false;
		}
	case SkillFeatureType::Force:
		if(feature.ForceType == SkillFeatureForceType::Hit)
			return node.ForceHit = true;
		// The assignment sits behind the comparison, so a force type that is neither of the two
		// leaves the node alone and gives false.
		return feature.ForceType == SkillFeatureForceType::Critical && (node.ForceCritical = true);
	default:
		return false;
	}
}

/// Part of the damage comes back to the caster.
bool DoApplyPost(const FeatureDef &feature, Unit &owner, ActiveSkillCompLogNode &node)
{
	const auto *damage = node.As<DamageSkillCompLogNode>();
	if(feature.Type != SkillFeatureType::Drain || !damage)
		return false;
	auto &heal = MakeCompNode<HealSkillCompLogNode>(node, owner, &owner, nullptr);
	// With 200 damage and a factor of 0.25 the caster gets 50 back.
	heal.Heal = damage->Damage * feature.Factor;
	DoApplyHeal(owner, nullptr, heal);
	node.AddChild(heal);
	return true;
}

template <class F> void Run(const SkillComp &comp, ActiveSkillCompLogNode &node, std::string_view phase, F &&apply)
{
	for(const FeatureDef &feature : comp.Active->FeatureList)
		if((feature.Conditions.empty() || CheckActive(feature.Conditions, comp.Owner, node)) && apply(feature)) {
			node.AddDetailLog("Applied {0} Feature:{1}", phase, feature.Type);
			node.IsFeatured = true;
		}
}

} // namespace

void DoApplyPreFeature(const SkillComp &comp, ActiveSkillCompLogNode &node)
{
	// A result that several targets share is featured once.
	if(!node.IsFeatured)
		Run(comp, node, "Pre", [&node](const FeatureDef &feature) { return DoApplyPre(feature, node); });
}

void DoApplyPostFeature(const SkillComp &comp, ActiveSkillCompLogNode &node)
{
	// IsFeatured is not tested here: a pre feature sets it on the same node, and the test would
	// then keep the drain from running.
	Run(comp, node, "Post", [&](const FeatureDef &feature) { return DoApplyPost(feature, comp.Owner, node); });
}

} // namespace Tavro
