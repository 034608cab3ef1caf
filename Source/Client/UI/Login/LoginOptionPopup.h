#pragma once

#include "Client/UI/Popup/TavroPopup.h"

namespace Tavro {

/// The settings that are available before sign-in.
class LoginOptionPopup : public TavroPopup {
public:
	void Describe(Description &d) override;

	/// The callback runs after a change that requires texts and data to be loaded again.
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
