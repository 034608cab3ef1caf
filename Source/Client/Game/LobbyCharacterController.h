#pragma once

#include "Client/Game/Combat/ActionType.h"
#include "Engine/Objects/Component.h"

#include <messages.h>

namespace Tavro {

class BoxCollider;
class StageCamera;

/// Makes a hero's model react to a tap or a selection, with a gesture and a voice line.
class LobbyCharacterController : public Component {
public:
	void Describe(Description &d) override;

	void OnEnable() override { _targetCamera = GetTargetCamera(); }
	/// A tap counts when both press and release hit the model's collider, with no interface in the way.
	void OnFrame(float) override;

	/// The first enabled camera that sees the model.
	Ref<StageCamera> GetTargetCamera() const;
	/// Whether the interface covers the model at the pointer. An exit button alone does not.
	bool IsPointerOverUi() const;
	void OnClickCharacter();
	void OnSelectCharacter();
	// The same a moment later.
	void PlayTouch() { InvokeAfter(&LobbyCharacterController::OnClickCharacter, .1f); }
	void PlayCharacterSelect() { InvokeAfter(&LobbyCharacterController::OnSelectCharacter, .1f); }

	/// Whose voice he has, unless the model stands for a unit.
	GameData::ClassType ClassType{};
	/// False disables the reaction to taps.
	static inline bool EnableTouch = true;

private:
	void React(ActionType actionType);

	Ref<StageCamera> _targetCamera;
	/// Under the pointer when it went down.
	Ref<BoxCollider> _clickedCollider;
};

} // namespace Tavro
