#pragma once

#include "Engine/Rendering/FrameStyle.h"
#include "Engine/Rendering/Letters.h"
#include "Engine/Rendering/Particles.h"

namespace Tavro {

/// The look of a 3D backdrop: light, atmosphere, ground and distant scenery.
struct PlaceStyle {
	Color Sky{14, 12, 26}, Fog{104, 66, 92}, Ground{214, 196, 200};
	/// The lamp over the middle of the ground, and the light from behind on every figure.
	Color Lamp{255, 196, 130}, Moon{255, 214, 190};
	/// "stones", "earth", "grass", "sand", "ice", "planks".
	std::string Floor = "stones";
	/// The moon's position, as fractions of the screen's width and of the sky's height. There is no moon if x is negative.
	Vec2 MoonAt{.68f, .3f};
	struct Prop {
		std::string Icon;
		Vec3 At;
		float Height;
		Color Tint{168, 156, 160};
		/// The light that it casts; none where its alpha is 0.
		Color Light{0, 0, 0, 0};
	};
	/// The distant scenery, seen against the fog, and the scenery beside the road, which scrolls with the ground.
	std::vector<Prop> Distant, Roadside;
	/// The particle style of what is in the air, such as snow; empty for none.
	std::string Air;
};

/// The colours and styles of Content/Theme.xml, by name. An unknown name throws: code that reads names from a file should look
/// them up while it reads, so that the error is reported with its line.
class Theme {
public:
	/// Faulty entries are logged with file and line, and skipped.
	Theme(Painter &painter, Letters &letters, const std::string &file);

	/// A name, or "#rrggbb" or "#rrggbbaa".
	Tavro::Color Color(std::string_view name) const;
	const TextStyle &Text(std::string_view name) const;
	/// A nine-slice frame by name.
	Sprite Frame(std::string_view name);
	const ParticleStyle &Particles(std::string_view name) const;
	const PlaceStyle &Place(std::string_view name) const;

private:
	template <class T> using Names = std::map<std::string, T, std::less<>>;

	Painter &_painter;
	/// Shared, because templates still look colours up after this theme is destroyed.
	std::shared_ptr<Names<Tavro::Color>> _colors = std::make_shared<Names<Tavro::Color>>();
	Names<TextStyle> _texts;
	struct Frames {
		FrameStyle Style;
		Sprite Made;
		/// The pixels for each unit that it was made for.
		float Scale = 0;
	};
	Names<Frames> _frames;
	Names<ParticleStyle> _particles;
	Names<PlaceStyle> _places;
};

} // namespace Tavro
