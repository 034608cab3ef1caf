#pragma once

#include "Client/UI/Widgets/Text/TavroText.h"

namespace Tavro {

class PartyMemberSmall;

/// One of the party before a dungeon, and whether he has been through it.
class DungeonMemberState : public Component {
public:
	void Describe(Description &d) override;

	/// Hides for somebody who has left the party.
	void Invalidate(const std::string &characterId, bool cleared);
	void OnClick();

	Ref<PartyMemberSmall> Portrait;
	Ref<TavroText> Todo, Cleared;

private:
	std::string _characterId;
};

} // namespace Tavro
