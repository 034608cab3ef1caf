#pragma once

#include "Engine/Rendering/Letters.h"
#include "Engine/UI/Widget.h"

namespace Tavro {

/// A text in one of the theme's styles. It is laid out once for each text and area, then only drawn.
class Label : public Widget {
public:
	void Describe(Description &d) override;
	void OnCreate() override;
	void OnEnable() override;
	Vec2 Measure(float width) override;
	void Draw(Painter &painter) override;

	const std::string &Text() const { return _text; }
	virtual void SetText(std::string text);
	/// How wide and high the text is on its own: on one line for each line feed, or wrapped at a width.
	Vec2 PreferredSize(float width = 0) const;
	/// Whether all of it can be seen in its area.
	bool IsWhole();

	/// A template may give the key of a text ("lang.common.ok"); this finds the text. Asked again at each showing
	/// until it finds something, because the first screens are there before the texts are.
	static bool (*FindText)(const std::string &key, std::string &text);

	/// How the theme writes it.
	std::string Style = "body";
	/// 0: as large as the style says.
	int FontSize = 0;
	/// Before the label is created: empty for the colour of the style.
	Tavro::Color Color{0, 0, 0, 0};
	/// Shrinks down to this size to fit its area. 0: it keeps its size.
	int Fit = 0;
	Align Side = Align::Start, Rise = Align::Center;
	bool Wrap = true;
	/// Lines that do not fit are left out.
	bool Truncate = false;
	/// False for what players wrote: it is shown letter by letter.
	bool Rich = true;

	/// The style with this label's own size and colour.
	TextStyle Look() const;

private:
	struct Laid {
		std::string text;
		bool rich;
		TextStyle shape;
		TextBox box;
		TextLayout layout;
	};
	const TextLayout &Lay(Laid &laid, Vec2 room);
	void FillIn();

	std::string _text;
	std::string _key;
	/// One for its measure, one for its area: both are asked for in every frame.
	Laid _measured, _drawn;
};

/// "left", "center", "right"; "top", "center", "bottom".
void ReadValue(Align &value, const std::string &text);

} // namespace Tavro
