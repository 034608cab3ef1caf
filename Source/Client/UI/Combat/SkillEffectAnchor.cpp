#include "SkillEffectAnchor.h"

#include "Engine/Objects/World.h"
#include "Utils/Text.h"

namespace Tavro {

DESCRIBE(SkillEffectAnchor, Component, AnchorName, CreateFixedAnchor)
DESCRIBE(SkillEffectAnchorPositioner, Component, AnchorName, TransformList)

void SkillEffectAnchor::OnStart()
{
	if(!CreateFixedAnchor)
		return;
	Object &fixed = Object::Make("skillEffectAnchor_" + AnchorName);
	fixed.SetPosition(Owner().Position());
	fixed.Add<SkillEffectAnchor>().AnchorName = std::exchange(AnchorName, {});
}

Ref<SkillEffectAnchor> SkillEffectAnchor::GetSkillEffectAnchors(Ref<Object> parentObject, std::string_view anchorName)
{
	if(parentObject && !Trimmed(anchorName).empty())
		for(const auto &anchor : parentObject->AllBelow<SkillEffectAnchor>(true))
			if(Trimmed(anchor->AnchorName) == Trimmed(anchorName))
				return anchor;
	return nullptr;
}

Ref<SkillEffectAnchor> SkillEffectAnchor::FindSkillEffectAnchors(std::string_view anchorName)
{
	for(const auto &anchor : World::FindAll<SkillEffectAnchor>())
		if(!Trimmed(anchorName).empty() && Trimmed(anchor->AnchorName) == Trimmed(anchorName))
			return anchor;
	return nullptr;
}

void SkillEffectAnchorPositioner::SetPosition()
{
	if(const auto anchor = SkillEffectAnchor::FindSkillEffectAnchors(AnchorName))
		for(const auto &object : TransformList)
			object.If([&](Object &present) { present.SetPosition(anchor->Owner().Position()); });
}

} // namespace Tavro
