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
	/// False when the text is clipped or overflows.
	bool IsWhole();

	/// Resolves a text key from a template ("lang.common.ok"). Retried on each showing until it succeeds, because the first
	/// screens appear before the texts are loaded.
	static bool (*FindText)(const std::string &key, std::string &text);

	/// The name of a text style in the theme.
	std::string Style = "body";
	/// 0 uses the style's size.
	int FontSize = 0;
	/// A label that is created with the default gets the colour of its style.
	Tavro::Color Color{0, 0, 0, 0};
	/// Shrinks down to this size to fit its area. 0: it keeps its size.
	int Fit = 0;
	Align Side = Align::Start, Rise = Align::Center;
	bool Wrap = true;
	/// Lines that do not fit are left out.
	bool Truncate = false;
	/// Whether markup is parsed. Set it to false for players' text.
	bool Rich = true;

	/// The style with this label's own size and colour.
	TextStyle Look() const;

protected:
	/// Enlarges the letters, for a language that needs it. A clone decides for itself.
	float _growth = 1;

private:
	struct CachedLayout {
		std::string text;
		bool rich;
		TextStyle shape;
		TextBox box;
		TextLayout layout;
	};
	const TextLayout &LayOut(CachedLayout &cached, Vec2 room);
	void FillIn();

	std::string _text;
	std::string _key;
	/// Cached layouts for measuring and for drawing: both are needed in every frame.
	CachedLayout _measured, _drawn;
};

/// "left", "center", "right"; "top", "center", "bottom".
void ReadValue(Align &value, const std::string &text);

} // namespace Tavro
