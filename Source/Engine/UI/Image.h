#pragma once

#include "Engine/UI/Widget.h"

namespace Tavro {

/// A picture, a frame of the theme, an icon of the pack, or a plain colour; of several the frame lies below. Without
/// any of them it is not seen, but still takes the touches of its area.
class Image : public Widget {
public:
	/// How a picture without a border is fitted into an area of another aspect ratio.
	enum class Shape { Fit, Cover, Stretch };

	void Describe(Description &d) override;
	void Draw(Painter &painter) override;
	bool IsSolid(Vec2 point) const override;

	/// By name, from the theme and the icon pack.
	std::string Frame, Icon;
	/// Colours an icon, or the plain area, from the top to the bottom. Without a shade all of it is tinted alike.
	Tavro::Color Tint{0, 0, 0, 0}, Shade{0, 0, 0, 0};
	/// Makes the plain area's gradient horizontal. Such an area is always full.
	bool Across = false;
	/// Set by code, in place of an icon.
	Tavro::Sprite Sprite;
	/// Multiplies the whole image.
	Tavro::Color Color;
	Shape Scaling = Shape::Fit;
	/// The fill amount, and the fill direction.
	float Amount = 1;
	Painter::Filling Filling = Painter::Filling::Right;
	/// Desaturation from 0 to 1; brightness; and a flat colour, used when its alpha is not 0.
	float Grey = 0, Brightness = 1;
	Tavro::Color Flat{0, 0, 0, 0};
	/// False lets touches pass through.
	bool Blocks = true;

private:
	void DrawPicture(Painter &painter, const Tavro::Sprite &sprite, Rect area) const;
};

inline std::span<const std::string_view> WordsOf(Image::Shape)
{
	static constexpr std::string_view words[] = {"fit", "cover", "stretch"};
	return words;
}
inline std::span<const std::string_view> WordsOf(Painter::Filling)
{
	static constexpr std::string_view words[] = {"right", "left", "up", "down", "clockwise"};
	return words;
}

} // namespace Tavro
