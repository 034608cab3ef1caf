#include "CharacterCreateStage.h"

#include "Client/SceneManagement/Scenes/CharacterCreateSceneRoot.h"
#include "Engine/Time/GameTime.h"
#include "Engine/Time/Tween.h"
#include "Engine/UI/EventSystem.h"
#include "Utils/TavroRandom.h"

namespace Tavro {

DESCRIBE(CreateSceneUnitModelResource, Component, LobbyIndex, OnCreateComplete, PlayAnimationSound)
DESCRIBE(CharacterCreateStage, Component, StageCameraAnimator, StageCamera, LobbyModels)

namespace {

using Unit = CreateSceneUnitModelResource;

/// Interrupts the idle animation now and then with a special one.
class CreateSceneUnitIdleState : public StateBehaviour {
public:
	void OnStateEnter(Animator &animator) override
	{
		animator.SetBool(Unit::AnimIdleState, true);
		animator.SetFloat(Unit::AnimCompleteProgress, 0);
	}
	void OnStateUpdate(Animator &animator) override
	{
		_timeAdd += GameTime::Step;
		if(_timeAdd <= _specialIdleGapTime)
			return;
		if(TavroRandom::Range(0, 1000) % 10 <= 2) {
			animator.SetInteger(Unit::AnimState, int(CreateSceneUnitAnimationState::IdleSpecial));
			animator.SetTrigger(Unit::AnimActionTrigger);
		}
		_specialIdleGapTime = float(TavroRandom::Range(700, 1500)) * .001f;
		_timeAdd = 0;
	}
	void OnStateExit(Animator &animator) override { animator.SetBool(Unit::AnimIdleState, false); }

private:
	float _specialIdleGapTime = 1, _timeAdd = 0;
};

/// Reports the progress of the animation that leads into the game.
class CreateSceneUnitCompleteState : public StateBehaviour {
public:
	void OnStateUpdate(Animator &animator) override { animator.SetFloat(Unit::AnimCompleteProgress, animator.StateTime()); }
	void OnStateExit(Animator &animator) override { animator.SetFloat(Unit::AnimCompleteProgress, 2); }
};

[[maybe_unused]] const bool registered = StateBehaviour::Register<CreateSceneUnitIdleState>("CreateSceneUnitIdleState") &&
                                         StateBehaviour::Register<CreateSceneUnitCompleteState>("CreateSceneUnitCompleteState");

} // namespace

void CreateSceneUnitModelResource::Init()
{
	if(!_unitAnimator)
		_unitAnimator = Owner().Get<Animator>();
}

void CreateSceneUnitModelResource::PlayAnimation(CreateSceneUnitAnimationState state)
{
	if(!_unitAnimator)
		return;
	// The hero exists by now, so a player who interrupts the animation has only skipped it.
	OnCreateComplete();
	if(state == CreateSceneUnitAnimationState::CreationComplete) {
		_isComplete = false;
		_unitAnimator->SetFloat(AnimCompleteProgress, 0);
	}
	_unitAnimator->SetInteger(AnimState, int(state));
	_unitAnimator->SetTrigger(AnimActionTrigger);
}

void CreateSceneUnitModelResource::OnFrame(float)
{
	if(!_isComplete && _unitAnimator && _unitAnimator->GetFloat(AnimCompleteProgress) >= 1)
		OnCreateComplete();
}

void CreateSceneUnitModelResource::OnCreateComplete()
{
	if(!std::exchange(_isComplete, true))
		_completeCallback();
}

void CharacterCreateStage::Init(Callback<const std::string &> callback)
{
	_createCompleteCallback = std::move(callback);
	for(const auto &model : LobbyModels)
		model.If([](CreateSceneUnitModelResource &present) { present.Init(); });
}

void CharacterCreateStage::ZoomOut()
{
	if(!StageCameraAnimator)
		return;
	_activatedModel.If([](CreateSceneUnitModelResource &model) { model.PlayAnimation(CreateSceneUnitAnimationState::Idle); });
	StageCameraAnimator->SetInteger(AnimState, 0);
	ShowOnly(nullptr);
}

void CharacterCreateStage::ShowOnly(Ref<CreateSceneUnitModelResource> shown)
{
	for(const auto &model : LobbyModels)
		model.If([&](CreateSceneUnitModelResource &present) {
			Tween::Cancel(present.Owner());
			Tween::Alpha(present.Owner(), !shown || shown == model ? 1 : 0, .3f);
		});
}

void CharacterCreateStage::ZoomIn(int lobbyIndex)
{
	if(!StageCameraAnimator)
		return;
	StageCameraAnimator->SetInteger(AnimState, lobbyIndex + 1);
	for(const auto &model : LobbyModels)
		if(model && model->LobbyIndex == lobbyIndex)
			_activatedModel = model;
	ShowOnly(_activatedModel);
	_activatedModel.If([](CreateSceneUnitModelResource &model) { model.PlayAnimation(CreateSceneUnitAnimationState::ZoomIn); });
}

void CharacterCreateStage::OnCharacterCreate(const std::string &characterId)
{
	if(!_activatedModel)
		return;
	_activatedModel->PlayAnimation(CreateSceneUnitAnimationState::CreationComplete);
	_activatedModel->SetOnCreateCompleteCallback({this, [this, characterId] { _createCompleteCallback(characterId); }});
}

bool CharacterCreateStage::IsPointerOverUi()
{
	return EventSystem::Get().IsPointerOverUI();
}

void CharacterCreateStage::OnFrame(float)
{
	const Input &input = Input::Get();
	const bool wentDown = input.DidPointerGoDown(), wentUp = input.DidPointerGoUp();
	if(!StageCamera || !(wentDown || wentUp) || IsPointerOverUi())
		return;
	const Ref<BoxCollider> hit = StageCamera->Pick(input.PointerPosition());
	if(wentDown)
		_clickedCollider = hit;
	else if(hit && std::exchange(_clickedCollider, nullptr) == hit)
		OnClickCharacter(hit->Owner());
}

void CharacterCreateStage::OnClickCharacter(const Object &touched)
{
	const auto model = touched.Above<CreateSceneUnitModelResource>();
	if(model && CharacterCreateSceneRoot::Instance)
		CharacterCreateSceneRoot::Instance->OnClickCharacterModel(model->LobbyIndex);
}

} // namespace Tavro
