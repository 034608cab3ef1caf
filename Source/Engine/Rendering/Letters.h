#pragma once

#include "Engine/Rendering/Painter.h"

#include <map>
#include <optional>
#include <string_view>
#include <unordered_map>

namespace Tavro {

/// How letters look. `Color` at the top of a line shades into `Shade` at its bottom.
struct TextStyle {
	std::string Font = "body";
	int Size = 32, Outline = 0;
	Tavro::Color Color{}, Shade{}, Edge{0, 0, 0, 220};
	/// The same letters once more below the text, in a colour of their own.
	Vec2 ShadowOffset{};
	Tavro::Color Shadow{0, 0, 0, 0};

	bool operator==(const TextStyle &) const = default;
};

enum class Align { Start, Center, End };

/// How a text fills its place.
struct TextBox {
	/// 0: without a limit.
	Vec2 Size{};
	/// From left to right, and from the top down.
	Align Across = Align::Start, Down = Align::Start;
	/// Lines break at the width; otherwise only where the text says so.
	bool Wrap = true;
	/// Lines that do not fit the height are left out.
	bool Truncate = false;
	/// A text that does not fit gets smaller, down to this size. 0: it stays as it is.
	int Smallest = 0;
	float LineSpacing = 1;

	bool operator==(const TextBox &) const = default;
};

/// A text broken into lines and placed, ready to be drawn each frame.
class TextLayout {
public:
	/// Of the text itself, in units.
	float Width = 0, Height = 0;
	int LineCount = 0;
	/// The size of the letters that came out of fitting.
	int Size = 0;
	/// Nothing sticks out of the box and nothing was left out.
	bool IsWhole = true;

private:
	friend class Letters;
	struct Placed {
		std::shared_ptr<Picture> Ink;
		/// Of the left end of the baseline, from the top left of the box.
		Vec2 At;
		float Ascent;
		int Outline;
		Color Tint;
		bool IsTinted, IsSlanted;
	};
	std::vector<Placed> _pieces;
	float _scale = 1;
	unsigned _language = 0;
};

/// All letters on the screen. SDL_ttf shapes and draws each word once, at its true size; lines, colours, fall-back
/// fonts, outlines and fitting are done here. Takes any text, as players write it.
///
/// Marks in a text: `<color=#rrggbb>`, `<color=red>`, `<size=36>`, `<i>`, each until `</...>`; `<b>` is accepted, all
/// letters are bold. Everything else in angle brackets is text.
class Letters {
public:
	explicit Letters(Painter &painter);
	~Letters();

	/// A font is a list of files that are asked for a letter one after the other; "#n" behind a file is the face in a
	/// collection. A file for a language ("zh") goes first while that language is spoken.
	struct Face {
		std::string File, Language;
	};
	void AddFont(const std::string &name, const std::vector<Face> &faces);
	/// Chinese, Japanese and Korean share characters that each writes in its own way.
	void SetLanguage(const std::string &code);

	TextLayout Lay(std::string_view text, const TextStyle &style, const TextBox &box);
	/// What players wrote, to stand in a text with marks: none of it is read as a mark.
	static std::string Plain(std::string_view text);
	/// The size of a text without a box, or wrapped at a width.
	Vec2 Measure(std::string_view text, const TextStyle &style, float width = 0);
	/// False once the window has another size or another language is spoken: lay the text anew.
	bool IsCurrent(const TextLayout &layout) const;
	/// Colours are taken from the style now; the rest was decided by `Lay`.
	void Draw(const TextLayout &layout, const TextStyle &style, Vec2 topLeft);

	/// A line of letters in pixels, for pictures with letters in them. The size is in pixels too.
	Pixels Write(std::string_view text, int size, int outline, Color color = {});

	/// Where the files of fonts lie that aren't named from the root on.
	std::string FontFolder = "/usr/share/fonts";

private:
	struct OpenFace;
	struct Font;
	struct Piece;
	struct Atom;
	struct Line;
	std::shared_ptr<OpenFace> Home(Font &font, char32_t letter);
	std::shared_ptr<Piece> Get(Font &font, std::string_view text, const std::shared_ptr<OpenFace> &face);
	std::vector<Atom> Read(std::string_view text, Font &font);
	void Split(std::vector<Atom> &atoms, Font &font, float size, float width);
	static bool Break(const std::vector<Atom> &atoms, float size, float width, std::vector<Line> &lines);

	Painter &_painter;
	std::map<std::string, std::unique_ptr<Font>, std::less<>> _fonts;
	std::string _spoken;
	unsigned _language = 0;
};

/// "#rrggbb", "#rrggbbaa" (a "$" does as well) and the colours that texts call by name; nothing otherwise.
std::optional<Color> ReadColor(std::string_view text);

} // namespace Tavro
