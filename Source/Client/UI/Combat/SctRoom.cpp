#include "SctRoom.h"

#include "Client/UI/Combat/FightArea.h"

#include <algorithm>

namespace Tavro {

DESCRIBE(SctRoom, Component, Lift, Life)

/// The nearest place to `text` that lies within `area`.
static Rect MovedInto(Rect text, Rect area)
{
	text.x = std::max(std::min(text.x, area.Right() - text.w), area.x);
	text.y = std::max(std::min(text.y, area.Top() - text.h), area.y);
	return text;
}

/// The size of the overlap, as a share of the smaller area.
static float Overlap(Rect a, Rect b)
{
	const float width = std::min(a.Right(), b.Right()) - std::max(a.x, b.x),
	            height = std::min(a.Top(), b.Top()) - std::max(a.y, b.y);
	return width > 0 && height > 0 ? width * height / std::min(a.w * a.h, b.w * b.h) : 0;
}

Rect SctRoom::Taken() const
{
	const Vec2 corner = Owner().Position().Flat() - _size / 2;
	return {corner.x, corner.y + _age * RiseSpeed, _size.x, _size.y};
}

void SctRoom::Claim(Vec2 size)
{
	static auto &claimed = *new std::vector<Ref<SctRoom>>;
	std::erase_if(claimed, [this](const Ref<SctRoom> &room) {
		return !room || room.Get() == this || !room->Owner().IsActive() || room->_age > room->Life;
	});
	std::vector<Rect> others;
	for(const Ref<SctRoom> &room : claimed)
		others.push_back(room->Taken());
	claimed.push_back(*this);

	// Letters fill only part of their line's height.
	_size = Vec2{size.x + 16, size.y * .85f} * Owner().Scale;
	_age = 0;
	Owner().Offset = {0, Lift};
	const Rect wanted = Taken();
	Rect area = FightArea::Current();
	area.h -= Life * RiseSpeed;

	// What a place costs is counted in units of distance. Faces and bars stay free for as long as the text rises, if there is any
	// room; but it never seems to belong to another fighter.
	constexpr float textCovered = 1000, fighterCovered = 600, atAnother = 500, column = 50;
	const int holder = FightArea::Nearest(wanted.Center());
	Rect best = wanted;
	float leastCost = INFINITY;
	for(int up = -5; up <= 5; ++up)
		for(int right = -3; right <= 3; ++right) {
			const Vec2 step{float(right) * column, float(up) * .55f * _size.y};
			const Rect place = MovedInto({wanted.x + step.x, wanted.y + step.y, _size.x, _size.y}, area);
			float cost = (place.Center() - wanted.Center()).Length();
			cost += textCovered * float(std::ranges::count_if(others, [&](const Rect &other) { return other.Meets(place); }));
			cost += FightArea::Nearest(place.Center()) == holder ? 0 : atAnother;
			const Rect way{place.x, place.y, place.w, place.h + Life * RiseSpeed};
			for(const Rect &occupied : FightArea::Occupied())
				cost += fighterCovered * Overlap(way, occupied);
			if(cost < leastCost) {
				leastCost = cost;
				best = place;
			}
		}
	Owner().Offset += best.Center() - wanted.Center();
}

void SctRoom::OnFrame(float seconds)
{
	_age += seconds;
	if(_age > Life)
		return;
	// Its holder may walk towards an edge.
	const Rect text = Taken();
	Owner().Offset += MovedInto(text, FightArea::Current()).Center() - text.Center();
}

} // namespace Tavro
