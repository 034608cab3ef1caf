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
	/// Where the moon stands, in shares of the screen's width and of the sky; without one below 0.
	Vec2 MoonAt{.68f, .3f};
	struct Thing {
		std::string Icon;
		Vec3 At;
		float Height;
		Color Tint{168, 156, 160};
		/// Around it, if it burns.
		Color Light{0, 0, 0, 0};
	};
	/// Far behind, seen against the mist; and beside the way that its ground takes.
	std::vector<Thing> Things, Roadside;
	/// Falls or flies through the air all the time: a particle style, or nothing.
	std::string Air;
};

/// How everything looks, by name, from Content/Theme.xml. A name that is not there throws; whoever reads names from
/// files asks for them while it reads, so that the mistake is reported with its line.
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
