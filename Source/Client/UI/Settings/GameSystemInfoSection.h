#pragma once

#include "Client/UI/Popup/TavroPopup.h"
#include "Client/UI/Screens/Errand.h"

#include <filesystem>

namespace Tavro {

class QornIdpConnection;

/// Shows the player's account, and the buttons for the publisher's pages, for signing out and for deleting the account. On a
/// phone the account comes from the platform, elsewhere from the game server.
class GameSystemInfoSection : public Component {
public:
	void Describe(Description &d) override;

	void Invalidate();
	void OnChangeCharacter();
	void OnChangeLanguage();
	void OnQorn();
	void OnInquiry();
	void OnCommunity();
	void OnPrivacyPolicy();
	void OnHelp();
	void OnCredit();
	void OnOpenSourceLicence();
	void OnLogout();
	void OnDeleteUser();

	/// The file in which the picture from this address is cached.
	static std::filesystem::path PortraitFile(std::string_view address);

	Ref<TavroImage> Portrait;
	Ref<TavroText> Name, PlayerId, CompanyInfo, Version;
	std::vector<Ref<QornIdpConnection>> Connections;
	Ref<TavroButton> LogoutButton, DeleteAccount;

private:
	void ShowAccount();
	/// Called when the linked accounts or the profile have changed.
	void InvalidateQornInfo();
	Routine SetPortrait(std::string address);
	void ResCheckDelete(const Protocol::ResUserCheckDelete &answer);
	void DoDeleteUser();

	RoutineHandle _portrait;
	Errand _deletion;
};

/// Why an account can't be deleted yet, and which characters are in the way.
class UserDeletePopup : public TavroPopup {
public:
	void Describe(Description &d) override;

	using TavroPopup::Invalidate;
	void Invalidate(const google::protobuf::RepeatedPtrField<Protocol::CharacterDeleteState> &states);
	void OnOk() { Close(); }

	Ref<TavroText> Message, ErrorDetail;
};

} // namespace Tavro
