/*
 * Turns a text, or a key that stands for one, into letters in a theme style. Measuring and drawing
 * each keep their own layout, which is made again only when the text, its shape, its box or the
 * letters behind it have changed. Colours are added when drawing, so a fading label keeps its
 * layout.
 */
#include "Label.h"

#include "Engine/Rendering/Drawing.h"

#include <cmath>

namespace Tavro {

static const Registered<Label> registeredLabel("Label");

void Label::Describe(Description &d)
{
	using Self = Label;
	Widget::Describe(d);
	d.Add("Text", *this, &Self::_text);
	FOR_EACH(DESCRIBE_MEMBER, Style, FontSize, Color, Fit, Side, Rise, Wrap, Truncate, Rich)
}

bool (*Label::FindText)(const std::string &key, std::string &text) = nullptr;

void ReadValue(Align &value, const std::string &text)
{
	if(text == "left" || text == "top")
		value = Align::Start;
	else if(text == "center")
		value = Align::Center;
	else if(text == "right" || text == "bottom")
		value = Align::End;
	else
		Unreadable(text, "left, center, right, top or bottom");
}

void Label::OnCreate()
{
	// The key also stays in _text, and is what the label shows until the lookup succeeds.
	if(_text.starts_with("lang."))
		_key = _text;
	if(Color == Tavro::Color{0, 0, 0, 0})
		Color = Drawing::Get().Theme.Text(Style).Color;
}

void Label::OnEnable()
{
	FillIn();
}

void Label::FillIn()
{
	if(!_key.empty() && FindText && FindText(_key, _text))
		_key.clear();
}

void Label::SetText(std::string text)
{
	// A key still waiting would otherwise replace the new text at the next OnEnable.
	_key.clear();
	_text = std::move(text);
}

TextStyle Label::Look() const
{
	TextStyle look = Drawing::Get().Theme.Text(Style);
	if(FontSize)
		look.Size = FontSize;
	// The fraction is cut off: size 25 with a growth of 1.5 becomes 37.
	look.Size = int(float(look.Size) * _growth);
	// Each channel keeps the style's ratio of shade to colour: a style going from 200 to 100 turns
	// the label's 80 into 40. Results stop at 255, and where the style's channel is 0 the label's
	// own value is used.
	if(Color != look.Color && Color != Tavro::Color{0, 0, 0, 0}) {
		// Apply the style's gradient to the label's own colour.
		auto shade = [](int to, int from, int other) { return uint8_t(from ? std::min(255, other * to / from) : other); };
		look.Shade = {shade(look.Shade.r, look.Color.r, Color.r), shade(look.Shade.g, look.Color.g, Color.g),
		              shade(look.Shade.b, look.Color.b, Color.b), Color.a};
		look.Edge = look.Edge.Fade(Color.a / 255.f);
		look.Shadow = look.Shadow.Fade(Color.a / 255.f);
		look.Color = Color;
	}
	return look;
}

const TextLayout &Label::LayOut(CachedLayout &cached, Vec2 room)
{
	Letters &letters = Drawing::Get().Letters;
	// Colours may change in every frame, and do not affect the layout.
	TextStyle shape = Look();
	shape.Color = shape.Shade = shape.Edge = shape.Shadow = {};
	// Other players' text, which is not rich, may be of any length, and must not cover what is around it.
	TextBox box{room, Side, Rise, Wrap, Truncate || !Rich, Fit};
	// The returned reference points into the cache, so the next call with the same cache may
	// replace what it shows.
	if(cached.text != _text || cached.rich != Rich || !(cached.box == box) || !(cached.shape == shape) ||
	   !letters.IsCurrent(cached.layout))
		cached = {_text, Rich, shape, box, letters.LayOut(Rich ? _text : Letters::Plain(_text), shape, box)};
	return cached.layout;
}

Vec2 Label::Measure(float width)
{
	if(_text.empty())
		return {};
	const TextLayout &layout = LayOut(_measured, {width, 0});
	// Rounded up, so that an area of this size is never a fraction too narrow, which could wrap
	// the last word.
	return {std::ceil(layout.Width), std::ceil(layout.Height)};
}

Vec2 Label::PreferredSize(float width) const
{
	return Drawing::Get().Letters.Measure(Rich ? _text : Letters::Plain(_text), Look(), width);
}

bool Label::IsWhole()
{
	// Shares the cache with Draw, so asking costs no second layout while the area stays the same.
	return _text.empty() || LayOut(_drawn, Owner().Area.Size()).IsWhole;
}

void Label::Draw(Painter &)
{
	Rect area = Owner().Area;
	if(!_text.empty() && Color.a)
		Drawing::Get().Letters.Draw(LayOut(_drawn, area.Size()), Look(), {area.x, area.Top()});
}

} // namespace Tavro
