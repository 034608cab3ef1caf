/*
 * Edits a line of UTF-8 text, with the caret as a byte offset into it. While focused, `OnFrame`
 * hands typed text to `Insert` and keys to `Press`, and only displays unfinished compositions.
 * Edits go through `SetText` to `SetTextWithoutNotify`, which corrects the caret and refreshes the
 * labels. `Blur` submits the text, so Enter, losing the selection and being disabled all submit
 * it.
 */
#include "TextInput.h"

#include "Engine/Rendering/Drawing.h"

#include <SDL_clipboard.h>
#include <SDL_keyboard.h>

#include <algorithm>
#include <cmath>

namespace Tavro {

static const Registered<TextInput> registeredTextInput("TextInput");

void TextInput::Describe(Description &d)
{
	using Self = TextInput;
	Selectable::Describe(d);
	d.Add("Text", *this, &Self::_text);
	FOR_EACH(DESCRIBE_MEMBER, Changed, Submitted, Limit, IsMasked, OnlyDigits, Written, Hint)
}

static bool IsInside(char byte)
{
	// UTF-8 continuation bytes start with the bits 10: "é" is C3 A9, and only A9 matches.
	return (byte & 0xC0) == 0x80;
}

static size_t Next(const std::string &text, size_t at)
{
	while(++at < text.size() && IsInside(text[at]))
		;
	// From the end of the text the step overshoots by one, so it is cut back to the size.
	return std::min(at, text.size());
}

static size_t Previous(const std::string &text, size_t at)
{
	while(at > 0 && IsInside(text[--at]))
		;
	return at;
}

static size_t CountLetters(const std::string &text)
{
	return std::ranges::count_if(text, [](char byte) { return !IsInside(byte); });
}

void TextInput::OnCreate()
{
	Written.If([](Label &written) { written.Rich = written.Wrap = false; });
	Show();
}

void TextInput::OnDisable()
{
	Selectable::OnDisable();
	Blur();
}

void TextInput::OnPointerClick(const PointerEvent &event)
{
	if(!CanBeUsed())
		return;
	Focus();
	// The caret goes where the finger points.
	if(!Written)
		return;
	Rect area = Written->Owner().Area;
	float x = (Written->Owner().ScreenTransform().Inverse() * event.Position).x - area.x;
	_caret = 0;
	float before = 0;
	// Measures ever longer prefixes and stops at the first letter whose middle lies right of the
	// touch. With prefix widths of 10 and 20, a touch at 12 is left of the middle at 15, so the
	// caret stays after the first letter.
	for(size_t next = 0; next < _text.size();) {
		next = Next(_text, next);
		float width = Drawing::Get().Letters.Measure(Letters::Plain(Masked(_text.substr(0, next))), Written->Look()).x;
		if((before + width) / 2 > x)
			break;
		before = width;
		_caret = next;
	}
}

void TextInput::Focus()
{
	Select();
	_caret = _text.size();
	_blink = 0;
	// When it already has the focus, only the caret moves to the end; text input is started once.
	if(std::exchange(_focused, true))
		return;
	SDL_Rect place = Input::Get().ToWindow(Owner().ScreenArea());
	SDL_SetTextInputRect(&place);
	SDL_StartTextInput();
	Show();
}

void TextInput::Blur()
{
	// The flag falls before the event is raised, so a listener that calls `Blur` again can't
	// submit twice.
	if(!std::exchange(_focused, false))
		return;
	SDL_StopTextInput();
	_composition.clear();
	Show();
	Submitted.Fire(*this, _text);
}

void TextInput::OnFrame(float)
{
	if(!_focused)
		return;
	if(!IsSelected())
		return Blur();
	_blink = std::fmod(_blink + 1 / 60.f, 1.f);
	// A copy: a listener may take the focus away.
	for(const Input::Typed &typed : std::vector(Input::Get().Typing()))
		if(!_focused)
			return;
		else if(typed.Kind == Input::Typed::Composition) {
			// Until this is empty again, key presses are skipped: they belong to the input method.
			_composition = typed.Letters;
			Show();
		}
		else if(typed.Kind == Input::Typed::Text) {
			_composition.clear();
			Insert(typed.Letters);
		}
		else if(_composition.empty())
			Press(typed.Pressed);
}

void TextInput::Press(SDL_Keysym key)
{
	std::string text = _text;
	_blink = 0;
	switch(key.sym) {
	case SDLK_BACKSPACE: {
		// At the start of the text this erases nothing, and `SetText` then raises no event.
		size_t from = Previous(text, _caret);
		text.erase(from, _caret - from);
		_caret = from;
		return SetText(std::move(text));
	}
	case SDLK_DELETE:
		text.erase(_caret, Next(text, _caret) - _caret);
		return SetText(std::move(text));
	case SDLK_LEFT:
		_caret = Previous(_text, _caret);
		return;
	case SDLK_RIGHT:
		_caret = Next(_text, _caret);
		return;
	case SDLK_HOME:
		_caret = 0;
		return;
	case SDLK_END:
		_caret = _text.size();
		return;
	case SDLK_RETURN:
	case SDLK_KP_ENTER:
		// Gives up the selection too, as the field would otherwise stay selected without being
		// focused.
		EventSystem::Get().Select(nullptr);
		Blur();
		return;
	case SDLK_v:
		if(key.mod & (KMOD_CTRL | KMOD_GUI))
			if(char *pasted = SDL_GetClipboardText()) {
				Insert(pasted);
				// SDL hands over ownership of the clipboard text.
				SDL_free(pasted);
			}
		return;
	}
}

void TextInput::Insert(const std::string &letters)
{
	std::string more, text = _text;
	for(size_t at = 0, next; at < letters.size(); at = next) {
		next = Next(letters, at);
		// Drops control characters, so pasted line breaks can't enter the line. The cast matters
		// where char is signed: bytes of multi-byte letters would be negative and fail the test.
		bool welcome = uint8_t(letters[at]) >= ' ' && (!OnlyDigits || (letters[at] >= '0' && letters[at] <= '9'));
		if(welcome && (!Limit || CountLetters(text + more) < size_t(Limit)))
			more += letters.substr(at, next - at);
	}
	text.insert(_caret, more);
	_caret += more.size();
	SetText(std::move(text));
}

void TextInput::SetText(std::string text)
{
	bool changes = text != _text;
	SetTextWithoutNotify(std::move(text));
	if(changes)
		Changed.Fire(*this, _text);
}

void TextInput::SetTextWithoutNotify(std::string text)
{
	_text = std::move(text);
	// The new text may be shorter than the old, or have a letter's middle at the caret's offset;
	// the caret then steps back to a boundary.
	_caret = std::min(_caret, _text.size());
	while(_caret > 0 && _caret < _text.size() && IsInside(_text[_caret]))
		--_caret;
	Show();
}

std::string TextInput::Masked(const std::string &text) const
{
	std::string dots;
	for(size_t i = IsMasked ? CountLetters(text) : 0; i > 0; --i)
		dots += "•";
	return IsMasked ? dots : text;
}

void TextInput::Show()
{
	std::string shown = Masked(_text);
	// The masked prefix gives the offset because a dot takes three bytes: after two masked ASCII
	// letters the composition goes in at byte 6, not 2.
	if(!_composition.empty())
		shown.insert(Masked(_text.substr(0, _caret)).size(), _composition);
	Hint.If([&](Label &hint) { hint.Owner().SetActive(shown.empty() && !_focused); });
	Written.If([&](Label &written) { written.SetText(shown); });
}

void TextInput::DrawOver(Painter &painter)
{
	if(!_focused || !Written)
		return;
	Letters &letters = Drawing::Get().Letters;
	TextStyle look = Written->Look();
	Object &line = Written->Owner();
	std::string before = Masked(_text.substr(0, _caret));
	float start = letters.Measure(Letters::Plain(before), look).x, width = letters.Measure(_composition, look).x,
	      at = start + width;
	// A long line moves so that the caret stays in view.
	line.Offset.x = std::min(0.f, line.Area.w - at - 4);
	// In an area 200 wide with the caret at 230, the offset is -34; the caret and the underline
	// shift with the text.
	float x = line.Area.x + line.Offset.x, middle = line.Area.Center().y;
	if(width > 0)
		painter.Fill({x + start, middle - look.Size * .62f, width, 3}, look.Color);
	if(_blink < .55f)
		painter.Fill({x + at, middle - look.Size * .6f, 3, look.Size * 1.2f}, Drawing::Get().Theme.Color("gold"));
}

} // namespace Tavro
