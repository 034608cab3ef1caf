#pragma once

#include "Client/UI/Popup/TavroPopup.h"
#include "Engine/UI/Toggle.h"

namespace Tavro {

/// One language, named in its own words.
class LanguageToggle : public Component {
public:
	void Describe(Description &d) override;

	/// Languages go by two codes: the data's settings say "zh-cn" where the game says "zh".
	static std::string CurCode(std::string_view configCode);
	static bool IsKnown(std::string_view configCode);

	void Invalidate(std::string configCode, std::string_view currentGameCode, Callback<const std::string &, bool> callback);
	void OnCheck(bool on) { _callback(LangCode, on); }

	Ref<Toggle> Selector;
	Ref<TavroText> Caption;
	/// The language's code in the data's settings.
	std::string LangCode;

private:
	Callback<const std::string &, bool> _callback;
};

/// Lets the player choose the language of the game. What follows is up to whoever opened it: the texts on the screen stay as
/// they are.
class LanguageSelectPopup : public TavroPopup {
public:
	void Describe(Description &d) override;

	using TavroPopup::Invalidate;
	void Invalidate(Callback<> callback);
	void OnOk();

	std::vector<Ref<LanguageToggle>> Toggles;
	Ref<TavroButton> OkButton;

private:
	void OnToggle(const std::string &code, bool on);
	void EnableOk(bool enable);

	std::string _newCode;
	Callback<> _callback;
};

} // namespace Tavro
