#pragma once

#include "Client/Game/User/Records.h"
#include "Engine/Animation/Animator.h"
#include "Engine/Animation/TimelinePlayer.h"

#include <array>

namespace Tavro {

/// The position and scale of each class on the stage.
class CharacterBackgroundAsset : public Component {
public:
	void Describe(Description &d) override;

	Vec3 WarriorOffset, RogueOffset, MageOffset, DruidOffset;
	float WarriorScale = 1, RogueScale = 1, MageScale = 1, DruidScale = 1;
};

/// The 3D stage that shows one hero in character selection and in the character scene. Each class has its own position.
class CharacterBackground : public Component {
public:
	using OnModel = Callback<Object &>;

	void Describe(Description &d) override;
	void OnEnable() override { ApplyOffsets(); }

	void ApplyOffsets();
	/// Shows the selected character. Both overloads return its grade, or -1 when there is nothing to show; the stage then keeps
	/// its model.
	int UpdateCharacterModel();
	int UpdateCharacterModel(uint64_t uid, int grade, OnModel callback = {});
	/// The callback of `UpdateCharacterModel` runs when the model is loaded, unless another one was requested meanwhile.
	void SetModel(GameData::ClassType classType, const std::string &assetName);
	void ClearAllChildren();
	/// Blurs the stage, for screens that are drawn over it.
	void SetBlur(bool set);

	void PlayVictory();
	void PlayPvpTouch();
	/// Null without a model.
	Ref<Animator> ModelAnimator() const;

	Ref<TimelinePlayer> GetAdvancementDirector(GameData::ClassType classType) const;
	/// Plays the advancement timeline, which stops by itself and raises `Stopped`.
	Ref<TimelinePlayer> PlayAdvancement(GameData::ClassType classType);
	void StopAdvancement(GameData::ClassType classType);

	Ref<Object> WarriorOffset, RogueOffset, MageOffset, DruidOffset;
	Ref<Object> AnchorWarrior, AnchorRogue, AnchorMage, AnchorDruid;
	Ref<TimelinePlayer> WarriorAdvancement, RogueAdvancement, MageAdvancement, DruidAdvancement;
	/// The objects that all advancement timelines share.
	Ref<Object> AdvancementTimelineAssetGo;
	Ref<Object> VolumeNormal, VolumeBlur;
	/// The render layer of the model.
	std::string LayerName = "OutlineCharacterRenderer";

private:
	void PlayAction(int actionType);

	Ref<Object> _model;
	OnModel _callback;
	/// Counts the model requests, so that a stale one is ignored.
	int _request = 0;
};

} // namespace Tavro
