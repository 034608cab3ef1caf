#pragma once

#include "Client/Game/User/Records.h"
#include "Client/SceneManagement/SceneRoot.h"
#include "Client/UI/Screens/Errand.h"

namespace Tavro::Protocol {
class ResAdventureStart;
class ResCharacterSelect;
} // namespace Tavro::Protocol

namespace Tavro {

/// The base of character selection and creation: both lead into the adventure.
class CharacterEntryRoot : public PrimarySceneRoot {
public:
	void Describe(Description &d) override;
	void InitScene() override;

protected:
	/// Selects the character on the game server and asks for its place to fight; the player's state does the rest.
	void StartCharacter(const std::string &characterId);
	virtual void OnCharacterSelect(const Protocol::ResCharacterSelect &) {}
	/// Called on any failure, to enable the buttons again.
	virtual void OnStartFailed() {}
	/// The fight could not be joined, and the player says whether to try again.
	virtual void OnRetry() = 0;
	virtual void OnGiveUp() {}

private:
	void OnAdventureStart(bool success);
	void OnAdventureError();
	void FailStart(const char *logLine);

	Errand _select;
};

} // namespace Tavro
