#pragma once

#include "Client/UI/Widgets/Images/TavroImage.h"
#include "GameLogic/Log/PartyLog.h"

namespace Tavro {

class ClipPlayer;
class DbCharacterView;

/// Shows whether a party member is online and, briefly, its latest action.
class PartyStatusView : public Component {
public:
	void Describe(Description &d) override;
	void OnCreate() override;

	void BindUnit(const std::string &characterId);
	void UnbindUnit() { _unitId.clear(); }
	const std::string &UnitId() const { return _unitId; }
	/// Shows whether the member is online.
	void Invalidate();
	/// Shows what the member has just told.
	void Invalidate(const PartyMemberStatus &status);
	/// False for an action without an icon.
	bool SetActionNotifierIcon(UserAction action);

	Ref<Object> OffIndicator;
	Ref<ClipPlayer> ActionNotifierAnimation;
	Ref<TavroImage> ActionNotifierIcon;

private:
	/// The minimum time between two action icons, in milliseconds.
	static constexpr uint64_t NotificationGap = 1500;

	std::string _unitId;
	uint64_t _actionNotificationTimestamp = 0;
};

/// The other players of the party, beside the fight.
class PartyView : public Component {
public:
	void Describe(Description &d) override;
	void Invalidate();
	/// The character in a seat of the party's record; empty without a party or such a seat.
	static std::string GetPartyMemberId(int index);

	/// The n-th entry of each list belongs to the n-th other member.
	std::vector<Ref<DbCharacterView>> CharacterViews;
	std::vector<Ref<PartyStatusView>> StatusViews;
};

} // namespace Tavro
