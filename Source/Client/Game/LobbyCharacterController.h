#pragma once

#include "Engine/Objects/Component.h"

#include <messages.h>

namespace Tavro {

class CharacterBackground;

/// Lets the model of a hero on a stage answer when he is touched or chosen: with a gesture, and a few words.
class LobbyCharacterController : public Component {
public:
	void Describe(Description &d) override;

	void OnClickCharacter();
	void OnSelectCharacter();
	// The same a moment later.
	void PlayTouch() { InvokeAfter(&LobbyCharacterController::OnClickCharacter, .1f); }
	void PlayCharacterSelect() { InvokeAfter(&LobbyCharacterController::OnSelectCharacter, .1f); }

	/// Whose voice he has.
	GameData::ClassType ClassType{};
	/// Off while something more important happens to him.
	static inline bool EnableTouch = true;

private:
	void React(int actionType);
};

/// The place of the screen where he stands. It lies below the rest of the interface, which so keeps its own touches.
class LobbyCharacterTouch : public Component {
public:
	void Describe(Description &d) override;
	void OnTouch();

	Ref<CharacterBackground> Stage;
};

} // namespace Tavro
