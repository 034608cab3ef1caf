#pragma once

#include "Client/Game/User/Records.h"
#include "Client/UI/Widgets/Images/TavroImage.h"
#include "Client/UI/Widgets/Text/TavroText.h"

namespace Tavro {

/// The face of a character wherever players are listed. A touch tells more about the character.
class PartyMemberPortrait : public Component {
public:
	void Describe(Description &d) override;

	void Show() { Owner().SetActive(true); }
	void Hide() { Owner().SetActive(false); }
	/// Hides when the character is null or unknown to the data.
	void Invalidate(const DBCharacter *character);
	/// Shows only the class: there is no level, and a touch does nothing.
	void Invalidate(uint64_t characterUid, int grade);
	void OnClick();

	Ref<TavroImage> Portrait, ClassMark;
	Ref<TavroText> Level;

private:
	bool ShowFace(uint64_t characterUid, int grade);

	std::string _characterId;
};

/// One place in the row of a party.
class PartyMemberSmall : public Component {
public:
	void Describe(Description &d) override;

	void Invalidate(const DBCharacter *character);
	void Invalidate(uint64_t characterUid, int grade);

	Ref<PartyMemberPortrait> Portrait;
};

/// Shows whether a player is online, or the time since. It does not update by itself.
class OnlineIndicator : public Component {
public:
	void Describe(Description &d) override;

	void Invalidate(const DBCharacter &character);
	void LazyInvalidate();

	Ref<Image> Background;
	Ref<TavroText> Caption;

private:
	static constexpr Color _activeColor{30, 132, 73}, _inactiveColor{100, 30, 22}, _offlineColor{93, 109, 126};

	void Show(Color color, const std::string &text);

	bool _isActive = false;
	uint64_t _activeTimestamp = 0;
};

} // namespace Tavro
