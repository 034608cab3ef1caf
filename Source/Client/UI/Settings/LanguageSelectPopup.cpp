#include "LanguageSelectPopup.h"

#include "Client/Game/User/Settings/SettingManager.h"
#include "Client/Managers/QornSDKManager.h"
#include "GameDataManager/Tables/GameDataManager.h"

#include <messages.h>

namespace Tavro {

DESCRIBE(LanguageToggle, Component, Selector, Caption, OnCheck)
DESCRIBE(LanguageSelectPopup, TavroPopup, Toggles, OkButton, OnOk)

namespace {

struct Language {
	std::string_view ConfigCode, GameCode, Name;
};
constexpr Language Known[] = {{"ko", "ko", "한국어"},      {"en", "en", "English"},    {"zh-cn", "zh", "简体中文"},
                              {"zh-tw", "tw", "繁体中文"}, {"de", "de", "German"},     {"fr", "fr", "French"},
                              {"th", "th", "Thai"},        {"id", "id", "Indonesian"}, {"pt", "pt", "Portuguese"}};

const Language *Find(std::string_view configCode)
{
	const auto *found = std::ranges::find(Known, configCode, &Language::ConfigCode);
	return found == std::end(Known) ? nullptr : found;
}

} // namespace

bool LanguageToggle::IsKnown(std::string_view configCode)
{
	return Find(configCode);
}

std::string LanguageToggle::CurCode(std::string_view configCode)
{
	const Language *language = Find(configCode);
	return std::string(language ? language->GameCode : configCode);
}

void LanguageToggle::Invalidate(std::string configCode, std::string_view currentGameCode,
                                Callback<const std::string &, bool> callback)
{
	LangCode = std::move(configCode);
	const std::string code = CurCode(LangCode);
	_callback = {};
	Selector.If([&](Toggle &selector) { selector.SetIsOnWithoutNotify(code == currentGameCode); });
	_callback = std::move(callback);
	Caption.If([&](TavroText &caption) {
		const auto *message = GameDataManager::GetData<GameData::SystemMessageInfoSpec>("system_message.language." + code);
		const Language *language = Find(LangCode);
		if(message && !message->Message().empty())
			caption.SetText(message->Message());
		else
			caption.SetText(language ? std::string(language->Name) : LangCode);
	});
}

void LanguageSelectPopup::Invalidate(Callback<> callback)
{
	_callback = std::move(callback);
	_newCode.clear();
	EnableOk(false);
	const auto *supported = GameDataManager::GetConfig("config.option.language.support");
	if(!supported) {
		TavroLog::LogError("config.option.language.support must be specified");
		return Close();
	}
	const std::string current = LanguageToggle::CurCode(SettingManager::Instance().CurrentLanguage());
	const auto &codes = supported->ArrayValue();
	for(int i = 0; i < int(Toggles.size()); ++i)
		Toggles[size_t(i)].If([&](LanguageToggle &toggle) {
			toggle.Owner().SetActive(i < codes.size());
			if(i >= codes.size())
				return;
			toggle.Invalidate(codes[i].StringValue(), current,
			                  {this, [this](const std::string &code, bool on) { OnToggle(code, on); }});
		});
}

void LanguageSelectPopup::EnableOk(bool enable)
{
	OkButton.If([=](TavroButton &button) { button.Interactable = enable; });
}

void LanguageSelectPopup::OnToggle(const std::string &code, bool on)
{
	if(!on)
		return;
	_newCode = code;
	EnableOk(true);
}

void LanguageSelectPopup::OnOk()
{
	EnableOk(false);
	if(!LanguageToggle::IsKnown(_newCode))
		return;
	const std::string code = LanguageToggle::CurCode(_newCode);
	SettingManager::Instance().SetCurrentLanguage(code);
	QornSDKManager::ChangeLanguage(code);
	_callback();
	Close();
}

} // namespace Tavro
