#pragma once

#include "Client/Game/User/Records.h"
#include "Client/UI/Widgets/Images/TavroImage.h"
#include "Client/UI/Widgets/Layout/FitToChildText.h"

namespace Tavro {

/// How far somebody has come in the adventure, and whether that is further than the player's party.
class PartyAdventureProgress : public Component {
public:
	void Describe(Description &d) override;

	/// Hides the text and both icons.
	void Clear();
	/// Shows the current stage of a party.
	void Invalidate(const DBParty *party);
	/// Shows the furthest stage that a character has reached; only the stage numbers are compared.
	void Invalidate(const DBAdventure &adventure);
	/// Shows a stage without comparing it.
	void Invalidate(uint64_t chapterUid, uint64_t dungeonUid, uint64_t stageUid);
	void OnClickAdventureProgress();

	Ref<TavroImage> BetterIcon, WorseIcon;
	Ref<FitToChildText> Progress;

private:
	/// Returns false and shows nothing if the data has no such stage.
	bool ShowPlace(uint64_t chapterUid, uint64_t dungeonUid, uint64_t stageUid);
	void ShowIcons(bool isBetter, bool isWorse);
};

} // namespace Tavro
