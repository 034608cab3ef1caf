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

	/// Destroys itself without telling the UI manager, which would forget its plain toast.
	void ClosePopup() override;

	/// Tells of an item that an answer brought. An unknown item closes the toast.
	void Invalidate(const DBItem &item, float duration = DefaultDuration);
	/// The first of red gems, blue gems and gold that was gained. Without any gain the toast closes.
	void Invalidate(const Protocol::ResourceChanges &changes, float duration = DefaultDuration);
	void InvalidateMedal(uint32_t changes, float duration = DefaultDuration);
	/// Free ones of the shop.
	void InvalidateBlueGem(uint32_t changes, float duration = DefaultDuration);
	/// Bought ones, which lie in the mailbox.
	void InvalidateRedGem(uint32_t changes, float duration = DefaultDuration);

	Ref<TavroImage> Icon;

private:
	void Show(const std::string &iconName, const std::string &message, float duration);
};

} // namespace Tavro
