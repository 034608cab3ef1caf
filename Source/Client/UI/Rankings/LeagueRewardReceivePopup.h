#pragma once

#include "Client/Game/User/Records.h"
#include "Client/UI/Popup/TavroPopup.h"
#include "Client/UI/Screens/Errand.h"

namespace Tavro {

class DropDown;
class RewardSlot;

/// The payments of a league that wait for the player, one after the other. The last of the three may go to another character of
/// the account, on the main server.
class LeagueRewardReceivePopup : public TavroPopup {
public:
	void Describe(Tavro::Description &d) override;

	/// Shows the first that waits; closes when there is none.
	void Invalidate() override;
	void OnReceiveButton();
	/// The day of the league on which a payment, from 0, is made.
	static int SequenceToDate(int sequence) { return sequence * 5 + 5; }

	Ref<RewardSlot> RewardIcon;
	Ref<TavroText> Description;
	Ref<Object> SubGuideText, TransferSection;
	Ref<DropDown> CharacterList;

private:
	bool IsTransferable() const;
	void ListCharacters(const std::string &leagueName);
	void SendRequest(const std::string &passCharacterId);

	Record<DBLeagueReward> _reward;
	/// In the order of the choices.
	RecordList<DBCharacter> _friendList;
	Errand _receipt;
};

} // namespace Tavro
