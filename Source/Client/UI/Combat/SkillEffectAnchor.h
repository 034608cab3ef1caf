#pragma once

#include "Engine/Objects/Object.h"

namespace Tavro {

/// A named point of a scene. Blanks around a name don't count.
class SkillEffectAnchor : public Component {
public:
	void Describe(Description &d) override;
	void OnStart() override;

	/// The first anchor of this name below the parent; absent without a parent or a name.
	static Ref<SkillEffectAnchor> GetSkillEffectAnchors(Ref<Object> parentObject, std::string_view anchorName);
	/// The first active anchor of this name in any scene.
	static Ref<SkillEffectAnchor> FindSkillEffectAnchors(std::string_view anchorName);

	std::string AnchorName;
	/// Passes the name on to a new anchor at the start position, which doesn't move with the object.
	bool CreateFixedAnchor = false;
};

/// Moves objects to a named anchor whenever it is enabled.
class SkillEffectAnchorPositioner : public Component {
public:
	void Describe(Description &d) override;
	void OnEnable() override { SetPosition(); }
	void SetPosition();

	std::string AnchorName;
	std::vector<Ref<Object>> TransformList;
};

} // namespace Tavro
