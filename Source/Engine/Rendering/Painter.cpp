/*
 * Turns sprites, meshes and lines in virtual units into textured triangles and collects them for a
 * whole frame. Pictures and plain areas pass through Quad or Mesh, which ask Prepare for a spot on
 * a page, make pixel vertices with At and Shade, and end in Emit. Prepare also sets the present
 * page that Emit reads, so no other picture may be prepared between the two. Begin resets the
 * state and the target; End or Capture hands the collected calls to the graphics. Spots on pages
 * are remembered in the pictures and checked before use, so a page can be recycled without
 * visiting them.
 */
#include "Engine/Rendering/Painter.h"

#include "Engine/Rendering/PictureWorkers.h"
#include "Utils/PlatformLog.h"

#include <algorithm>
#include <numbers>

namespace Tavro {

namespace {

/// Of a page, in pixels. Every phone can hold such a texture.
const int PageSize = 2048;
/// So many pages are kept at once unless a single frame shows more.
const size_t PageCount = 6;
/// A white spot in the corner of each page, so that plain areas need no other page.
const int WhiteSpot = 4;
/// Slow pictures that are ready wait for the next frame once so many pixels were uploaded in this one.
const int PixelsPerFrame = 400'000;
/// Small ones, such as words, are made within the frame while there is this much time: a changed label doesn't flicker.
const int SmallPicture = 128 * 128;
// Compared before a picture is made, so the last one of a frame may run past it.
const std::chrono::microseconds MakingPerFrame(1500);

const int QuadTriangles[] = {0, 1, 2, 2, 1, 3};

uint8_t Multiply(int a, int b)
{
	// Adding 127 rounds to the nearest: 100 * 150 / 255 is 58.8 and gives 59, not 58. A factor of
	// 255 leaves the other one as it is.
	return uint8_t((a * b + 127) / 255);
}

Color Multiply(Color a, Color b)
{
	return {Multiply(a.r, b.r), Multiply(a.g, b.g), Multiply(a.b, b.b), Multiply(a.a, b.a)};
}

Color Premultiplied(Color c)
{
	return {Multiply(c.r, c.a), Multiply(c.g, c.a), Multiply(c.b, c.a), c.a};
}

uint8_t Luminance(Color c)
{
	// The weights add up to 256, so the shift brings white back to exactly 255.
	return uint8_t((c.r * 77 + c.g * 150 + c.b * 29) >> 8);
}

} // namespace

Painter::Painter(std::unique_ptr<Graphics> graphics) : _graphics(std::move(graphics)), _states(1)
{
	// Prepare knows this picture by its pointer and answers with the spot in a page's corner; the
	// pixel itself isn't uploaded.
	_white.Picture = std::make_shared<Picture>(Pixels(1, 1, Color()));
	// Across a line: soft at both sides.
	Pixels edge(1, 8, Color());
	edge.At(0, 0).a = edge.At(0, 7).a = 0;
	_edge.Picture = std::make_shared<Picture>(std::move(edge));
	Measure();
}

Painter::~Painter() = default;

void Painter::Measure()
{
	// At least 1, because the sizes are divisors below and a window may have none yet.
	const int width = std::max(1, _graphics->Width()), height = std::max(1, _graphics->Height());
	const int longest = std::max(width, height), drawn = LongestSide > 0 ? std::min(LongestSide, longest) : longest;
	// A screen of 1440 x 3200 with a LongestSide of 1600 gives a frame of 720 x 1600. Multiplying
	// before dividing keeps the integers exact enough.
	const int frameWidth = std::max(1, width * drawn / longest), frameHeight = std::max(1, height * drawn / longest);
	// Begin comes here in each frame, so the texture is kept for as long as its size stays the
	// same.
	if(drawn == longest)
		_smallFrame = nullptr;
	else if(!_smallFrame || frameWidth != _frameWidth || frameHeight != _frameHeight)
		_smallFrame = _graphics->Make(frameWidth, frameHeight, true);
	_frameWidth = frameWidth;
	_frameHeight = frameHeight;
	// The tighter side decides, and the other one gets more units: 720 x 1600 pixels have a scale
	// of 2/3, which makes the virtual screen 1080 x 2400.
	_scale = std::min(float(_frameWidth) / 1080, float(_frameHeight) / 1920);
	_width = float(_frameWidth) / _scale;
	_height = float(_frameHeight) / _scale;
}

void Painter::StretchSmallFrame()
{
	const int width = _graphics->Width(), height = _graphics->Height();
	const float right = float(width), bottom = float(height);
	const Vertex corners[] = {{0, 0, {}, 0, 0}, {right, 0, {}, 1, 0}, {0, bottom, {}, 0, 1}, {right, bottom, {}, 1, 1}};
	// The target must change before the clearing, or the small frame would be wiped and then drawn
	// on itself.
	_graphics->DrawOn(nullptr);
	_graphics->Clear({0, 0, 0});
	_graphics->Draw(*_smallFrame, corners, QuadTriangles, {0, 0, width, height});
}

void Painter::Begin(Color background)
{
	// Must come first: the clip below is taken from the measured screen, and the target is the
	// small frame that may have just been made.
	Measure();
	++_frame;
	_effort = {};
	_states.assign(1, {});
	_states[0].Clip = Screen();
	_graphics->DrawOn(_smallFrame.get());
	_graphics->Clear(background);
	// A driver may clear a page's 16 MB, which takes longer than a frame should. While the first scene comes up, nobody notices.
	if(_workers && _pages.size() < PageCount)
		AddPage();
}

void Painter::End()
{
	Submit();
	// Supply notes missing words during the frame. After AwaitWords, two frames that lack some are
	// held back while the patience goes from 2 to 0; a third is shown even if it still lacks them.
	// A complete frame ends the waiting at once.
	if(!_effort.LacksWords)
		_patience = 0;
	_effort.IsShown = _patience <= 0;
	if(!_effort.IsShown)
		--_patience;
	else {
		if(_smallFrame)
			StretchSmallFrame();
		_graphics->Present();
	}
	// Begin empties the running numbers, so a copy is kept to be read between frames and during
	// the next one.
	_lastEffort = _effort;
}

Pixels Painter::Capture()
{
	// Submitting also empties the lists, so drawing can go on afterwards without anything being
	// drawn twice.
	Submit();
	Pixels pixels = _graphics->Read();
	for(Color &color : pixels.Data)
		color.a = 255;
	return pixels;
}

void Painter::Forget()
{
	// Pictures keep their places, whose page and generation still match each other. Only the epoch
	// tells IsOnPage that they are void.
	++_epoch;
	// Pictures still point to their pages, which would keep the textures.
	for(const auto &page : _pages)
		page->Texture = nullptr;
	_pages.clear();
	_page.reset();
	_smallFrame.reset();
	// Collected triangles are dropped and not drawn, since the textures they refer to are gone.
	_calls.clear();
	_vertices.clear();
	_triangles.clear();
}

void Painter::Scope::Move(Vec2 by)
{
	Affine &place = _painter._states.back().Place;
	// Multiplied from the right, so the step is taken in the scope's own coordinates: after
	// scaling by 2, a move by 10 shifts things by 20.
	place = place * Affine{1, 0, 0, 1, by.x, by.y};
}

void Painter::Scope::Scale(Vec2 around, Vec2 factor)
{
	Affine &place = _painter._states.back().Place;
	// The added move keeps `around` in place: with 100 and a factor of 1.1, 110 - 10 is 100 again.
	place = place * Affine{factor.x, 0, 0, factor.y, around.x * (1 - factor.x), around.y * (1 - factor.y)};
}

void Painter::Scope::Turn(Vec2 around, float degrees)
{
	const float angle = degrees * std::numbers::pi_v<float> / 180, c = std::cos(angle), s = std::sin(angle);
	Affine &place = _painter._states.back().Place;
	place = place * Affine{c, s, -s, c, around.x - c * around.x + s * around.y, around.y - s * around.x - c * around.y};
}

void Painter::Scope::Clip(Rect area)
{
	State &state = _painter._states.back();
	const Vec2 corners[] = {state.Place * Vec2{area.x, area.y}, state.Place * Vec2{area.Right(), area.y},
	                        state.Place * Vec2{area.x, area.Top()}, state.Place * Vec2{area.Right(), area.Top()}};
	// With a list std::minmax returns values; its form for two arguments returns references, which
	// could dangle here.
	const auto [left, right] = std::minmax({corners[0].x, corners[1].x, corners[2].x, corners[3].x});
	const auto [bottom, top] = std::minmax({corners[0].y, corners[1].y, corners[2].y, corners[3].y});
	const float x = std::max(left, state.Clip.x), y = std::max(bottom, state.Clip.y);
	// Areas that don't meet give a size of 0, never a negative one. Since the old clip always
	// takes part, an inner scope can't draw outside of an outer one.
	state.Clip = {x, y, std::max(0.f, std::min(right, state.Clip.Right()) - x),
	              std::max(0.f, std::min(top, state.Clip.Top()) - y)};
}

// ---- Pages

void Painter::Open(Picture::Page &page)
{
	page.Rows.clear();
	// The first row begins below the white spot, with one pixel between them.
	page.Bottom = WhiteSpot + 1;
	_graphics->Upload(*page.Texture, 0, 0, Pixels(WhiteSpot, WhiteSpot, Color()));
}

void Painter::AddPage()
{
	_pages.push_back(
	    std::make_shared<Picture::Page>(Picture::Page{_graphics->Make(PageSize, PageSize), PageSize, PageSize, true}));
	Open(*_pages.back());
}

std::shared_ptr<Picture::Page> Painter::Reserve(int width, int height, int &x, int &y)
{
	// Larger than 1024 either way: a page of its own. It isn't listed in _pages, so it is neither
	// counted nor recycled, and lives as long as something points to it.
	if(width > PageSize / 2 || height > PageSize / 2) {
		x = y = 0;
		return std::make_shared<Picture::Page>(Picture::Page{_graphics->Make(width, height), width, height});
	}
	auto place = [&](Picture::Page &page) {
		// The lowest row that is high enough and doesn't waste more than a quarter.
		Picture::Page::Row *best = nullptr;
		// A block 40 high takes a row from 40 to 58 high, as 40 / 4 + 8 is 18.
		for(Picture::Page::Row &row : page.Rows)
			if(row.Height >= height && row.Height <= height + height / 4 + 8 && row.End + width <= PageSize &&
			   (!best || row.Height < best->Height))
				best = &row;
		if(!best && page.Bottom + height <= PageSize) {
			// Heights are rounded up to a multiple of 8, so that similar blocks can share a row:
			// 42 opens a row of 48. At the bottom of the page the row takes just what is left,
			// which the condition above has found to be enough.
			page.Rows.push_back({page.Bottom, std::min((height + 7) / 8 * 8, PageSize - page.Bottom), 0});
			best = &page.Rows.back();
			page.Bottom += best->Height;
		}
		if(!best)
			return false;
		x = best->End;
		y = best->Y;
		best->End += width;
		return true;
	};
	// From the back, where the page that was added or recycled last lies.
	for(size_t i = _pages.size(); i-- > 0;)
		if(place(*_pages[i]))
			return _pages[i];
	auto oldest = std::min_element(_pages.begin(), _pages.end(), [](auto &a, auto &b) { return a->LastFrame < b->LastFrame; });
	// With no pages `oldest` is the end, but then the first condition holds and it isn't read. A
	// page used in this frame must not be recycled: collected triangles still need its pixels, and
	// they are drawn only later.
	if(_pages.size() < PageCount || (*oldest)->LastFrame == _frame)
		AddPage();
	else {
		// Makes all places on this page void at once, as they remember the former number.
		++(*oldest)->Generation;
		Open(**oldest);
		std::rotate(oldest, oldest + 1, _pages.end());
	}
	// Can't fail on a page just opened: at most 1024 x 1024 pixels are asked for, and rows start
	// at 5 of 2048.
	place(*_pages.back());
	return _pages.back();
}

void Painter::MakeSlowPicturesAside(bool isOn)
{
	_workers = isOn ? std::make_unique<PictureWorkers>() : nullptr;
}

/// A picture as it lies on a page. `variant`: 0 as it is, 1 greyed, 2 flat.
static Pixels MakeBlock(const Picture::Recipe &recipe, int layers, int level, int variant)
{
	Pixels made;
	try {
		// May run on another thread, so this function works on its arguments alone. After an
		// exception the empty picture goes on to the check below.
		made = recipe(level);
	}
	catch(const std::exception &error) {
		WritePlatformLog(LogChannel::Error, std::string("A picture can't be made: ") + error.what());
	}
	// One pixel for each layer stands in for a failed picture, so that the height of a layer is at
	// least 1 and the clamping below has a valid range.
	if(made.Height < layers)
		made = Pixels(1, layers);
	// Layers lie side by side, each with its outermost pixels once more around it, so that neighbours never shine in.
	const int width = made.Width, height = made.Height / layers;
	// Three layers of 64 x 32 make a block of 198 x 34. Upload and Prepare count on this layout to
	// find the layers again.
	Pixels block(layers * (width + 2), height + 2);
	for(int layer = 0; layer < layers; ++layer)
		for(int y = 0; y < block.Height; ++y) {
			// The recipe's layers come one below the other. Clamping repeats the first and the
			// last line for the rim.
			const Color *from = &made.At(0, layer * height + std::clamp(y - 1, 0, height - 1));
			Color *to = &block.At(layer * (width + 2) + 1, y);
			for(int x = 0; x < width; ++x) {
				// The flat variant keeps nothing but the alpha, so that the colour from Shade
				// comes out unchanged.
				const uint8_t tone = variant == 2 ? 255 : Luminance(from[x]);
				to[x] = Premultiplied(variant ? Color{tone, tone, tone, from[x].a} : from[x]);
			}
			to[-1] = to[0];
			to[width] = to[width - 1];
		}
	return block;
}

bool Painter::IsOnPage(const Picture::Place &place) const
{
	// A place is void if it was never filled, if its page was recycled since, or if Forget was
	// called.
	return place.On && place.Generation == place.On->Generation && place.Epoch == _epoch;
}

bool Painter::Supply(Picture &picture, int level, int variant)
{
	// Prepare has made the list long enough. With 3 levels, level 1 of variant 2 is at index 7.
	Picture::Place &place = picture._places[level + variant * picture.Levels];
	const bool isQuicklyMade = picture.Width * picture.Height <= SmallPicture && _effort.Making < MakingPerFrame;
	// A small picture that was already ordered isn't made a second time here; its order is
	// awaited.
	if(!picture.IsSlow || !_workers || (isQuicklyMade && !place.Coming.valid())) {
		const auto start = std::chrono::steady_clock::now();
		place.Coming = {};
		Upload(picture, place, MakeBlock(picture._recipe, picture.Layers, level, variant));
		_effort.Making += std::chrono::steady_clock::now() - start;
		return true;
	}
	// The order stays valid until its result is taken, so later frames don't repeat it. std::bind
	// copies the recipe, so the work doesn't depend on the picture still being there.
	if(!place.Coming.valid())
		place.Coming = _workers->Order(std::bind(MakeBlock, picture._recipe, picture.Layers, level, variant));
	// Asks without waiting. The pixels are compared before this picture is added, so even one
	// above the limit gets through when it is the first of a frame.
	if(place.Coming.wait_for(std::chrono::seconds(0)) != std::future_status::ready || _effort.UploadedPixels > PixelsPerFrame) {
		_effort.LacksWords |= picture.Width * picture.Height <= SmallPicture;
		return false;
	}
	Upload(picture, place, place.Coming.get());
	return true;
}

void Painter::Upload(const Picture &picture, Picture::Place &place, const Pixels &block)
{
	int x, y;
	place.On = Reserve(block.Width, block.Height, x, y);
	// Read after Reserve, which may have just raised it by recycling the page.
	place.Generation = place.On->Generation;
	place.Epoch = _epoch;
	// The place leaves out the rim of one pixel, and its width is that of a single layer.
	place.X = x + 1;
	place.Y = y + 1;
	place.Width = block.Width / picture.Layers - 2;
	place.Height = block.Height - 2;
	_graphics->Upload(*place.On->Texture, x, y, block);
	++_effort.Uploads;
	_effort.UploadedPixels += block.Width * block.Height;
}

void Painter::Use(const std::shared_ptr<Picture::Page> &page)
{
	_page = page;
	// Protects the page from being recycled by Reserve for the rest of the frame.
	_page->LastFrame = _frame;
}

std::optional<Painter::Spot> Painter::Prepare(const Sprite &sprite, float pixelWidth)
{
	Picture &picture = *sprite.Picture;
	if(sprite.Picture == _white.Picture) {
		if(_pages.empty())
			AddPage();
		// Staying on the present page lets plain areas join the running draw call. Pages of single
		// large pictures have no white spot.
		Use(_page && _page->IsShared ? _page : _pages.back());
		// From 1.5 to 2.5 within the 4 pixels, so that filtering doesn't reach beyond the white.
		return Spot{1.5f / PageSize, 1.5f / PageSize, 1.f / PageSize, 1.f / PageSize};
	}
	// Half the size is enough where the picture is drawn that small; it is also smoother.
	int level = 0;
	// Takes the smallest size that is still above 95 % of the drawn width: a picture of 512 drawn
	// 260 wide uses its 256 pixels, as 256 > 247.
	while(level + 1 < picture.Levels && float(picture.Width >> (level + 1)) > pixelWidth * .95f)
		++level;
	// A flat colour wins over grey. Pictures have no steps between: they turn grey as a whole
	// above one half, while Shade mixes the tint gradually.
	const int variant = !picture.IsColored ? 0 : Now().Flat.a ? 2 : Now().Grey > .5f ? 1 : 0;
	const size_t first = size_t(variant * picture.Levels);
	// Must come before the span and before Supply, which both refer into the list, as growing may
	// move it.
	picture._places.resize(std::max(picture._places.size(), first + size_t(picture.Levels)));
	// Just the sizes of this variant, so a substitute differs in sharpness but not in colouring.
	const std::span<const Picture::Place> sizes(&picture._places[first], size_t(picture.Levels));
	auto found = sizes.begin() + level;
	// Meanwhile another size serves.
	if(!IsOnPage(*found) && !Supply(picture, level, variant))
		found = std::ranges::find_if(sizes, [this](const Picture::Place &other) { return IsOnPage(other); });
	if(found == sizes.end())
		return std::nullopt;
	const Picture::Place &place = *found;
	Use(place.On);
	const float w = float(_page->Width), h = float(_page->Height);
	// Layers are a rim of two pixels further apart than they are wide.
	return Spot{(place.X + sprite.Layer * (place.Width + 2)) / w, place.Y / h, place.Width / w, place.Height / h};
}

// ---- Triangles

Color Painter::Shade(Color c) const
{
	const State &state = Now();
	if(state.Flat.a)
		c = {state.Flat.r, state.Flat.g, state.Flat.b, Multiply(c.a, state.Flat.a)};
	else if(state.Grey > 0) {
		const uint8_t tone = Luminance(c);
		c = c.Mix({tone, tone, tone, c.a}, std::min(state.Grey, 1.f));
	}
	// Colours become premultiplied here: white at half alpha gives 128 in all four channels.
	const float alpha = c.a * std::clamp(state.Alpha, 0.f, 1.f), factor = alpha / 255 * state.Brightness;
	auto channel = [&](uint8_t value) { return uint8_t(std::min(value * factor + .5f, 255.f)); };
	// With premultiplied colours an alpha of 0 adds light without covering what lies below. So
	// light and normal drawing can share a call.
	return {channel(c.r), channel(c.g), channel(c.b), uint8_t(state.IsLight ? 0 : alpha + .5f)};
}

Painter::Vertex Painter::At(Vec2 point, Color color, float u, float v) const
{
	const Vec2 at = Now().Place * point;
	// Units go up and pixels go down: at 2/3 and a frame height of 1600, y = 2400 lands on pixel
	// row 0.
	return {at.x * _scale, float(_frameHeight) - at.y * _scale, Shade(color), u, v};
}

Graphics::Area Painter::PixelClip() const
{
	const Rect &clip = Now().Clip;
	// The edges are rounded, not the sizes, so that areas which touch have neither a gap nor an
	// overlap.
	const int left = int(std::lround(clip.x * _scale)), right = int(std::lround(clip.Right() * _scale));
	const int top = int(std::lround(float(_frameHeight) - clip.Top() * _scale));
	const int bottom = int(std::lround(float(_frameHeight) - clip.y * _scale));
	return {left, top, std::max(0, right - left), std::max(0, bottom - top)};
}

void Painter::Submit()
{
	for(size_t i = 0; i < _calls.size(); ++i) {
		const Call &call = _calls[i];
		const bool isLast = i + 1 == _calls.size();
		// A call stores only where it begins; it ends where the next one does, or with the lists.
		const size_t lastVertex = isLast ? _vertices.size() : _calls[i + 1].FirstVertex;
		const size_t lastTriangle = isLast ? _triangles.size() : _calls[i + 1].FirstTriangle;
		_graphics->Draw(*call.Page->Texture, std::span(_vertices).subspan(call.FirstVertex, lastVertex - call.FirstVertex),
		                std::span(_triangles).subspan(call.FirstTriangle, lastTriangle - call.FirstTriangle), call.Clip);
	}
	_effort.Calls += int(_calls.size());
	_effort.Triangles += int(_triangles.size() / 3);
	_calls.clear();
	_vertices.clear();
	_triangles.clear();
}

void Painter::Emit(std::span<const Vertex> vertices, std::span<const int> triangles, const Graphics::Area &clip)
{
	// Needs at least one vertex; Quad passes four, and Mesh returns early without points.
	float left = vertices[0].X, right = left, top = vertices[0].Y, bottom = top;
	for(const Vertex &vertex : vertices) {
		left = std::min(left, vertex.X);
		right = std::max(right, vertex.X);
		top = std::min(top, vertex.Y);
		bottom = std::max(bottom, vertex.Y);
	}
	auto holds = [&](const Graphics::Area &area) {
		return left >= float(area.X) && top >= float(area.Y) && right <= float(area.X + area.Width) &&
		       bottom <= float(area.Y + area.Height);
	};
	// Written so that broken numbers are left out too.
	if(!(right > float(clip.X) && left < float(clip.X + clip.Width) && bottom > float(clip.Y) &&
	     top < float(clip.Y + clip.Height)))
		return;
	// A shape that lies wholly inside its clip needs none, which lets it join calls with other
	// clips.
	const Graphics::Area whole{0, 0, _frameWidth, _frameHeight}, needed = holds(clip) ? whole : clip;
	// Without a clip of its own, a shape may also join a clipped call if that clip wouldn't cut
	// it.
	auto fits = [&](const Call &call) {
		return call.Page == _page && (needed == call.Clip || (needed == whole && holds(call.Clip)));
	};
	// Only the last call is tried, because joining an earlier one would change what covers what.
	if(_calls.empty() || !fits(_calls.back()))
		_calls.push_back({_page, needed, _vertices.size(), _triangles.size()});
	// Indices count from the call's first vertex, as Submit passes each call its own part of the
	// list.
	const int first = int(_vertices.size() - _calls.back().FirstVertex);
	_vertices.insert(_vertices.end(), vertices.begin(), vertices.end());
	for(int index : triangles)
		_triangles.push_back(first + index);
}

/// Upright rectangles are cut here, so that lists that scroll under their edge stay in one call.
void Painter::EmitQuad(Vertex (&c)[4])
{
	const Graphics::Area clip = PixelClip();
	const float left = float(clip.X), top = float(clip.Y), right = left + float(clip.Width), bottom = top + float(clip.Height);
	// Turned shapes fail this exact test, and mirrored ones the next. Both go on uncut and rely on
	// the clip of the call.
	const bool isUpright = c[0].X == c[2].X && c[1].X == c[3].X && c[0].Y == c[1].Y && c[2].Y == c[3].Y;
	if(isUpright && c[0].X < c[1].X && c[0].Y < c[2].Y) {
		if(c[0].X >= right || c[1].X <= left || c[0].Y >= bottom || c[2].Y <= top)
			return;
		// Position, tint and place in the picture are cut in the same share: an edge from 0 to 200
		// in a window from 50 to 150 keeps .25 to .75.
		auto cut = [](Vertex &from, Vertex &to, float Vertex::*axis, float low, float high) {
			const float begin = from.*axis, length = to.*axis - begin;
			const float a = std::max(0.f, (low - begin) / length), b = std::min(1.f, (high - begin) / length);
			if(a <= 0 && b >= 1)
				return;
			// Copies, because `from` is overwritten before `to` is worked out.
			const Vertex start = from, end = to;
			auto between = [&](float t) {
				return Vertex{start.X + (end.X - start.X) * t, start.Y + (end.Y - start.Y) * t, start.Tint.Mix(end.Tint, t),
				              start.U + (end.U - start.U) * t, start.V + (end.V - start.V) * t};
			};
			from = between(a);
			to = between(b);
		};
		cut(c[0], c[1], &Vertex::X, left, right);
		cut(c[2], c[3], &Vertex::X, left, right);
		cut(c[0], c[2], &Vertex::Y, top, bottom);
		cut(c[1], c[3], &Vertex::Y, top, bottom);
	}
	Emit(c, QuadTriangles, clip);
}

void Painter::Quad(const Sprite &sprite, const Vec2 (&corners)[4], const Color (&colors)[4], Rect part)
{
	if(!sprite)
		return;
	const Affine &place = Now().Place;
	const Vec2 across = corners[1] - corners[0];
	// Only the linear part of the transform matters, as moving doesn't change a length.
	const float width = Vec2{place.a * across.x + place.c * across.y, place.b * across.x + place.d * across.y}.Length() * _scale;
	// Prepare wants the width of the whole picture: a quarter of it drawn 50 pixels wide means
	// 200. A mirrored part has a negative width.
	const std::optional<Spot> spot = Prepare(sprite, part.w ? width / std::abs(part.w) : width);
	if(!spot)
		return;
	Vertex vertices[4];
	for(int i = 0; i < 4; ++i) {
		const float u = part.x + (i & 1) * part.w, v = part.y + (i >> 1) * part.h;
		const Color tint = sprite.Top == sprite.Bottom ? sprite.Top : sprite.Top.Mix(sprite.Bottom, std::clamp(v, 0.f, 1.f));
		vertices[i] = At(corners[i], tint == Color() ? colors[i] : Multiply(tint, colors[i]), spot->U + u * spot->Width,
		                 spot->V + v * spot->Height);
	}
	EmitQuad(vertices);
}

void Painter::Fill(Rect a, Color top, Color bottom)
{
	Quad(_white, {{a.x, a.Top()}, {a.Right(), a.Top()}, {a.x, a.y}, {a.Right(), a.y}}, {top, top, bottom, bottom});
}

void Painter::Draw(const Sprite &sprite, Rect area, Color tint)
{
	Slices(sprite, area, tint, {0, 0, 1, 1});
}

/// Only what lies in the window is drawn, in shares of the area from its top left; the picture stays where it is.
void Painter::Slices(const Sprite &sprite, Rect a, Color tint, Rect window)
{
	if(!sprite)
		return;
	// Limited to half of the outer size, so that opposite borders don't cross: a border of 40 in
	// an area 60 wide shrinks to 30. The shares in the picture below still cover the full border,
	// which is then squeezed.
	const float over = sprite.Overhang, border = std::min({sprite.Border, a.w / 2 + over, a.h / 2 + over});
	const float share = sprite.Border * sprite.Picture->PixelsPerUnit;
	const float u = share / float(sprite.Picture->Width), v = share / float(sprite.Picture->Height);
	const float xs[] = {a.x - over, a.x - over + border, a.Right() + over - border, a.Right() + over};
	const float ys[] = {a.Top() + over, a.Top() + over - border, a.y - over + border, a.y - over};
	const float us[] = {0, u, 1 - u, 1}, vs[] = {0, v, 1 - v, 1};
	const bool isCut = window != Rect{0, 0, 1, 1};
	// A window counts in shares of the area without its overhang, while an uncut picture reaches
	// over it.
	const float left = isCut ? a.x + window.x * a.w : xs[0], right = isCut ? a.x + window.Right() * a.w : xs[3];
	const float top = isCut ? a.Top() - window.y * a.h : ys[0], bottom = isCut ? a.Top() - window.Top() * a.h : ys[3];
	const bool isSliced = sprite.Border > 0;
	for(int row = 0; row < 3; ++row)
		for(int column = 0; column < 3; ++column) {
			if(!isSliced && (row || column))
				return;
			// Without a border a single piece spans everything, and the loop ends after it.
			const int nextRow = isSliced ? row + 1 : 3, nextColumn = isSliced ? column + 1 : 3;
			const float x0 = std::max(xs[column], left), x1 = std::min(xs[nextColumn], right);
			const float y0 = std::min(ys[row], top), y1 = std::max(ys[nextRow], bottom);
			// Leaves out pieces without size, which also keeps the divisions below from dividing
			// by 0.
			if(x1 <= x0 || y0 <= y1)
				continue;
			const float uScale = (us[nextColumn] - us[column]) / (xs[nextColumn] - xs[column]);
			const float vScale = (vs[nextRow] - vs[row]) / (ys[row] - ys[nextRow]);
			Quad(sprite, {{x0, y0}, {x1, y0}, {x0, y1}, {x1, y1}}, {tint, tint, tint, tint},
			     {us[column] + (x0 - xs[column]) * uScale, vs[row] + (ys[row] - y0) * vScale, (x1 - x0) * uScale,
			      (y0 - y1) * vScale});
		}
}

void Painter::DrawFilled(const Sprite &sprite, Rect a, Filling filling, float amount, Color tint)
{
	if(!(amount > 0) || !sprite)
		return;
	if(amount >= 1)
		return Draw(sprite, a, tint);
	// The names tell where the shown part grows to: at .25, Left shows the shares from .75 to 1,
	// and Up the lowest quarter.
	switch(filling) {
	case Filling::Right:
		return Slices(sprite, a, tint, {0, 0, amount, 1});
	case Filling::Left:
		return Slices(sprite, a, tint, {1 - amount, 0, amount, 1});
	case Filling::Up:
		return Slices(sprite, a, tint, {0, 1 - amount, 1, amount});
	case Filling::Down:
		return Slices(sprite, a, tint, {0, 0, 1, amount});
	case Filling::Clockwise:
		break;
	}
	// Around the middle, from the top: the corners that were passed, then the point where the hand meets the edge.
	auto onEdge = [](float turn) {
		const float angle = turn * 2 * std::numbers::pi_v<float>, x = std::sin(angle), y = std::cos(angle),
		            far = std::max(std::abs(x), std::abs(y));
		// Stretched from the circle to the square: a turn of .125 gives the top right corner, .25
		// the middle of the right side.
		return Vec2{.5f + x / far / 2, .5f - y / far / 2};
	};
	std::vector<Point> points{{a.Center(), tint, {.5f, .5f}}};
	std::vector<int> triangles;
	// At an amount of .5 the stops are 0, .125, .375 and .5, which make three triangles around the
	// center.
	for(float turn : {0.f, .125f, .375f, .625f, .875f, 1.f}) {
		const Vec2 at = onEdge(std::min(turn, amount));
		points.push_back({{a.x + at.x * a.w, a.Top() - at.y * a.h}, tint, at});
		if(points.size() > 2)
			triangles.insert(triangles.end(), {0, int(points.size()) - 2, int(points.size()) - 1});
		if(turn >= amount)
			break;
	}
	Mesh(sprite, points, triangles);
}

void Painter::Mesh(const Sprite &sprite, std::span<const Point> points, std::span<const int> triangles)
{
	if(!sprite || points.empty())
		return;
	// How large the whole picture comes out, seen from the widest pair of neighbours.
	float width = 0;
	// Neighbours 30 units apart that span a quarter of the picture mean a width of 120. Pairs at
	// the same place in the picture tell nothing and are passed over.
	for(size_t i = 1; i < points.size(); ++i)
		if(const float share = (points[i].InPicture - points[i - 1].InPicture).Length(); share > 0)
			width = std::max(width, (points[i].At - points[i - 1].At).Length() / share);
	const std::optional<Spot> spot = Prepare(sprite, width * _scale * Vec2{Now().Place.a, Now().Place.b}.Length());
	if(!spot)
		return;
	std::vector<Vertex> vertices;
	vertices.reserve(points.size());
	for(const Point &point : points) {
		const Color tint = sprite.Top.Mix(sprite.Bottom, std::clamp(point.InPicture.y, 0.f, 1.f));
		vertices.push_back(At(point.At, tint == Color() ? point.Tint : Multiply(tint, point.Tint),
		                      spot->U + point.InPicture.x * spot->Width, spot->V + point.InPicture.y * spot->Height));
	}
	Emit(vertices, triangles, PixelClip());
}

void Painter::Line(std::span<const Vec2> points, float width, Color from, Color to, const Sprite &sprite)
{
	float length = 0;
	for(size_t i = 1; i < points.size(); ++i)
		length += (points[i] - points[i - 1]).Length();
	// Also covers fewer than two points and points that all coincide; the length is a divisor
	// below.
	if(!(length > 0))
		return;
	// The soft edge lies outside of the width.
	const float half = width / 2 + (sprite ? 0 : .5f / _scale);
	std::vector<Point> mesh;
	std::vector<int> triangles;
	float done = 0;
	for(size_t i = 0; i < points.size(); ++i) {
		const Vec2 before = points[i] - points[i ? i - 1 : 0], after = points[i + 1 < points.size() ? i + 1 : i] - points[i];
		done += before.Length();
		// The first point has no way before it and the last none after it. They take the other
		// direction, and so do doubled points.
		auto way = [](Vec2 v, Vec2 other) {
			return v.Length() > 0 ? v / v.Length() : other.Length() > 0 ? other / other.Length() : Vec2();
		};
		// Two unit vectors added: the length is 2 where the line is straight and 1.41 at a right
		// angle, where the sides go 1.41 times as far out. The factor stops at 2, which a turn of
		// 120 degrees reaches.
		const Vec2 along = way(before, after) + way(after, before);
		const float size = along.Length();
		// At a bend the sides meet further out, but never endlessly far.
		const Vec2 side = size > 0 ? Vec2{-along.y, along.x} * (half / size * std::min(2 / size, 2.f)) : Vec2{0, half};
		const float share = done / length;
		mesh.push_back({points[i] + side, from.Mix(to, share), {share, 0}});
		mesh.push_back({points[i] - side, from.Mix(to, share), {share, 1}});
		// Joins the last two pairs of points, so there is nothing to join at the first one.
		if(const int last = int(mesh.size()); i)
			triangles.insert(triangles.end(), {last - 4, last - 2, last - 3, last - 3, last - 2, last - 1});
	}
	Mesh(sprite ? sprite : _edge, mesh, triangles);
}

} // namespace Tavro
