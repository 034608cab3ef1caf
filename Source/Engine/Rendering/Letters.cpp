#include "Engine/Rendering/Letters.h"

#include "Utils/PlatformLog.h"
#include "Utils/Text.h"
#include "Utils/Utf8.h"

#include <SDL_ttf.h>
#include <thai/thwbrk.h>

#include <algorithm>
#include <charconv>
#include <cmath>
#include <fcntl.h>
#include <mutex>
#include <sys/mman.h>
#include <unistd.h>

namespace Tavro {

namespace {

/// All texts are measured at this size; widths are proportional to it.
const int MeasureSize = 128;
/// The distance between two baselines, in font sizes.
const float LineHeight = 1.3f;
/// The size at which a font's cache of glyph runs is cleared: players' texts and numbers would let it grow without limit.
const size_t MostRuns = 20000;
const int LongestRun = 40;

bool Within(char32_t c, char32_t from, char32_t to)
{
	return c >= from && c <= to;
}
bool IsOneOf(char32_t c, std::u32string_view list)
{
	return list.find(c) != list.npos;
}
/// Chinese and Japanese characters: a line may break between any two.
bool IsIdeograph(char32_t c)
{
	return Within(c, 0x2E80, 0x9FFF) || Within(c, 0xF900, 0xFAFF) || Within(c, 0xFF00, 0xFFEF) || Within(c, 0x20000, 0x3FFFF);
}
bool IsThai(char32_t c)
{
	return Within(c, 0x0E00, 0x0E7F);
}
/// Characters whose shape does not depend on their neighbours: each is a run of its own, drawn once for all texts.
bool IsSingle(char32_t c)
{
	return IsIdeograph(c) || Within(c, 0xAC00, 0xD7A3) || Within(c, '0', '9');
}
/// Combining marks, which belong to the letter before them.
bool IsMark(char32_t c)
{
	return Within(c, 0x0300, 0x036F) || Within(c, 0x1AB0, 0x1AFF) || Within(c, 0x20D0, 0x20FF) || c == 0x0E31 ||
	       Within(c, 0x0E34, 0x0E3A) || Within(c, 0x0E47, 0x0E4E);
}
bool StaysWithPrevious(char32_t c)
{
	return IsOneOf(c, U"、。，．・：；？！）〕］｝」』】》〉〗々ーぁぃぅぇぉっゃゅょァィゥェォッャュョ…,.!?:;)]}%’”");
}
bool StaysWithNext(char32_t c)
{
	return IsOneOf(c, U"（〔［｛「『【《〈〖([{‘“$₩¥€#");
}
/// Invisible characters that allow no line break: control characters, directions, joiners, variation selectors.
bool IsInvisible(char32_t c)
{
	return c < 0x20 || Within(c, 0x7F, 0x9F) || c == 0xAD || c == 0x200C || c == 0x200D || c == 0x200E || c == 0x200F ||
	       Within(c, 0x202A, 0x202E) || Within(c, 0x2060, 0x206F) || Within(c, 0xFE00, 0xFE0F) || c == 0xFEFF ||
	       Within(c, 0xE0000, 0xE0FFF);
}
bool IsLetter(char32_t c)
{
	return (c | 32) >= 'a' && (c | 32) <= 'z';
}

/// The positions at which Thai words begin, found by a dictionary: Thai has no blanks between words.
std::vector<int> ThaiBreaks(const std::u32string &text)
{
	static ThBrk *const dictionary = th_brk_new(nullptr);
	std::vector<int> breaks(text.size() + 1);
	if(!dictionary)
		return {};
	const std::wstring wide(text.begin(), text.end());
	breaks.resize(std::max(0, th_brk_wc_find_breaks(dictionary, wide.c_str(), breaks.data(), breaks.size())));
	// A single letter is no word, but a piece of one that the dictionary lacks.
	std::vector<int> words;
	for(const int at : breaks)
		if(at - (words.empty() ? 0 : words.back()) > 1 && at + 1 < int(text.size()))
			words.push_back(at);
	return words;
}

/// A memory-mapped font file. FreeType seeks for every glyph, which in a stream would be a system call each time.
class MappedFile {
public:
	explicit MappedFile(const std::string &path)
	{
		const int file = open(path.c_str(), O_RDONLY | O_CLOEXEC);
		if(file < 0)
			return;
		_size = size_t(lseek(file, 0, SEEK_END));
		_bytes = mmap(nullptr, _size, PROT_READ, MAP_PRIVATE, file, 0);
		close(file);
	}
	~MappedFile()
	{
		if(_bytes != MAP_FAILED)
			munmap(_bytes, _size);
	}
	MappedFile(const MappedFile &) = delete;
	MappedFile &operator=(const MappedFile &) = delete;

	/// Null when the file is missing or no font.
	TTF_Font *OpenFont(int size, long index) const
	{
		if(_bytes == MAP_FAILED) {
			SDL_SetError("the file cannot be read");
			return nullptr;
		}
		return TTF_OpenFontIndexRW(SDL_RWFromConstMem(_bytes, int(_size)), 1, size, index);
	}

private:
	void *_bytes = MAP_FAILED;
	size_t _size = 0;
};

} // namespace

/// One file of a font. It is opened when a letter is first looked up in it.
struct Letters::OpenFace {
	std::string File, Language;
	/// Two, because SDL_ttf forgets all letters of a font whose size changes.
	TTF_Font *Measure = nullptr, *Draw = nullptr;
	int DrawSize = 0;
	/// Guards `Draw` and its size: any thread may draw letters. Only the main thread measures.
	std::mutex Drawing;
	std::optional<MappedFile> Mapped;
	/// In font sizes.
	float Ascent = 0, Height = 0;
	bool IsMissing = false;

	bool Open(const std::string &folder)
	{
		if(Measure || IsMissing)
			return !IsMissing;
		const size_t mark = File.rfind('#');
		const std::string path = (File.starts_with('/') ? "" : folder + "/") + File.substr(0, mark);
		const long index = mark == File.npos ? 0 : std::atoi(File.c_str() + mark + 1);
		Measure = Mapped.emplace(path).OpenFont(MeasureSize, index);
		Draw = Measure ? Mapped->OpenFont(DrawSize = 32, index) : nullptr;
		if((IsMissing = !Draw)) {
			WritePlatformLog(LogChannel::Error, "No letters from " + path + ": " + TTF_GetError());
			return false;
		}
		for(TTF_Font *font : {Measure, Draw})
			TTF_SetFontHinting(font, TTF_HINTING_LIGHT_SUBPIXEL);
		Ascent = float(TTF_FontAscent(Measure)) / MeasureSize;
		Height = float(TTF_FontHeight(Measure)) / MeasureSize;
		return true;
	}
	~OpenFace()
	{
		for(TTF_Font *font : {Measure, Draw})
			if(font)
				TTF_CloseFont(font);
	}
};

/// A run of letters that is shaped and drawn as a whole: a word, a digit, one Chinese character.
struct Letters::GlyphRun {
	std::string Text;
	std::shared_ptr<OpenFace> Face;
	/// In font sizes.
	float Width = 0;
	struct Bitmap {
		int Size, Outline;
		std::shared_ptr<Tavro::Picture> Picture;
	};
	std::vector<Bitmap> Bitmaps;

	/// The picture of the run, for a font size and an outline width in pixels. It is made on first use.
	const std::shared_ptr<Picture> &PictureAt(int size, int outline);
};

struct Letters::Font {
	std::vector<std::shared_ptr<OpenFace>> Faces;
	std::unordered_map<char32_t, std::shared_ptr<OpenFace>> FacesByLetter;
	struct Hash {
		using is_transparent = void;
		size_t operator()(std::string_view text) const { return std::hash<std::string_view>()(text); }
	};
	std::unordered_map<std::string, std::shared_ptr<GlyphRun>, Hash, std::equal_to<>> Runs;
};

/// A glyph run in a text: its markup, and what is before it.
struct Letters::StyledRun {
	std::shared_ptr<GlyphRun> Glyphs;
	/// The font size that a markup tag gave it; 0 for the style's.
	float Size = 0;
	/// The width of the blank before it, in font sizes.
	float Space = 0;
	bool MayBreak = false, IsTinted = false, IsSlanted = false;
	/// The number of line feeds before it.
	int Feeds = 0;
	Color Tint{};
};

struct Letters::Line {
	size_t Begin, End;
	float Width, Size;
};

Letters::Letters(Painter &painter) : _painter(painter)
{
	TTF_Init();
}

Letters::~Letters()
{
	_fonts.clear();
	TTF_Quit();
}

void Letters::AddFont(const std::string &name, const std::vector<Face> &faces)
{
	auto &font = _fonts[name] = std::make_unique<Font>();
	for(const Face &face : faces) {
		font->Faces.push_back(std::make_shared<OpenFace>());
		font->Faces.back()->File = face.File;
		font->Faces.back()->Language = face.Language;
	}
	++_language;
}

void Letters::SetLanguage(const std::string &code)
{
	if(code == _spoken)
		return;
	_spoken = code;
	++_language;
	for(const auto &[name, font] : _fonts) {
		font->FacesByLetter.clear();
		font->Runs.clear();
	}
	// Free the pages of pictures: letters of the former language would only waste room on them.
	_painter.Forget();
}

/// The first file that has the letter. Files of the selected language come first, those of other languages last.
std::shared_ptr<Letters::OpenFace> Letters::FindFace(Font &font, char32_t letter)
{
	auto [known, isNew] = font.FacesByLetter.try_emplace(letter);
	if(!isNew)
		return known->second;
	for(int turn = 0; turn < 3; ++turn)
		for(const auto &face : font.Faces) {
			const int group = face->Language.empty() ? 1 : face->Language == _spoken ? 0 : 2;
			// Languages only differ in the shapes of the ideographs that they share.
			const int wanted = group == 0 && letter < 0x2E80 ? 1 : group;
			if(wanted == turn && face->Open(FontFolder) && TTF_GlyphIsProvided32(face->Measure, letter))
				return known->second = face;
		}
	for(const auto &face : font.Faces)
		if(face->Open(FontFolder))
			return known->second = face;
	return nullptr;
}

std::shared_ptr<Letters::GlyphRun> Letters::GetRun(Font &font, std::string_view text, const std::shared_ptr<OpenFace> &face)
{
	if(auto found = font.Runs.find(text); found != font.Runs.end())
		return found->second;
	if(font.Runs.size() >= MostRuns)
		font.Runs.clear();
	auto run = std::make_shared<GlyphRun>(GlyphRun{std::string(text), face, 0, {}});
	int width = 0;
	TTF_SizeUTF8(face->Measure, run->Text.c_str(), &width, nullptr);
	run->Width = float(width) / MeasureSize;
	font.Runs.emplace(run->Text, run);
	return run;
}

/// Where a Thai tone mark on a vowel reaches above the font's own height, SDL_ttf moves the whole word down. The offset is found
/// by comparison with the same word without its upper marks.
static int Overshoot(TTF_Font *font, const std::string &text, const SDL_Surface &drawn)
{
	std::string low;
	for(std::string_view rest = text; !rest.empty();)
		if(const char32_t c = NextCharacter(rest); !IsMark(c) || Within(c, 0x0E38, 0x0E3A))
			AppendCharacter(low, c);
	std::string_view first = low;
	if(low.size() == text.size() || low.empty() || !IsThai(NextCharacter(first)))
		return 0;
	auto lowest = [](const SDL_Surface &surface) {
		const auto *pixels = static_cast<const uint8_t *>(surface.pixels);
		for(int y = surface.h - 1; y > 0; --y)
			for(int x = 0; x < surface.w; ++x)
				if(pixels[size_t(y) * surface.pitch + x * 4 + 3] > 127)
					return y;
		return 0;
	};
	SDL_Surface *plain = TTF_RenderUTF8_Blended(font, low.c_str(), {255, 255, 255, 255});
	if(!plain)
		return 0;
	const int moved = lowest(drawn) - lowest(*plain);
	SDL_FreeSurface(plain);
	return std::max(0, moved);
}

const std::shared_ptr<Picture> &Letters::GlyphRun::PictureAt(int size, int outline)
{
	for(const Bitmap &bitmap : Bitmaps)
		if(bitmap.Size == size && bitmap.Outline == outline)
			return bitmap.Picture;
	const int width = int(std::ceil(Width * float(size))) + 3 + 2 * outline,
	          ascent = int(std::ceil(Face->Ascent * float(size))) + outline;
	const int height = int(std::ceil(Face->Height * float(size))) + 2 + 2 * outline;
	auto make = [text = Text, face = Face, size, outline, width, height, ascent](int) {
		std::unique_lock lock(face->Drawing);
		if(face->DrawSize != size)
			TTF_SetFontSize(face->Draw, face->DrawSize = size);
		Pixels pixels(width, outline ? 2 * height : height);
		SDL_Surface *surface = TTF_RenderUTF8_Blended(face->Draw, text.c_str(), {255, 255, 255, 255});
		if(!surface)
			return pixels;
		std::vector<uint8_t> coverage(size_t(width) * height);
		const int down = ascent - TTF_FontAscent(face->Draw) - Overshoot(face->Draw, text, *surface);
		for(int y = std::max(0, -down); y < std::min(surface->h, height - down); ++y)
			for(int x = 0; x < std::min(surface->w, width - outline); ++x)
				coverage[size_t(y + down) * width + x + outline] =
				    static_cast<uint8_t *>(surface->pixels)[size_t(y) * surface->pitch + x * 4 + 3];
		SDL_FreeSurface(surface);
		lock.unlock();
		for(size_t i = 0; i < coverage.size(); ++i)
			pixels.Data[i].a = coverage[i];
		if(outline) {
			const std::vector<uint8_t> edge = Spread(coverage, width, height, float(outline));
			for(size_t i = 0; i < edge.size(); ++i)
				pixels.Data[coverage.size() + i].a = edge[i];
		}
		return pixels;
	};
	Bitmaps.push_back({size, outline, std::make_shared<Picture>(width, height, make, outline ? 2 : 1)});
	Bitmaps.back().Picture->IsSlow = true;
	return Bitmaps.back().Picture;
}

// ---- Reading

namespace {

/// An open markup tag, with the style that applies inside it.
struct Tag {
	std::string Name;
	Color Tint{};
	float Size = 0;
	bool IsTinted = false, IsSlanted = false;
};

/// Parses a markup tag at the front of the text and removes it. False when it is no known tag: then it is text.
bool TakeTag(std::string_view &rest, std::vector<Tag> &tags)
{
	const size_t end = rest.substr(0, 64).find('>');
	if(end == rest.npos || end < 2)
		return false;
	std::string inner;
	for(char c : rest.substr(1, end - 1))
		if(c != '\'' && c != '"')
			inner += ToLower(c);
	const bool isEnd = inner[0] == '/';
	const size_t equals = inner.find('=');
	const std::string name(Trimmed(std::string_view(inner).substr(isEnd, equals == inner.npos ? equals : equals - isEnd)));
	const std::string_view value =
	    equals == inner.npos ? std::string_view() : Trimmed(std::string_view(inner).substr(equals + 1));
	if(name != "color" && name != "size" && name != "b" && name != "i")
		return false;
	rest.remove_prefix(end + 1);
	if(isEnd) {
		const auto last = std::find_if(tags.rbegin(), tags.rend() - 1, [&](const Tag &tag) { return tag.Name == name; });
		if(last != tags.rend() - 1)
			tags.erase(last.base() - 1, tags.end());
		return true;
	}
	Tag tag = tags.back();
	tag.Name = name;
	if(name == "color") {
		if(const auto color = ReadColor(value)) {
			tag.Tint = *color;
			tag.IsTinted = true;
		}
	}
	else if(name == "size") {
		float size = 0;
		std::from_chars(value.data(), value.data() + value.size(), size);
		if(size >= 1)
			tag.Size = std::min(size, 300.f);
	}
	else if(name == "i")
		tag.IsSlanted = true;
	tags.push_back(std::move(tag));
	return true;
}

} // namespace

std::vector<Letters::StyledRun> Letters::Read(std::string_view text, Font &font)
{
	std::vector<StyledRun> runs;
	std::vector<Tag> tags(1);
	float space = 0;
	int feeds = 0;
	bool mayBreak = false;
	char32_t before = 0;
	auto place = [&](std::string_view letters, const std::shared_ptr<OpenFace> &face, char32_t first, bool isBreak) {
		const Tag &tag = tags.back();
		const bool isFree = (mayBreak || isBreak || IsIdeograph(first) || IsIdeograph(before)) && !StaysWithPrevious(first) &&
		                    !StaysWithNext(before);
		runs.push_back(
		    {GetRun(font, letters, face), tag.Size, space, mayBreak || isFree, tag.IsTinted, tag.IsSlanted, feeds, tag.Tint});
		space = 0;
		feeds = 0;
		mayBreak = false;
	};
	std::string word;
	while(!text.empty()) {
		if(text[0] == '<' && TakeTag(text, tags))
			continue;
		std::string_view rest = text;
		const char32_t first = NextCharacter(rest);
		if(first == '\n' || first == 0x2028 || first == 0x2029) {
			++feeds;
			space = 0;
			mayBreak = false;
			before = 0;
		}
		else if(first == ' ' || first == '\t' || first == 0x3000) {
			space += first == ' ' ? .26f : 1;
			mayBreak = true;
			before = 0;
		}
		else if(first == 0xA0 || first == 0x202F)
			space += .26f;
		else if(first == 0x200B)
			mayBreak = true;
		else if(!IsInvisible(first)) {
			const auto face = FindFace(font, first);
			if(!face)
				return runs;
			if(IsThai(first)) {
				std::u32string thai(1, first);
				for(std::string_view next = rest; !next.empty() && thai.size() < 256; rest = next) {
					const char32_t c = NextCharacter(next);
					if(!IsThai(c))
						break;
					thai += c;
				}
				std::vector<int> breaks = ThaiBreaks(thai);
				breaks.push_back(int(thai.size()));
				int begin = 0;
				for(const int end : breaks) {
					word.clear();
					for(int i = begin; i < end; ++i)
						AppendCharacter(word, thai[i]);
					if(!word.empty())
						place(word, face, thai[begin], begin > 0);
					begin = end;
				}
				before = thai.back();
				text = rest;
				continue;
			}
			word.clear();
			AppendCharacter(word, first);
			char32_t last = first;
			int count = 1;
			for(std::string_view next = rest; !next.empty(); rest = next) {
				const char32_t c = NextCharacter(next);
				if(!IsMark(c)) {
					const bool isEnd = IsSingle(first) || count >= LongestRun || c == ' ' || c == 0xA0 || c == '<' ||
					                   IsSingle(c) || IsThai(c) || IsInvisible(c) || Within(c, 0x2000, 0x200B) ||
					                   Within(c, 0x2028, 0x202F) || c == 0x3000 || (last == '-' && count > 1 && IsLetter(c));
					if(isEnd || FindFace(font, c) != face)
						break;
				}
				AppendCharacter(word, c);
				last = c;
				++count;
			}
			place(word, face, first, before == '-' && IsLetter(first));
			before = last;
		}
		text = rest;
	}
	// Line feeds at the end of a text count as lines.
	if(feeds && !runs.empty())
		runs.push_back({nullptr, 0, 0, false, false, false, feeds, {}});
	return runs;
}

/// Splits words that are wider than a whole line into their letters.
void Letters::Split(std::vector<StyledRun> &runs, Font &font, float size, float width)
{
	std::vector<StyledRun> out;
	for(StyledRun &run : runs) {
		if(!run.Glyphs || run.Glyphs->Width * (run.Size ? run.Size : size) <= width) {
			out.push_back(std::move(run));
			continue;
		}
		const auto whole = run.Glyphs;
		std::string_view rest = whole->Text;
		while(!rest.empty()) {
			std::string_view next = rest;
			NextCharacter(next);
			for(std::string_view mark = next; !mark.empty() && IsMark(NextCharacter(mark)); next = mark)
				;
			run.Glyphs = GetRun(font, rest.substr(0, rest.size() - next.size()), whole->Face);
			out.push_back(run);
			run.Space = 0;
			run.Feeds = 0;
			run.MayBreak = false;
			rest = next;
		}
	}
	runs = std::move(out);
}

/// Breaks a text into lines; with a `width` of 0 only line feeds begin one. Returns false if a word had to be broken.
bool Letters::Break(const std::vector<StyledRun> &runs, float size, float width, std::vector<Line> &lines)
{
	lines.assign(1, {0, 0, 0, 0});
	bool isClean = true;
	size_t word = 0;
	float wordStart = 0, x = 0;
	auto begin = [&](size_t at) {
		lines.back().End = at;
		lines.push_back({at, at, 0, 0});
	};
	for(size_t i = 0; i < runs.size(); ++i) {
		const StyledRun &run = runs[i];
		const float letters = run.Size ? run.Size : size;
		for(int feed = 0; feed < run.Feeds; ++feed) {
			begin(i);
			x = 0;
			word = i;
		}
		if(!run.Glyphs)
			break;
		const bool isFirst = i == lines.back().Begin;
		const float space = isFirst && !run.Feeds && i ? 0 : run.Space * letters;
		if(run.MayBreak && !isFirst) {
			word = i;
			wordStart = x + space;
			lines.back().Width = x;
		}
		x += space + run.Glyphs->Width * letters;
		if(width > 0 && x > width + .5f && !isFirst) {
			// Everything since the last break opportunity moves to the next line; without one the word itself is broken.
			if(word <= lines.back().Begin) {
				word = i;
				wordStart = x - run.Glyphs->Width * letters;
				lines.back().Width = wordStart - space;
				isClean = false;
			}
			begin(word);
			x -= wordStart;
		}
		lines.back().Size = std::max(lines.back().Size, letters);
		lines.back().End = i + 1;
		if(i + 1 == runs.size() || runs[i + 1].Feeds)
			lines.back().Width = x;
	}
	for(Line &line : lines) {
		line.Size = line.Begin == line.End ? size : 0;
		for(size_t i = line.Begin; i < line.End; ++i)
			line.Size = std::max(line.Size, runs[i].Size ? runs[i].Size : size);
	}
	return isClean;
}

// ---- Placing

TextLayout Letters::LayOut(std::string_view text, const TextStyle &style, const TextBox &box)
{
	TextLayout layout;
	layout._scale = _painter.Scale();
	layout._language = _language;
	const auto found = _fonts.find(style.Font);
	if(found == _fonts.end() || text.empty())
		return layout;
	Font &font = *found->second;
	std::vector<StyledRun> runs = Read(text, font);
	if(runs.empty())
		return layout;

	const bool isCut = box.Truncate && box.Size.y > 0;
	float room = box.Wrap ? box.Size.x : 0;
	std::vector<Line> lines;
	float size = float(std::clamp(style.Size, 1, 400)), width = 0, height = 0;
	/// Breaks the text at the current size. True if it fits the box.
	auto fits = [&] {
		const bool isClean = Break(runs, size, room, lines);
		width = 0;
		height = .06f * lines.back().Size;
		for(const Line &line : lines) {
			width = std::max(width, line.Width);
			height += LineHeight * line.Size;
		}
		// The empty space above and below the letters may exceed the box.
		return isClean && (box.Size.x <= 0 || width <= box.Size.x + 1) && (box.Size.y <= 0 || height <= box.Size.y + .25f * size);
	};
	bool isFitting = fits();
	if(!isFitting && box.Smallest > 0 && float(box.Smallest) < size) {
		float small = float(box.Smallest), large = size;
		while(large - small > 1) {
			size = std::floor((small + large) / 2);
			(fits() ? small : large) = size;
		}
		size = small;
		isFitting = fits();
	}
	// The end of a line that is too long is left out like a further line.
	if(!isFitting && isCut)
		room = box.Size.x;
	if(!isFitting && room > 0) {
		Split(runs, font, size, room);
		fits();
	}
	// A last line of a word or two looks like a mistake. Narrower lines leave it more, as long as there are no more of them.
	std::vector<Line> even;
	const bool isWrapped = isFitting && room > 0 && lines.size() > 1;
	for(float narrow = .95f * room; isWrapped && narrow > room / 2 && lines.back().Width < width / 3; narrow *= .95f) {
		if(!Break(runs, size, narrow, even) || even.size() != lines.size())
			break;
		lines = even;
		width = std::ranges::max(lines, {}, &Line::Width).Width;
	}
	layout.IsWhole = isFitting;
	const bool isOneLine = !isFitting && !box.Wrap;
	if(isCut)
		while(lines.size() > 1 && (isOneLine || height > box.Size.y + .25f * size)) {
			height -= LineHeight * lines.back().Size;
			lines.pop_back();
		}
	layout.Width = width;
	layout.Height = height;
	layout.LineCount = int(lines.size());
	layout.Size = int(size);

	const float across = box.Size.x > 0 ? box.Size.x : width, down = box.Size.y > 0 ? box.Size.y : height;
	auto shift = [](Align align, float space) { return align == Align::Start ? 0 : align == Align::Center ? space / 2 : space; };
	float y = shift(box.Down, down - height);
	const int outline = style.Outline ? std::max(1, int(std::lround(float(style.Outline) * layout._scale))) : 0;
	// Letters are drawn at whole pixel sizes. Rounded down, because rounded up a long text would leave its box.
	auto pixelSize = [&](float letters) { return std::max(1, int(letters * layout._scale + .1f)); };
	for(const Line &line : lines) {
		const float start = shift(box.Across, across - line.Width * float(pixelSize(size)) / (size * layout._scale));
		float x = start;
		for(size_t i = line.Begin; i < line.End; ++i) {
			const StyledRun &run = runs[i];
			if(!run.Glyphs)
				continue;
			const int pixels = pixelSize(run.Size ? run.Size : size);
			const float letters = float(pixels) / layout._scale;
			// Words are whole pixels apart, because each is drawn on whole pixels: the blanks look alike.
			if(run.Space > 0 && (i > line.Begin || run.Feeds || !i))
				x = start + std::round((x - start + run.Space * letters) * layout._scale) / layout._scale;
			layout._runs.push_back({run.Glyphs->PictureAt(pixels, outline),
			                        {x, y + 1.07f * line.Size},
			                        std::ceil(run.Glyphs->Face->Ascent * float(pixels)) + float(outline),
			                        outline,
			                        run.Tint,
			                        run.IsTinted,
			                        run.IsSlanted});
			x += run.Glyphs->Width * letters;
		}
		y += LineHeight * line.Size;
	}
	return layout;
}

std::string Letters::Plain(std::string_view text)
{
	std::string plain;
	for(const char c : text) {
		plain += c;
		// An invisible character after the "<", with which no markup tag begins.
		if(c == '<')
			plain += "\u2060";
	}
	return plain;
}

Vec2 Letters::Measure(std::string_view text, const TextStyle &style, float width)
{
	const auto found = _fonts.find(style.Font);
	if(found == _fonts.end() || text.empty())
		return {};
	const std::vector<StyledRun> runs = Read(text, *found->second);
	std::vector<Line> lines;
	Break(runs, float(std::clamp(style.Size, 1, 400)), width, lines);
	Vec2 size{0, .06f * lines.back().Size};
	for(const Line &line : lines) {
		size.x = std::max(size.x, line.Width);
		size.y += LineHeight * line.Size;
	}
	return runs.empty() ? Vec2() : size;
}

Pixels Letters::Write(std::string_view text, int size, int outline, Color color)
{
	const auto found = _fonts.find("body");
	if(found == _fonts.end())
		return {};
	float width = 0, height = 0;
	const std::vector<StyledRun> runs = Read(text, *found->second);
	for(const StyledRun &run : runs)
		if(run.Glyphs) {
			width += (run.Space + run.Glyphs->Width) * float(size);
			height = std::max(height, run.Glyphs->Face->Height * float(size));
		}
	Pixels pixels(int(std::ceil(width)) + 2 * outline + 4, int(std::ceil(height)) + 2 * outline + 4);
	for(const bool isEdge : {true, false}) {
		float x = 0;
		for(const StyledRun &run : runs)
			if(run.Glyphs) {
				const Pixels both = run.Glyphs->PictureAt(size, outline)->Make();
				const int rows = both.Height / (outline ? 2 : 1);
				Pixels layer(both.Width, rows);
				std::copy_n(both.Data.begin() + (isEdge && outline ? size_t(rows) * both.Width : 0), layer.Data.size(),
				            layer.Data.begin());
				x += run.Space * float(size);
				if(!isEdge || outline)
					pixels.Blend(layer, int(x), 0, isEdge ? Color{10, 8, 14} : color, isEdge ? Color{10, 8, 14} : color);
				x += run.Glyphs->Width * float(size);
			}
	}
	return pixels;
}

bool Letters::IsCurrent(const TextLayout &layout) const
{
	return layout._scale == _painter.Scale() && layout._language == _language;
}

void Letters::Draw(const TextLayout &layout, const TextStyle &style, Vec2 topLeft)
{
	const Affine &place = _painter.Now().Place;
	const bool isStraight = place.a == 1 && place.b == 0 && place.c == 0 && place.d == 1;
	const float scale = layout._scale;
	auto draw = [&](const TextLayout::PlacedRun &run, int layer, Vec2 by, Color top, Color bottom) {
		const float width = float(run.Picture->Width) / scale, height = float(run.Picture->Height) / scale;
		float x = topLeft.x + run.At.x + by.x - float(run.Outline) / scale, y = topLeft.y - run.At.y + by.y + run.Ascent / scale;
		if(isStraight) {
			// On whole pixels, as the letters were drawn.
			x = std::round((x + place.e) * scale) / scale - place.e;
			y = std::round((y + place.f) * scale) / scale - place.f;
		}
		const float slant = run.IsSlanted ? .2f * height : 0;
		_painter.Quad({.Picture = run.Picture, .Layer = layer},
		              {{x + slant, y}, {x + width + slant, y}, {x, y - height}, {x + width, y - height}},
		              {top, top, bottom, bottom});
	};
	for(const TextLayout::PlacedRun &run : layout._runs)
		if(style.Shadow.a)
			draw(run, run.Outline ? 1 : 0, style.ShadowOffset, style.Shadow, style.Shadow);
	for(const TextLayout::PlacedRun &run : layout._runs)
		if(run.Outline && style.Edge.a)
			draw(run, 1, {}, style.Edge, style.Edge);
	for(const TextLayout::PlacedRun &run : layout._runs) {
		const Color tint = run.Tint.Fade(float(style.Color.a) / 255);
		draw(run, 0, {}, run.IsTinted ? tint : style.Color, run.IsTinted ? tint : style.Shade);
	}
}

} // namespace Tavro
