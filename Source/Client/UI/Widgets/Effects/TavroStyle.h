#pragma once

#include "Client/UI/Widgets/Text/TavroText.h"

namespace Tavro {

/// Stands beside a label and finds its text, by a key or, for a text that nobody has translated yet, from the template.
class TavroStyle : public Component {
public:
	void Describe(Description &d) override;
	void OnCreate() override;
	void OnEnable() override;

	void RefreshTarget();
	/// `applyOnly`: only with a key.
	void UpdateUIText(bool applyOnly);
	std::string Text() const { return _text ? _text->Text() : std::string(); }
	// The label's look, for tools. Without a label the getters give defaults and the setters do nothing.
	void SetText(std::string text);
	int FontSize() const { return _text ? _text->Look().Size : 30; }
	/// A label that shrinks to fit goes down to four fifths of this size.
	void SetFontSize(int size);
	/// A text style of the theme, which stands for both the font and its style.
	std::string FontStyle() const { return _text ? _text->Style : "body"; }
	void SetFontStyle(std::string style);
	std::string Font() const { return _text ? _text->Look().Font : std::string(); }
	Tavro::Color Color() const { return _text ? _text->Color : Tavro::Color(); }
	void SetColor(Tavro::Color color);

	std::string UidString;
	/// Takes precedence over the key.
	uint64_t Uid = 0;
	/// The text of the template is final.
	bool Freeze = false;

private:
	Ref<Label> _text;
	Ref<TavroText> _tavroText;
};

} // namespace Tavro
