#pragma once

#include "Client/Game/User/Records.h"
#include "Client/UI/ShortCut/IShortCutTrigger.h"
#include "Engine/Objects/Object.h"
#include "Utils/TavroType.h"

namespace Tavro {

namespace Protocol {
class ResInstanceCheck;
}

/// The state of a dungeon on the map.
enum class InstanceDungeonStage {
	/// The player takes part and has not cleared it.
	Open,
	Clear,
	/// It can be opened, or entered.
	Ready,
	/// All have cleared it; it comes back.
	Closed,
	/// It runs without the player.
	Unavailable,
	/// Its chapter is not reached yet.
	Unveiled
};

/// Asks how all dungeons stand. The records of the answer reach the player's state, and from there the map. `ended` runs last,
/// whether there was an answer or not.
void CheckInstances(Callback<const Protocol::ResInstanceCheck &> onAnswer = {}, Callback<bool> ended = {});

/// A place on the world map that the player, or a guide, can press.
class MapNode : public Component, public IShortCutTrigger {
public:
	void Describe(Description &d) override;

	bool IsInteractable() const override { return _interactable; }
	void SetInteractable(bool interactable) override { _interactable = interactable; }

protected:
	/// Debounces presses: false within `blockTime` of the last one.
	bool TakeClick(float blockTime);
	/// Whether the short-cut on the same object is locked.
	bool IsLocked() const;

private:
	void OnReleaseBlock() { _blocked = false; }

	bool _interactable = true, _blocked = false;
};

} // namespace Tavro
