#pragma once

#include "Client/UI/Popup/TavroPopup.h"

namespace Tavro {

class TextInput;
struct WebAnswer;

/// A developer names any player; the game server tells of that party, and the device fights it in the arena.
class TestPvpDungeonSettingPopup : public TavroPopup {
public:
	void Describe(Description &d) override;

	using TavroPopup::Invalidate;
	/// The callback gets what the server has told, before the fight.
	void Invalidate(Callback<const std::string &> pvpDungeonCallback);
	void OnClickStartButton();
	void OnCloseButton() { Close(); }
	void EnableStartButton(bool enabled);
	static void ShowErrorMessage(const std::string &errorMessage);
	static void LoadPvpScene();
	/// The name that was fought last.
	void Load();
	void Save() const;

	Ref<TextInput> NicknameInput;
	Ref<TavroButton> StartButton;

private:
	void OnPvpCharacter(const std::string &address, const WebAnswer &answer);

	Callback<const std::string &> _callback;
};

} // namespace Tavro
