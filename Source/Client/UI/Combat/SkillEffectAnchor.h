#pragma once

#include "Engine/Objects/Object.h"

namespace Tavro {

/// A named point of a scene. Blanks around a name don't count.
class SkillEffectAnchor : public Component {
public:
	void Describe(Description &d) override;
	void OnStart() override;

	/// None without a parent or a name.
	static Ref<SkillEffectAnchor> GetSkillEffectAnchors(Ref<Object> parentObject, std::string_view anchorName);
	/// An active one in any scene.
	static Ref<SkillEffectAnchor> FindSkillEffectAnchors(std::string_view anchorName);

	std::string AnchorName;
	/// The name stays where it is now, whatever its object does.
	bool CreateFixedAnchor = false;
};

/// Brings objects to such a point whenever it is enabled.
class SkillEffectAnchorPositioner : public Component {
public:
	void Describe(Description &d) override;
	void OnEnable() override { SetPosition(); }
	void SetPosition();

	std::string AnchorName;
	std::vector<Ref<Object>> TransformList;
};

} // namespace Tavro
