#pragma once

#include "Engine/UI/Label.h"
#include "Engine/UI/Selectable.h"

namespace Tavro {

/// A single-line text field with input method support. It takes the focus when touched, and loses it on Enter or a touch
/// elsewhere.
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
	/// Raises the change event if the text changes.
	void SetText(std::string text);
	void SetTextWithoutNotify(std::string text);
	bool IsFocused() const { return _focused; }
	void Focus();
	/// Ends editing and submits the text.
	void Blur();

	BoundEvent<std::string> Changed, Submitted;
	/// In characters; 0: no limit.
	int Limit = 0;
	/// Shown as dots.
	bool IsMasked = false;
	bool OnlyDigits = false;
	/// The labels of the text and of the placeholder.
	Ref<Label> Written, Hint;

private:
	void Insert(const std::string &letters);
	void Press(SDL_Keysym key);
	void Show();
	std::string Masked(const std::string &text) const;

	std::string _text;
	/// The unfinished syllable of an input method.
	std::string _composition;
	/// The caret as a byte offset, always on a character boundary.
	size_t _caret = 0;
	bool _focused = false;
	float _blink = 0;
};

} // namespace Tavro
