#pragma once

#include "Engine/Objects/Object.h"

namespace Tavro {

/// The owner of an effect's anchor: the battlefield, the acting unit, or its target.
NAMED_ENUM(VfxTargetType, None = 0, World = 1, Actor = 2, Target = 3)
NAMED_ENUM(VfxAnchorType, None = 0, Hit = 1, Buff = 2, Body = 3, Bottom = 4, Mouth = 100, Head = 200, Weapon = 201,
           SubWeapon = 202, LeftFoot = 203, RightFoot = 204)

/// The anchor that an effect is placed at.
struct VfxAnchorInfo {
	VfxTargetType TargetType = VfxTargetType::None;
	VfxAnchorType AnchorType = VfxAnchorType::None;
	/// The anchor's own name. On a unit it is used only if `AnchorType` is None, on the battlefield always.
	std::string AnchorName;
	/// The rotation is in degrees about x, y and z.
	Vec3 AnchorOffset, AnchorRotation;

	bool IsNull() const;
};
/// "Target Hit", with a name of its own "World bridge": the owner, then the type or the name. An offset may follow,
/// and after that a rotation: "Target Hit, 0 .5 0, 0 90 0".
void ReadValue(VfxAnchorInfo &value, const std::string &text);

/// An owner of effect anchors.
class IVfxActor {
public:
	virtual ~IVfxActor() = default;

	virtual Ref<Object> GetRootTransform() = 0;
	/// Absent when there is no such anchor.
	virtual Ref<Object> GetAnchorTransform(VfxAnchorType vfxAnchorType, const std::string &anchorName = "") = 0;
	/// The anchor's world position, with a fallback when there is no such anchor.
	virtual Vec3 GetAnchorPosition(VfxAnchorType vfxAnchorType, const std::string &anchorName = "") = 0;
	/// The scale of effects on this actor.
	virtual float GetScale() = 0;
};

/// An actor whose only anchor is its own object.
class VfxActor : public Component, public IVfxActor {
public:
	void Describe(Description &d) override;

	Ref<Object> GetRootTransform() override { return Owner(); }
	Ref<Object> GetAnchorTransform(VfxAnchorType, const std::string & = "") override { return Owner(); }
	Vec3 GetAnchorPosition(VfxAnchorType, const std::string & = "") override { return Owner().Position(); }
	float GetScale() override { return 1; }
};

/// Marks an effect anchor on a model.
class VfxAnchor : public Component {
public:
	void Describe(Description &d) override;

	VfxAnchorType Type = VfxAnchorType::None;
	std::string CustomName;

	virtual VfxAnchorType AnchorType() const { return Type; }
	/// The object that marks the place, if it is not the own one.
	Ref<Object> Anchor;
	Ref<Object> AnchorTransform() const { return Anchor ? Anchor : Ref<Object>(Owner()); }
	/// The object name by which model files mark this anchor: "_vfx_anchor_head".
	static std::string GetDefaultAnchorName(VfxAnchorType type);
};

/// A named effect anchor on the battlefield.
class WorldVfxAnchor : public VfxAnchor {
public:
	void Describe(Description &d) override;
	VfxAnchorType AnchorType() const override { return VfxAnchorType::None; }
	void OnCreate() override;
	void OnDestroy() override;
};

} // namespace Tavro
