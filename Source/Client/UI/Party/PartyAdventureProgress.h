#pragma once

#include "Client/Game/User/Records.h"
#include "Client/UI/Widgets/Images/TavroImage.h"
#include "Client/UI/Widgets/Layout/FitToChildText.h"

namespace Tavro {

/// How far somebody has come in the adventure, and whether that is further than the player's party.
class PartyAdventureProgress : public Component {
public:
	void Describe(Description &d) override;

	/// Without anything to show.
	void Clear();
	/// Where a party is now.
	void Invalidate(const DBParty *party);
	/// The furthest that a character has ever been; only the stages are compared.
	void Invalidate(const DBAdventure &adventure);
	/// A place, compared with nothing.
	void Invalidate(uint64_t chapterUid, uint64_t dungeonUid, uint64_t stageUid);
	void OnClickAdventureProgress();

	Ref<TavroImage> BetterIcon, WorseIcon;
	Ref<FitToChildText> Progress;

private:
	/// False, and nothing is shown, for a place that the data doesn't know.
	bool ShowPlace(uint64_t chapterUid, uint64_t dungeonUid, uint64_t stageUid);
	void ShowIcons(bool isBetter, bool isWorse);
};

} // namespace Tavro
