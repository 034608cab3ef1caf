#pragma once

#include "Engine/UI/Label.h"
#include "Engine/UI/Selectable.h"

namespace Tavro {

/// A line that the player writes, with whatever input method the device has. It takes the keyboard when it is
/// touched, and gives it back at the enter key or when something else is touched.
class TextInput : public Selectable {
public:
	void Describe(Description &d) override;
	void OnCreate() override;
	void OnFrame(float seconds) override;
	void OnDisable() override;
	void OnPointerClick(const PointerEvent &event) override;
	void PrepareContent(Painter::Scope &scope) override { scope.Clip(Owner().Area); }
	void DrawOver(Painter &painter) override;

	const std::string &Text() const { return _text; }
	/// Tells everybody who listens, when it changes anything.
	void SetText(std::string text);
	void SetTextWithoutNotify(std::string text);
	bool IsFocused() const { return _focused; }
	void Focus();
	/// Ends the writing; what stands there is submitted.
	void Blur();

	BoundEvent<std::string> Changed, Submitted;
	/// In characters; 0: no limit.
	int Limit = 0;
	/// Shown as dots.
	bool IsMasked = false;
	bool OnlyDigits = false;
	/// What is written, and what stands there while nothing is.
	Ref<Label> Written, Hint;

private:
	void Insert(const std::string &letters);
	void Press(SDL_Keysym key);
	void Show();
	std::string Masked(const std::string &text) const;

	std::string _text;
	/// The unfinished syllable of an input method.
	std::string _composition;
	/// In bytes, always between two characters.
	size_t _caret = 0;
	bool _focused = false;
	float _blink = 0;
};

} // namespace Tavro
