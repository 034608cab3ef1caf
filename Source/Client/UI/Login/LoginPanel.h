#pragma once

#include "Client/Game/User/Records.h"
#include "Client/UI/Screens/Errand.h"
#include "Client/UI/Widgets/Buttons/TavroButton.h"
#include "Engine/UI/TextInput.h"
#include "HttpConnection/ServerSetting.h"

namespace Tavro::Protocol {
class ResUserExists;
class ResUserQornSignIn;
class ResUserSignIn;
} // namespace Tavro::Protocol

namespace Tavro {

/// Signs the player in: on a phone through the platform, without a prompt; on the desktop by a typed name. The game then
/// continues with character selection, or with creation for a new account.
class LoginPanel : public Component {
public:
	void Describe(Description &d) override;
	void OnCreate() override;
	void OnEnable() override;
	void OnStart() override;

	void OnSignUp();
	void OnSignIn();
	void OnHackQornLogin();
	/// Signs in unless the platform blocks the account, which quits the game.
	void CheckBlacklist();

	Ref<Object> ManualUI, HackButton;
	Ref<TextInput> Nickname;

private:
	// By the platform.
	void CheckQornUserExists();
	void OnQornSignIn(bool isOk);
	void OnUserExistsComplete(const Protocol::ResUserExists &answer);
	void SignUpQorn();
	void SignInQorn();
	void OnCheckBlacklist(bool ok);

	/// The reply for the next step's request; none while a step is under way.
	template <class Answer> std::optional<Reply<Answer>> Begin(std::function<void(const Answer &)> onAnswer)
	{
		return _step.Begin<Answer>(std::move(onAnswer), [this] { OnNoAnswer(); });
	}
	/// Offers a retry on a phone, whose title screen has nothing else to press.
	void OnNoAnswer();
	Routine AskForRetryAfterDialogs();
	void AskForRetry();

	/// The typed nickname. Tells the player and returns an empty text when there is none.
	std::string AskForNickname() const;
	/// Both kinds of sign-in bring the same.
	template <class Answer> void OnSignInComplete(const Answer &answer);
	Routine SignInCompleteProc(bool hasCharacters);

	std::optional<ServerSetting> _serverSetting;
	Errand _step;
	/// True once a sign-in has succeeded.
	bool _isSigningIn = false;
};

} // namespace Tavro
