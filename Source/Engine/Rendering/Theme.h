#pragma once

#include "Engine/Rendering/Letters.h"
#include "Engine/Rendering/Particles.h"

#include <optional>

namespace Tavro {

/// How a panel or button is drawn: one small picture made from these words, stretched to any size.
struct FrameStyle {
	/// Of the edge, in units; `IsCut`: corners are cut off straight instead of being round.
	float Corner = 16, Width = 3;
	/// How far the shadow reaches, the size of the gems on the corners.
	float Shadow = 0, Stud = 0;
	/// From 0 to 1: a shine on the upper half, a light from the edge inwards.
	float Gloss = 0, Glow = 0;
	bool IsCut = false;
	Color Top{40, 44, 58}, Bottom{22, 24, 34}, Light{210, 170, 100}, Dark{90, 62, 30};

	/// `scale`: pixels for each unit.
	Pixels Make(float scale) const;
	/// In units: what is never stretched, how far the shadow and the gems reach out.
	float Border() const;
	float Overhang() const;
};

/// What a place looks like in which figures stand: its light, its air, its ground and what rises far behind.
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
	};
	std::vector<Thing> Things;
	/// Falls or flies through the air all the time: a particle style, or nothing.
	std::string Air;
};

/// How everything looks, by name, from Content/Theme.xml. A name that is not there throws; whoever reads names from
/// files asks for them while it reads, so that the mistake is reported with its line.
class Theme {
public:
	/// Mistakes are logged with file and line; everything else counts.
	Theme(Painter &painter, Letters &letters, const std::string &file);

	/// A name, or "#rrggbb" or "#rrggbbaa".
	Tavro::Color Color(std::string_view name) const;
	const TextStyle &Text(std::string_view name) const;
	/// To be drawn over any area.
	Sprite Frame(std::string_view name);
	const ParticleStyle &Particles(std::string_view name) const;
	const PlaceStyle &Place(std::string_view name) const;
	bool HasFrame(std::string_view name) const { return _frames.contains(name); }

private:
	template <class T> using Names = std::map<std::string, T, std::less<>>;
	void Read(const std::string &file);

	Painter &_painter;
	Letters &_letters;
	Names<Tavro::Color> _colors;
	Names<TextStyle> _texts;
	struct Frames {
		FrameStyle Style;
		Sprite Made;
	};
	Names<Frames> _frames;
	Names<ParticleStyle> _particles;
	Names<PlaceStyle> _places;
};

/// Reads "#rrggbb" and "#rrggbbaa" (a "$" does as well) and the colours that texts call by name; nothing otherwise.
std::optional<Color> ReadColor(std::string_view text);

} // namespace Tavro
