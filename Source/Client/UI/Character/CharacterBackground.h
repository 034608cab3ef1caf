#pragma once

#include "Client/Game/User/Records.h"
#include "Engine/Animation/Animator.h"
#include "Engine/Animation/TimelinePlayer.h"

#include <array>

namespace Tavro {

/// Where each class stands on the stage of heroes, and how large.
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
	/// The selected character. These two give the grade, or -1 when there is nobody to show; then everything stays as it is.
	int UpdateCharacterModel();
	int UpdateCharacterModel(uint64_t uid, int grade, OnModel callback = {});
	/// The callback comes when the model stands there, unless another one was asked for by then.
	void SetModel(GameData::ClassType classType, const std::string &assetName);
	void ClearAllChildren();
	/// Blurs the stage behind what is shown over it.
	void SetBlur(bool set);

	void PlayVictory();
	void PlayPvpTouch();
	/// None without a model.
	Ref<Animator> ModelAnimator() const;

	Ref<TimelinePlayer> GetAdvancementDirector(GameData::ClassType classType) const;
	/// Plays the advancement timeline, which stops by itself and raises `Stopped`.
	Ref<TimelinePlayer> PlayAdvancement(GameData::ClassType classType);
	void StopAdvancement(GameData::ClassType classType);

	Ref<Object> WarriorOffset, RogueOffset, MageOffset, DruidOffset;
	Ref<Object> AnchorWarrior, AnchorRogue, AnchorMage, AnchorDruid;
	Ref<TimelinePlayer> WarriorAdvancement, RogueAdvancement, MageAdvancement, DruidAdvancement;
	/// What all advancements share.
	Ref<Object> AdvancementTimelineAssetGo;
	Ref<Object> VolumeNormal, VolumeBlur;
	/// Of the model.
	std::string LayerName = "OutlineCharacterRenderer";

private:
	void PlayAction(int actionType);

	Ref<Object> _model;
	OnModel _callback;
	/// Counts the model requests, so that a stale one is ignored.
	int _request = 0;
};

} // namespace Tavro
