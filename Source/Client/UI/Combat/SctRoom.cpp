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

	Rect best = wanted;
	float leastCost = INFINITY;
	for(int row = -4; row <= 4; ++row)
		for(int column = -2; column <= 2; ++column) {
			const Vec2 step = Vec2{float(column) * .6f, float(row) * .55f} * _size;
			const Rect place = MovedInto({wanted.x + step.x, wanted.y + step.y, _size.x, _size.y}, area);
			const auto covered = std::ranges::count_if(others, [&](const Rect &other) { return other.Meets(place); });
			const float cost = (place.Center() - wanted.Center()).Length() + 1000 * float(covered);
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
