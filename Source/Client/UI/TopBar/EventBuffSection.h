#pragma once

#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/UI/Popup/TavroPopup.h"
#include "Client/UI/Widgets/Images/TavroImage.h"
#include "Client/UI/Widgets/Layout/FitToChildText.h"
#include "Client/UI/Widgets/Text/RemainTime.h"

namespace Tavro {

using PartyBuffs = std::vector<PartyBuff>;

/// What helps the whole party for a while, as icons. A touch tells more.
class EventBuffSection : public Component {
public:
	void Describe(Description &d) override;

	/// One that is over, or no buff at all, leaves it empty.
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
	/// False, and nothing changes, when nobody knows the skill behind it.
	bool Invalidate(const PartyBuff &partyBuff);

	Ref<TavroImage> BuffIcon;
	Ref<TavroText> BuffNameLabel;
	Ref<FitToChildText> BuffDescLabel;
	Ref<Tavro::RemainTime> RemainTime;
};

/// All of them, with their time running out.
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
