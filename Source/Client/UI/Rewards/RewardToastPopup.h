#pragma once

#include "Client/UI/Popup/ToastPopup.h"
#include "Client/UI/Slots/CommonItem.h"
#include "Client/UI/Widgets/Images/TavroImage.h"

namespace Tavro {

/// A few words about something that the player has just got. There is one at a time.
class RewardToastPopup : public ToastPopup {
public:
	void Describe(Description &d) override;
	std::string PopupSoundKey() const override { return "Snd_UI_Item_Receive"; }

	/// Tells of an item that an answer brought.
	static void Show(const Record<DBItem> &item, float duration = DefaultDuration);
	/// Of gold, blue gems or red gems, the last of them that there is.
	static void Show(const Protocol::ResourceChanges &changes, float duration = DefaultDuration);
	static void ShowMedal(uint32_t changes, float duration = DefaultDuration);
	/// Free ones of the shop.
	static void ShowBlueGem(uint32_t changes, float duration = DefaultDuration);
	/// Bought ones, which lie in the mailbox.
	static void ShowRedGem(uint32_t changes, float duration = DefaultDuration);

	Ref<TavroImage> Icon;

private:
	static void Show(const std::string &iconName, const std::string &message, float duration);
};

} // namespace Tavro
