#pragma once

#include "Client/Game/User/Records.h"
#include "Client/UI/Widgets/Buttons/TavroButton.h"
#include "Engine/UI/TextInput.h"
#include "HttpConnection/ServerSetting.h"

namespace Tavro::Protocol {
class ResUserQornSignIn;
class ResUserSignIn;
} // namespace Tavro::Protocol

namespace Tavro {

/// Signs the player in. On a phone the platform says who he is, and nothing is asked; on the desktop he writes his name.
/// Either way the game goes on with the choice of a character, or with the making of the first.
class LoginPanel : public Component {
public:
	void Describe(Description &d) override;
	void OnCreate() override;
	void OnEnable() override;
	void OnStart() override;

	void OnSignUp();
	void OnSignIn();
	void OnHackQornLogin();

	Ref<Object> ManualUI, HackButton;
	Ref<TextInput> Nickname;

private:
	// By the platform.
	void CheckQornUserExists();
	void AskServerForUser();
	void SignUpQorn();
	void SignInQorn();
	void AskForRetry();
	/// After a request that got no answer: on a phone there is nothing else to press.
	Callback<bool> OrRetry();

	/// Empty, after a word to the player, when he has not written any.
	std::string AskForNickname() const;
	/// Both kinds of sign-in bring the same.
	template <class Answer> void OnSignInComplete(const Answer &answer);
	Routine SignInCompleteProc(bool hasCharacters);

	std::optional<ServerSetting> _serverSetting;
	/// Somebody is on his way in.
	bool _isSigningIn = false;
};

} // namespace Tavro
