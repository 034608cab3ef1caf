#include "Image.h"

#include "Engine/Rendering/Drawing.h"

#include <algorithm>
#include <array>

namespace Tavro {

DESCRIBE(Image, Widget, Frame, Icon, Tint, Shade, Across, Color, Scaling, Amount, Filling, Grey, Brightness, Blocks)

bool Image::IsSolid(Vec2 point) const
{
	return Blocks && Owner().Area.Contains(point);
}

void Image::Draw(Painter &painter)
{
	if(Color.a == 0 || Amount <= 0)
		return;
	Painter::Scope scope(painter);
	scope->Grey = std::max(scope->Grey, Grey);
	scope->Brightness *= Brightness;
	if(Flat.a)
		scope->Flat = Flat;

	Rect area = Owner().Area;
	Drawing &drawing = Drawing::Get();
	// A gradient may begin with a transparent colour.
	Tavro::Color top = Tint.a || Shade.a ? Tint : Tavro::Color(), bottom = Shade.a || Across ? Shade : top;
	if(!Frame.empty()) {
		Tavro::Sprite frame = drawing.Theme.Frame(Frame);
		if(!Sprite && Icon.empty()) {
			frame.Top = frame.Top * top;
			frame.Bottom = frame.Bottom * bottom;
		}
		DrawPicture(painter, frame, area);
	}
	if(Sprite)
		DrawPicture(painter, Sprite, area);
	else if(!Icon.empty()) {
		Tavro::Sprite icon = drawing.Pictures.Icon(Icon);
		icon.Top = top;
		icon.Bottom = bottom;
		DrawPicture(painter, icon, area);
	}
	else if(Frame.empty() && (Tint.a || Shade.a)) {
		if(!Across) {
			Tavro::Sprite plain = painter.White();
			plain.Top = top;
			plain.Bottom = bottom;
			return painter.DrawFilled(plain, area, Filling, Amount, Color);
		}
		const Painter::Point corners[] = {{{area.x, area.y}, top * Color},
		                                  {{area.x, area.Top()}, top * Color},
		                                  {{area.Right(), area.y}, bottom * Color},
		                                  {{area.Right(), area.Top()}, bottom * Color}};
		painter.Mesh(corners, std::array{0, 1, 2, 1, 2, 3});
	}
}

void Image::DrawPicture(Painter &painter, const Tavro::Sprite &sprite, Rect area) const
{
	Painter::Scope scope(painter);
	if(Scaling != Shape::Stretch && sprite.Border == 0 && area.w > 0 && area.h > 0) {
		if(Scaling == Shape::Cover)
			scope.Clip(area);
		float across = area.w / sprite.Picture->Width, down = area.h / sprite.Picture->Height;
		float scale = Scaling == Shape::Fit ? std::min(across, down) : std::max(across, down);
		Vec2 size{sprite.Picture->Width * scale, sprite.Picture->Height * scale};
		area = {area.Center().x - size.x / 2, area.Center().y - size.y / 2, size.x, size.y};
	}
	if(Amount < 1)
		painter.DrawFilled(sprite, area, Filling, Amount, Color);
	else
		painter.Draw(sprite, area, Color);
}

} // namespace Tavro
