#pragma once

#include "Client/UI/Widgets/Images/TavroImage.h"
#include "Client/UI/Widgets/Text/TavroText.h"
#include "Client/qorn/Records.h"

namespace Tavro {

enum class ConnectionType { GameCenter, Qorn, Apple, Google, GooglePlay, Facebook };
inline std::span<const std::string_view> WordsOf(ConnectionType)
{
	static constexpr std::string_view words[] = {"GameCenter", "Qorn", "Apple", "Google", "GooglePlay", "Facebook"};
	return words;
}

/// The button of one identity provider: links the account, or unlinks it after a confirmation.
class QornIdpConnection : public Component {
public:
	static constexpr Color DimmedColor{144, 144, 144}, ConnectColor{255, 255, 255};

	void Describe(Description &d) override;

	/// Hides without a player. The callback runs when the links have changed.
	void Invalidate(const Qorn::AccountV2::PlayerInfo *playerInfo, Callback<> callback);
	void OnClick();
	/// Whether the player has linked the provider of a type.
	bool CheckConnected(ConnectionType type) const;
	/// Like `CheckConnected`, but `Apple` stands for Game Center.
	bool CheckProvider(ConnectionType type) const;
	/// True if another link would remain.
	bool CanDisconnect() const;

	ConnectionType Type = ConnectionType::Qorn;
	Ref<TavroImage> Cover, Logo;
	Ref<TavroText> Caption;

private:
	void UpdateConnectState();
	void Disconnect();
	void DoDisconnect();
	/// `failure`: the message for the player if the change fails.
	Callback<bool> OnChange(std::string_view failure);

	bool _connected = false;
	std::shared_ptr<const Qorn::AccountV2::PlayerInfo> _playerInfo;
	Callback<> _callback;
};

} // namespace Tavro
