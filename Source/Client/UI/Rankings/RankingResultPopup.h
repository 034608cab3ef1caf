#pragma once

#include "Client/Game/User/Records.h"
#include "Client/UI/Popup/TavroPopup.h"

namespace Tavro {

class RankingElem;

/// The player's party beside the one that it has passed, or that has passed it.
class RankingResultGroup : public TavroView {
public:
	void Describe(Description &d) override;

	using TavroView::Invalidate;
	void Invalidate(Protocol::RankerParty *my, Protocol::RankerParty *other);
	void SetMessage(const std::string &text);

	Ref<RankingElem> MyRanking, OthersRanking;
	Ref<TavroText> Message;
};

/// How the party's place in its league has changed since the player was last here.
class RankingResultPopup : public TavroPopup {
public:
	void Describe(Description &d) override;

	void Invalidate() override;
	void OnClickOkButton() { Close(); }

	Ref<RankingResultGroup> RankUp, RankDown, RankNoChange;
};

} // namespace Tavro
