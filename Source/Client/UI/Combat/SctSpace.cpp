#include "SctSpace.h"

#include "Client/UI/Combat/FightArea.h"

#include <algorithm>
#include <utility>

namespace Tavro {

DESCRIBE(SctSpace, Component, Lift, Life)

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

Rect SctSpace::Taken() const
{
	return {_start.x, _start.y + _age * RiseSpeed, _start.w, _start.h};
}

std::vector<Rect> SctSpace::TakenByOthers()
{
	static auto &claimed = *new std::vector<Ref<SctSpace>>;
	std::erase_if(claimed, [this](const Ref<SctSpace> &text) {
		return !text || text.Get() == this || !text->Owner().IsActive() || text->_age > text->Life;
	});
	std::vector<Rect> others;
	for(const Ref<SctSpace> &text : claimed)
		others.push_back(text->Taken());
	claimed.push_back(*this);
	return others;
}

void SctSpace::Claim(Vec2 size)
{
	const std::vector<Rect> others = TakenByOthers();

	// Letters fill only part of their line's height.
	size = Vec2{size.x + 16, size.y * .85f} * Owner().Scale;
	_age = 0;
	Owner().Offset = {0, Lift};
	const Vec2 corner = Owner().Position().Flat() - size / 2;
	const Rect wanted{corner.x, corner.y, size.x, size.y};
	Rect area = FightArea::Current();
	area.h -= Life * RiseSpeed;

	// What a place costs is counted in units of distance. Faces and bars stay free for as long as the text rises, if there is any
	// room; but it never seems to belong to another fighter.
	constexpr float textCovered = 1000, fighterTouched = 60, fighterCovered = 300, atAnother = 200, column = 45;
	const int holder = FightArea::Nearest(wanted.Center());
	Rect best = wanted;
	float leastCost = INFINITY;
	for(int up = -3; up <= 4; ++up)
		for(int right = -3; right <= 3; ++right) {
			const Vec2 step{float(right) * column, float(up) * .55f * size.y};
			const Rect place = MovedInto({wanted.x + step.x, wanted.y + step.y, size.x, size.y}, area);
			float cost = 1.5f * (place.Center() - wanted.Center()).Length();
			cost += textCovered * float(std::ranges::count_if(others, [&](const Rect &other) { return other.Meets(place); }));
			cost += FightArea::Nearest(place.Center()) == holder ? 0 : atAnother;
			const Rect way{place.x, place.y, place.w, place.h + Life * RiseSpeed};
			for(const Rect &occupied : FightArea::Occupied())
				cost += occupied.Meets(way) ? fighterTouched + fighterCovered * Overlap(way, occupied) : 0;
			if(cost < leastCost) {
				leastCost = cost;
				best = place;
			}
		}
	Owner().Offset += best.Center() - wanted.Center();
	_start = best;
	_holder = Owner().Position().Flat() - Owner().Offset;
}

void SctSpace::OnFrame(float seconds)
{
	_age += seconds;
	if(_age > Life)
		return;
	// It follows its holder, but not to another place when the bar of a fallen one goes to somebody new.
	constexpr float jump = 40;
	const Vec2 holder = Owner().Position().Flat() - Owner().Offset, way = holder - std::exchange(_holder, holder);
	if(way != Vec2() && way.Length() < jump) {
		const Rect before = _start;
		_start.x += way.x;
		_start.y += way.y;
		// Nor does it run into another text.
		if(std::ranges::any_of(TakenByOthers(), [this](const Rect &other) { return other.Meets(Taken()); }))
			_start = before;
	}
	const Rect text = Taken(), inside = MovedInto(text, FightArea::Current());
	_start.x += inside.x - text.x;
	_start.y += inside.y - text.y;
	Owner().Offset = _start.Center() - holder;
}

} // namespace Tavro
