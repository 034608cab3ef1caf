#include "TavroText.h"

#include "Client/UI/Widgets/Effects/TavroStyle.h"
#include "Client/UI/Widgets/Layout/FitToChildText.h"

#include <charconv>

namespace Tavro {

DESCRIBE(TavroText, Label, DisableWordWrap)

/// Every label of a template asks the text store; until that is loaded, again at each showing.
static bool FindText(const std::string &key, std::string &text)
{
	text = TextDataManager::GetText(key);
	return TextDataManager::Instance().LangDataReady;
}
[[maybe_unused]] static const bool asks = (Label::FindText = FindText);

void TavroText::OnCreate()
{
	Label::OnCreate();
	CheckFont();
}

void TavroText::SetText(std::string text)
{
	if(DisableWordWrap)
		for(size_t at = 0; (at = text.find(' ', at)) != std::string::npos;)
			text.replace(at, 1, "\u00a0");
	Customized = true;
	Label::SetText(std::move(text));
}

const std::string &TavroText::InitTextKey(Key key)
{
	SetLangKey(key);
	Owner().Get<TavroStyle>().If([&](TavroStyle &style) {
		style.Uid = key.Uid;
		style.UidString = key.Text;
	});
	return Text();
}

void TavroText::SetFitToChildLabelText(std::string text)
{
	if(Ref<FitToChildText> frame = Owner().Get<FitToChildText>())
		frame->SetText(std::move(text));
	else
		SetText(std::move(text));
}

double TavroText::Widen(float number)
{
	char digits[32];
	const char *end = std::to_chars(std::begin(digits), std::end(digits), number, std::chars_format::general, 7).ptr;
	double widened = number;
	std::from_chars(digits, end, widened);
	return widened;
}

void TavroText::SetNumber(const Number &number)
{
	SetText(
	    std::visit([](auto n) { return TavroString::Format(std::is_integral_v<decltype(n)> ? "{0:N0}" : "{0}", n); }, number));
}

void TavroText::SetRequirement(const Number &requirement, const Number &)
{
	SetNumber(requirement);
}

void TavroText::CheckFont()
{
	const std::string &language = TextDataManager::Instance().LangCode();
	_growth = language == "th" ? 1.1f : 1;
	if(language != "th" && language != "zh" && language != "tw" && language != "de" && language != "fr" && language != "pt")
		return;
	// Larger letters are not cut at the bottom.
	if(!Fit)
		Truncate = false;
}

} // namespace Tavro
