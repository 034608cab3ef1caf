#pragma once

#include "Client/UI/Popup/TavroPopup.h"
#include "Client/UI/Widgets/Buttons/TavroToggleGroup.h"

namespace Tavro {

class ChattingChannel;
class ChattingChannelList;

/// The channels of the chat and how crowded each is: the player's own first, then those with room.
class ChatChannelPopup : public TavroPopup {
public:
	void Describe(Description &d) override;

	using TavroPopup::Invalidate;
	/// Channels count from 0.
	void Invalidate(int channelIndex, const ChattingChannelList &list);
	/// Of the chosen button, and of its channel; -1 for none.
	int SelectedIndex() const { return ChannelButtonGroup ? ChannelButtonGroup->SelectedIndex() : -1; }
	int SelectedChannelIndex() const;
	/// The display name of a channel; a league has a single channel of its own.
	static std::string GetChannelText(int index);

	void OnClickOkButton();
	void OnClickCancelButton() { Close(); }
	void OnClickBlockListButton();

	Ref<TavroToggleGroup> ChannelButtonGroup;

private:
	std::vector<const ChattingChannel *> GetActiveChannelList(int channelIndex, const ChattingChannelList &list) const;
	void SetChannelList(const std::vector<const ChattingChannel *> &channels);
	void ShowChannel(TavroToggle &button, const ChattingChannel &channel) const;

	/// The player counts from which a channel is marked as crowded, and as full.
	int _yellowCount = 0, _redCount = 0;
};

} // namespace Tavro
