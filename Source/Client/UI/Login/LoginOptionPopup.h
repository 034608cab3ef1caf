#pragma once

#include "Client/UI/Popup/TavroPopup.h"

namespace Tavro {

/// What can be set before anybody has signed in.
class LoginOptionPopup : public TavroPopup {
public:
	void Describe(Description &d) override;

	/// The callback comes after a change that wants texts and data to be loaded anew.
	void Invalidate(Callback<bool> callback);

	void OnPreference();
	void OnChangeLanguage();
	void OnQornHelp();
	void OnResetData();
	void OnLogOut();

	/// Nobody is signed in on the title screen.
	Ref<Object> LogOutButton;

private:
	void Finish(std::string_view toastKey, bool reset);

	Callback<bool> _callback;
};

/// Deletes all downloads and settings, for a player whose data is corrupt.
class ResetDataPopup : public TavroPopup {
public:
	void Describe(Description &d) override;

	void Invalidate(Callback<bool> callback) { _callback = std::move(callback); }
	void OnReset();

private:
	Routine ResetProc();

	Callback<bool> _callback;
	RoutineHandle _reset;
};

} // namespace Tavro
