#pragma once

#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/UI/Popup/TavroPopup.h"
#include "Client/UI/Widgets/Images/TavroImage.h"
#include "Client/UI/Widgets/Layout/FitToChildText.h"
#include "Client/UI/Widgets/Text/RemainTime.h"

namespace Tavro {

using PartyBuffs = std::vector<PartyBuff>;

/// The temporary buffs of the whole party, as icons. A touch opens a popup that explains them.
class EventBuffSection : public Component {
public:
	void Describe(Description &d) override;

	/// The section stays empty for a buff that has expired.
	void Invalidate(const PartyBuff &partyBuff);
	void Invalidate();
	void OnClickPartyBuff();

	std::vector<Ref<TavroImage>> BuffIcons;

private:
	std::shared_ptr<PartyBuffs> _eventBuffs = std::make_shared<PartyBuffs>();
};

/// One buff: what it does, and for how long.
class EventBuffInfoElement : public TavroView {
public:
	void Describe(Description &d) override;

	using TavroView::Invalidate;
	/// Returns false, and changes nothing, when the data has no such skill.
	bool Invalidate(const PartyBuff &partyBuff);

	Ref<TavroImage> BuffIcon;
	Ref<TavroText> BuffNameLabel;
	Ref<FitToChildText> BuffDescLabel;
	Ref<Tavro::RemainTime> RemainTime;
};

/// Lists the buffs with their remaining time.
class EventBuffInfoPopup : public TavroPopup {
public:
	void Describe(Description &d) override;

	/// Follows the list of the section that opened it.
	void Invalidate(std::shared_ptr<const PartyBuffs> buffs);
	void Invalidate() override;
	void Clear();

	std::vector<Ref<EventBuffInfoElement>> EventBuffInfoElements;

private:
	std::shared_ptr<const PartyBuffs> _eventBuffs;
};

} // namespace Tavro
