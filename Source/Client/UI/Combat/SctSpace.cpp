#include "SctSpace.h"

#include "Client/UI/Combat/FightArea.h"
#include "Engine/UI/Layout.h"

#include <algorithm>
#include <utility>

namespace Tavro {

DESCRIBE(SctSpace, Component, Lift, Life, OnLegs)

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
	// A pooled text still has the area that it had over its last holder.
	Layout::Need(*Owner().Parent());

	// Letters fill only part of their line's height.
	size = Vec2{size.x + 28, size.y * .85f} * Owner().Scale;
	_age = 0;
	Owner().Offset = {};
	const Vec2 holder = Owner().Position().Flat();
	const Rect *figure = FightArea::Nearest(holder);
	constexpr Vec2 legs{.5f, .14f};
	const Vec2 middle = OnLegs && figure ? figure->At(legs) : holder + Vec2{0, Lift}, corner = middle - size / 2;
	const Rect wanted{corner.x, corner.y, size.x, size.y};
	Rect area = FightArea::Current();
	area.h -= Life * RiseSpeed;

	// What a place costs is counted in units of distance. Faces and bars stay free for as long as the text rises, if there is any
	// room; but it stays in the column of its fighter, and off the others.
	constexpr float textCovered = 1000, faceTouched = 250, faceCovered = 500, figureCovered = 150;
	const float column = figure ? figure->w / 7 : 30, aside = (OnLegs ? 30 : 75) / column;
	Rect best = wanted;
	float leastCost = INFINITY;
	for(int up = -9; up <= 8; ++up)
		for(int right = -8; right <= 8; ++right) {
			const Vec2 step{float(right) * column, float(up) * .5f * size.y};
			const Rect place = MovedInto({wanted.x + step.x, wanted.y + step.y, size.x, size.y}, area);
			const Vec2 way = place.Center() - wanted.Center();
			float cost = Vec2{aside * way.x, way.y}.Length();
			if(cost >= leastCost)
				continue;
			cost += textCovered * float(std::ranges::count_if(others, [&](const Rect &other) { return other.Meets(place); }));
			const Rect risen{place.x, place.y, place.w, place.h + Life * RiseSpeed};
			for(const Rect &occupied : FightArea::Occupied())
				cost += occupied.Meets(risen) ? faceTouched + faceCovered * Overlap(risen, occupied) : 0;
			for(const Rect &other : FightArea::Figures())
				cost += OnLegs && &other == figure ? 0 : figureCovered * Overlap(risen, other);
			if(cost < leastCost) {
				leastCost = cost;
				best = place;
			}
		}
	_start = best;
	_holder = holder;
	Owner().Offset = best.Center() - holder;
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
