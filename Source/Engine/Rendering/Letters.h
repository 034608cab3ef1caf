#pragma once

#include "Engine/Rendering/Painter.h"

#include <map>
#include <optional>
#include <string_view>
#include <unordered_map>

namespace Tavro {

/// How letters look: a vertical gradient from `Color` at the top of a line to `Shade` at its bottom, with an `Edge` around it.
struct TextStyle {
	std::string Font = "body";
	int Size = 32, Outline = 0;
	Tavro::Color Color{}, Shade{}, Edge{0, 0, 0, 220};
	/// The offset and colour of the drop shadow.
	Vec2 ShadowOffset{};
	Tavro::Color Shadow{0, 0, 0, 0};

	bool operator==(const TextStyle &) const = default;
};

enum class Align { Start, Center, End };

/// How a text fills its place.
struct TextBox {
	/// The size of the box; 0 means unlimited.
	Vec2 Size{};
	/// Horizontal and vertical alignment.
	Align Across = Align::Start, Down = Align::Start;
	/// Lines break at the width; otherwise only where the text says so.
	bool Wrap = true;
	/// Lines that do not fit the height are left out.
	bool Truncate = false;
	/// Shrink to fit, down to this font size; 0 turns shrinking off.
	int Smallest = 0;

	bool operator==(const TextBox &) const = default;
};

/// A text broken into lines and placed, ready to be drawn each frame.
class TextLayout {
public:
	/// The size of the laid-out text, in units.
	float Width = 0, Height = 0;
	int LineCount = 0;
	/// The font size after shrinking to fit.
	int Size = 0;
	/// False when the text overflows the box or was truncated.
	bool IsWhole = true;

private:
	friend class Letters;
	struct PlacedRun {
		std::shared_ptr<Tavro::Picture> Picture;
		/// The left end of the baseline, from the top left of the box.
		Vec2 At;
		float Ascent;
		int Outline;
		Color Tint;
		bool IsTinted, IsSlanted;
	};
	std::vector<PlacedRun> _runs;
	float _scale = 1;
	unsigned _language = 0;
};

/// The text renderer. SDL_ttf shapes and draws each word once, at its true size; lines, colours, fall-back fonts, outlines and
/// fitting are done here. Takes any text, as players write it.
///
/// Markup: `<color=#rrggbb>`, `<color=red>`, `<size=36>`, `<i>`, each until `</...>`; `<b>` is accepted, all letters are bold.
/// Everything else in angle brackets is text.
class Letters {
public:
	explicit Letters(Painter &painter);
	~Letters();

	/// A font is a list of files, tried in order for each glyph; "#n" after a file selects a face of a collection. A file marked
	/// with a language ("zh") is tried first while that language is selected.
	struct Face {
		std::string File, Language;
	};
	void AddFont(const std::string &name, const std::vector<Face> &faces);
	/// Selects the glyph variants: Chinese, Japanese and Korean draw shared characters differently.
	void SetLanguage(const std::string &code);

	TextLayout LayOut(std::string_view text, const TextStyle &style, const TextBox &box);
	/// Escapes a player's text, so that none of it is read as markup.
	static std::string Plain(std::string_view text);
	/// The size of a text without a box, or wrapped at a width.
	Vec2 Measure(std::string_view text, const TextStyle &style, float width = 0);
	/// False after a change of window size or language: the text must be laid out again.
	bool IsCurrent(const TextLayout &layout) const;
	/// Colours are taken from the style now; the rest was decided by `LayOut`.
	void Draw(const TextLayout &layout, const TextStyle &style, Vec2 topLeft);

	/// Renders one line of text to pixels, for pictures that contain text. The size is in pixels.
	Pixels Write(std::string_view text, int size, int outline, Color color = {});

	/// The base folder of font files with relative paths.
	std::string FontFolder = "/usr/share/fonts";

private:
	struct OpenFace;
	struct Font;
	struct GlyphRun;
	struct StyledRun;
	struct Line;
	std::shared_ptr<OpenFace> FindFace(Font &font, char32_t letter);
	std::shared_ptr<GlyphRun> GetRun(Font &font, std::string_view text, const std::shared_ptr<OpenFace> &face);
	std::vector<StyledRun> Read(std::string_view text, Font &font);
	void Split(std::vector<StyledRun> &runs, Font &font, float size, float width);
	static bool Break(const std::vector<StyledRun> &runs, float size, float width, std::vector<Line> &lines);

	Painter &_painter;
	std::map<std::string, std::unique_ptr<Font>, std::less<>> _fonts;
	std::string _spoken;
	unsigned _language = 0;
};

/// Parses "#rrggbb", "#rrggbbaa" ("$" may replace "#") or a colour name; empty for anything else.
std::optional<Color> ReadColor(std::string_view text);

} // namespace Tavro
