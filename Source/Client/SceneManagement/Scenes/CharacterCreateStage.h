#pragma once

#include "Engine/Animation/Animator.h"
#include "Engine/Rendering/StageCamera.h"

namespace Tavro {

/// The animation states of the models in character creation.
enum class CreateSceneUnitAnimationState { Idle, IdleSpecial, ZoomIn, CreationComplete };

/// One model in character creation: shows its class, and reports when its leaving animation has ended.
class CreateSceneUnitModelResource : public Component {
public:
	static constexpr ParameterName AnimState = "State", AnimActionTrigger = "action", AnimIdleState = "IsIdle",
	                               AnimCompleteProgress = "CompleteProgress";

	void Describe(Description &d) override;
	void OnFrame(float) override;
	void OnDestroy() override { Dispose(); }

	void Init();
	void Dispose() { _unitAnimator = nullptr; }
	Ref<Animator> UnitAnimator() const { return _unitAnimator; }
	void PlayAnimation(CreateSceneUnitAnimationState state);
	/// The callback runs once for each creation.
	void SetOnCreateCompleteCallback(Callback<> callback) { _completeCallback = std::move(callback); }
	/// Also called by the clips.
	void OnCreateComplete();
	/// Called by the clips; the models are silent here.
	void PlayAnimationSound(std::string) {}
	int GetLobbyIndex() const { return LobbyIndex; }

	/// Its place on the stage; below 0 for one that can't be picked.
	int LobbyIndex = -1;

private:
	Ref<Animator> _unitAnimator;
	Callback<> _completeCallback;
	bool _isComplete = true;
};

/// The stage on which a new hero is chosen: one of each class, and a camera that goes to whoever was touched.
class CharacterCreateStage : public Component {
public:
	/// 0 shows them all, n + 1 the one at place n.
	static constexpr ParameterName AnimState = "State";

	void Describe(Description &d) override;
	void OnFrame(float) override;

	/// The callback hears the id of the new character once its model has gone.
	void Init(Callback<const std::string &> callback);
	void ZoomOut();
	void ZoomIn(int lobbyIndex);
	void OnCharacterCreate(const std::string &characterId);
	static bool IsPointerOverUi();

	Ref<Animator> StageCameraAnimator;
	Ref<Tavro::StageCamera> StageCamera;
	std::vector<Ref<CreateSceneUnitModelResource>> LobbyModels;

private:
	static void OnClickCharacter(const Object &touched);
	/// Fades out all other models; null fades all in.
	void ShowOnly(Ref<CreateSceneUnitModelResource> model);

	Ref<CreateSceneUnitModelResource> _activatedModel;
	/// Under the pointer when it went down.
	Ref<BoxCollider> _clickedCollider;
	Callback<const std::string &> _createCompleteCallback;
};

} // namespace Tavro
