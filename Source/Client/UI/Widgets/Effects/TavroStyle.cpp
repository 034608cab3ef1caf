/*
 * Finds the label on its object, strips the marks from its text and looks up the final text by
 * Uid, then by UidString, with the stripped text as fallback. A leading "$" marks a text without a
 * key. Creation does this first; enabling repeats it while the text still carries a mark, for
 * instance because the language data was not ready before.
 */
#include "TavroStyle.h"

#include <algorithm>

namespace Tavro {

DESCRIBE(TavroStyle, Component, UidString, Uid, Freeze)

void TavroStyle::RefreshTarget()
{
	_text = Owner().Get<Label>();
	_tavroText = Owner().Get<TavroText>();
}

void TavroStyle::OnCreate()
{
	RefreshTarget();
	if(!Freeze)
		UpdateUIText(false);
}

void TavroStyle::OnEnable()
{
	if(!_tavroText || _tavroText->Customized)
		return;
	const std::string text = _tavroText->Text();
	// A frozen text only loses its "$" and is never looked up.
	if(Freeze && text.starts_with('$'))
		_tavroText->SetText(text.substr(1));
	else if(!Freeze && (text.starts_with('$') || text.starts_with(TextDataManager::MissingMark)))
		UpdateUIText(false);
}

void TavroStyle::UpdateUIText(bool applyOnly)
{
	// Text() is also empty without a label, so _text can be used below unchecked.
	if(!TextDataManager::Instance().LangDataReady || Text().empty())
		return;
	std::string fallback = Text();
	// Marks come off first, so that repeated runs don't pile them up: "$Start" becomes "start",
	// and without a key "$start" again. Bytes from 128 up stay as they are, which keeps multi-byte
	// characters whole.
	if(fallback.starts_with('$')) {
		fallback.erase(0, 1);
		std::ranges::transform(fallback, fallback.begin(),
		                       [](unsigned char letter) { return char(letter < 128 ? std::tolower(letter) : letter); });
	}
	else if(fallback.starts_with(TextDataManager::MissingMark))
		for(size_t at; (at = fallback.find(TextDataManager::MissingMark)) != std::string::npos;)
			fallback.erase(at, TextDataManager::MissingMark.size());

	if(Uid)
		_text->SetText(TextDataManager::GetText(Uid, fallback));
	else if(!UidString.empty())
		_text->SetText(TextDataManager::GetText(UidString, fallback));
	else if(!applyOnly && _tavroText && !_tavroText->Customized)
		_text->SetText("$" + fallback);
}

void TavroStyle::SetText(std::string text)
{
	if(_text)
		_text->SetText(std::move(text));
}

void TavroStyle::SetFontSize(int size)
{
	if(!_text)
		return;
	// Size 30 gives a Fit of 24. A Fit of zero stays zero, so a label that doesn't shrink won't
	// begin to.
	_text->FontSize = size;
	if(_text->Fit)
		_text->Fit = size * 4 / 5;
}

void TavroStyle::SetFontStyle(std::string style)
{
	if(_text)
		_text->Style = std::move(style);
}

void TavroStyle::SetColor(Tavro::Color color)
{
	if(_text)
		_text->Color = color;
}

} // namespace Tavro
