/*
 * Fills tables of colours, text styles, frames, particles and places from an XML file, then
 * answers lookups by name from them. The constructor walks the children of the root element in
 * order: a style starts as a copy of an earlier one or with defaults, and the attributes that are
 * present overwrite it, so it can build on entries above it but not below. Mistakes in the file
 * are logged and reading goes on, whereas looking up an unknown name throws. Pictures of frames
 * are made on request and kept until the painter's scale changes.
 */
#include "Engine/Rendering/Theme.h"

#include "Engine/Objects/Values.h"
#include "Utils/PlatformLog.h"
#include "Utils/Text.h"

#include <pugixml.hpp>

#include <algorithm>
#include <charconv>
#include <fstream>
#include <iterator>

namespace Tavro {

namespace {

/// Reads the attributes of one element into their values. Errors are logged with their line.
class Words {
public:
	Words(pugi::xml_node node, const std::function<void(pugi::xml_node, const std::string &)> &mistake)
	    : _node(node), _mistake(mistake)
	{
	}
	// Unknown attributes are reported here because the list of valid names is complete only once
	// all reads are done.
	~Words()
	{
		for(const pugi::xml_attribute attribute : _node.attributes())
			if(std::find(_known.begin(), _known.end(), std::string_view(attribute.name())) == _known.end())
				_mistake(_node, "nothing is called \"" + std::string(attribute.name()) + "\" here");
	}

	template <class T> Words &operator()(const char *name, T &value)
	{
		// Noted before reading, so that a bad value is reported once, as a bad value, and not
		// again as an unknown name. An absent attribute leaves `value` as it was, which is how
		// inherited settings survive.
		_known.push_back(name);
		try {
			if(const pugi::xml_attribute attribute = _node.attribute(name))
				ReadValue(value, attribute.value());
		}
		catch(const std::exception &error) {
			_mistake(_node, std::string(name) + ": " + error.what());
		}
		return *this;
	}
	// Accepts an attribute that is read elsewhere, so that the destructor doesn't report it.
	Words &operator()(const char *name)
	{
		_known.push_back(name);
		return *this;
	}

private:
	pugi::xml_node _node;
	const std::function<void(pugi::xml_node, const std::string &)> &_mistake;
	// Views, not copies: the names passed in must outlive this object, as string literals do.
	std::vector<std::string_view> _known;
};

// The reference points into the map, so it holds until that entry is erased, and changes if the
// entry is assigned anew.
template <class T> const T &Find(const std::map<std::string, T, std::less<>> &names, std::string_view name, const char *what)
{
	const auto found = names.find(name);
	if(found == names.end())
		throw std::runtime_error("the theme has no " + std::string(what) + " \"" + std::string(name) + "\"");
	return found->second;
}

} // namespace

Theme::Theme(Painter &painter, Letters &letters, const std::string &path) : _painter(painter)
{
	// The lambda shares the map instead of copying it, so it also finds colours that are added
	// further down. `color` is untouched if the name is unknown.
	FindColor = [colors = _colors](const std::string &name, Tavro::Color &color) {
		const auto found = colors->find(name);
		if(found != colors->end())
			color = found->second;
		return found != colors->end();
	};
	std::ifstream file(path, std::ios::binary);
	const std::string text{std::istreambuf_iterator<char>(file), {}};
	// The line is one more than the number of line breaks before the offset: after two breaks it
	// is 3. Clamping keeps a negative or too large offset within the text.
	auto report = [&](std::ptrdiff_t at, const std::string &what) {
		const auto line =
		    1 + std::count(text.begin(), text.begin() + std::clamp<std::ptrdiff_t>(at, 0, std::ptrdiff_t(text.size())), '\n');
		WritePlatformLog(LogChannel::Error, path + ":" + std::to_string(line) + ": " + what);
	};
	const std::function<void(pugi::xml_node, const std::string &)> mistake = [&](pugi::xml_node node, const std::string &what) {
		report(node.offset_debug(), what);
	};
	pugi::xml_document document;
	// No return on failure: the loop below still takes whatever was parsed. A file that can't be
	// opened gives an empty text, hence one logged error and an empty theme.
	if(const pugi::xml_parse_result result = document.load_buffer(text.data(), text.size()); !result)
		report(result.offset, result.description());
	for(const pugi::xml_node node : document.document_element()) {
		const std::string_view kind = node.name();
		const std::string name = node.attribute("name").value(), like = node.attribute("like").value();
		/// A copy of the style that the attribute `like` names, or a default one.
		auto begin = [&](auto &names) {
			const auto found = names.find(like);
			if(found == names.end() && !like.empty())
				mistake(node, "like what? There is no \"" + like + "\" above");
			return found == names.end() ? typename std::decay_t<decltype(names)>::mapped_type() : found->second;
		};
		// Lives until the end of this pass of the loop, after the branch below has asked for its
		// attributes.
		Words words(node, mistake);
		words("name")("like");
		if(kind == "Color")
			words("value", (*_colors)[name]);
		else if(kind == "Font") {
			std::vector<Letters::Face> faces;
			// The call with `emplace_back` is evaluated before the arguments of the next one, so
			// `back` is the face just added.
			for(const pugi::xml_node face : node)
				Words(face, mistake)("file", faces.emplace_back().File)("language", faces.back().Language);
			letters.AddFont(name, faces);
		}
		else if(kind == "Text") {
			TextStyle style = begin(_texts);
			words("font", style.Font)("size", style.Size)("outline", style.Outline)("color", style.Color);
			// A new colour replaces an inherited shade too, unless `shade` is also given. Without
			// `color`, the inherited shade stays.
			if(node.attribute("color"))
				style.Shade = style.Color;
			words("shade", style.Shade)("edge", style.Edge)("shadow", style.Shadow)("shadowOffset", style.ShadowOffset);
			_texts[name] = style;
		}
		else if(kind == "Frame") {
			FrameStyle f = begin(_frames).Style;
			words("corner", f.Corner)("width", f.Width)("shadow", f.Shadow)("stud", f.Stud)("gloss", f.Gloss)("glow", f.Glow)(
			    "cut", f.IsCut);
			words("top", f.Top)("bottom", f.Bottom)("light", f.Light)("dark", f.Dark);
			// The picture of the frame it was copied from is dropped; scale 0 makes `Frame` draw a
			// new one.
			_frames[name] = {f, {}, 0};
		}
		else if(kind == "Particles") {
			ParticleStyle p = begin(_particles);
			words("icon", p.Icon)("burst", p.Burst)("rate", p.Rate)("duration", p.Duration)("life", p.Life)("sizeFrom",
			                                                                                                p.SizeFrom);
			words("sizeTo", p.SizeTo)("box", p.Box)("direction", p.Direction)("speed", p.Speed)("spread", p.Spread)("gravity",
			                                                                                                        p.Gravity);
			words("drag", p.Drag)("spin", p.Spin)("tilt", p.Tilt)("from", p.From)("to", p.To)("light", p.IsLight);
			_particles[name] = p;
		}
		else if(kind == "Place") {
			PlaceStyle p = begin(_places);
			words("sky", p.Sky)("fog", p.Fog)("ground", p.Ground)("lamp", p.Lamp)("moon", p.Moon)("moonAt", p.MoonAt)(
			    "floor", p.Floor)("air", p.Air);
			// Any child replaces both inherited lists: a place with a single `Near` child, based
			// on one with three distant props, ends up with one roadside prop and no distant ones.
			if(node.first_child()) {
				p.Distant.clear();
				p.Roadside.clear();
			}
			for(const pugi::xml_node child : node) {
				PlaceStyle::Prop &prop = (std::string_view(child.name()) == "Near" ? p.Roadside : p.Distant).emplace_back();
				Words(child, mistake)("figure", prop.Icon)("at", prop.At)("height", prop.Height)("tint", prop.Tint)("light",
				                                                                                                    prop.Light);
			}
			_places[name] = p;
		}
		else if(node.type() == pugi::node_element)
			mistake(node, "no such thing as \"" + std::string(kind) + "\" in a theme");
	}
}

Tavro::Color Theme::Color(std::string_view name) const
{
	// Malformed text such as "#12" falls through to the lookup and throws there. Plain names come
	// from the theme alone, not from the table in `ReadColor`.
	if(const auto color = name.starts_with('#') ? ReadColor(name) : std::nullopt)
		return *color;
	return Find(*_colors, name, "colour");
}

const TextStyle &Theme::Text(std::string_view name) const
{
	return Find(_texts, name, "text style");
}

const ParticleStyle &Theme::Particles(std::string_view name) const
{
	return Find(_particles, name, "particles");
}

const PlaceStyle &Theme::Place(std::string_view name) const
{
	return Find(_places, name, "place");
}

Sprite Theme::Frame(std::string_view name)
{
	// References into the entry, so the assignments below update the cache. The cast is sound
	// because `_frames` itself isn't const.
	auto &[style, made, scale] = const_cast<Frames &>(Find(_frames, name, "frame"));
	if(scale != _painter.Scale()) {
		scale = _painter.Scale();
		const auto [width, height] = style.Size(scale);
		// The maker keeps its own copies of style and scale, as the entry's scale is overwritten
		// when the painter's changes.
		made.Picture =
		    std::make_shared<Picture>(width, height, [style = style, scale = scale](int) { return style.Make(scale); });
		made.Picture->IsColored = true;
		made.Picture->PixelsPerUnit = scale;
		made.Border = style.Border();
		made.Overhang = style.Overhang();
	}
	return made;
}

// Takes six or eight hexadecimal digits after "#" or "$", or one of the names below in any case;
// anything else gives no value.
std::optional<Color> ReadColor(std::string_view text)
{
	static constexpr std::pair<std::string_view, unsigned> names[] = {
	    {"red", 0xFF0000},     {"green", 0x008000},  {"blue", 0x0000FF},   {"white", 0xFFFFFF}, {"black", 0},
	    {"yellow", 0xFFFF00},  {"orange", 0xFFA500}, {"purple", 0x800080}, {"grey", 0x808080},  {"cyan", 0x00FFFF},
	    {"magenta", 0xFF00FF}, {"lime", 0x00FF00},   {"silver", 0xC0C0C0}, {"brown", 0xA52A2A}, {"lightblue", 0xADD8E6}};
	unsigned value = 0;
	if(text.starts_with('#') || text.starts_with('$')) {
		text.remove_prefix(1);
		const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value, 16);
		if(error != std::errc() || end != text.data() + text.size() || (text.size() != 6 && text.size() != 8))
			return {};
		// Without alpha the colour is opaque: "#FF8000" becomes 0xFF8000FF, that is 255, 128, 0,
		// 255.
		if(text.size() == 6)
			value = value << 8 | 255;
		return Color{uint8_t(value >> 24), uint8_t(value >> 16), uint8_t(value >> 8), uint8_t(value)};
	}
	// Sizes are compared first, since `std::equal` would otherwise read past the end of a shorter
	// text. Only the input is lowered, so names in the table must be lower case.
	for(const auto &[name, color] : names)
		if(name.size() == text.size() &&
		   std::equal(name.begin(), name.end(), text.begin(), [](char a, char b) { return a == ToLower(b); }))
			return Color{uint8_t(color >> 16), uint8_t(color >> 8), uint8_t(color)};
	return {};
}

} // namespace Tavro
