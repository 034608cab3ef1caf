#pragma once

#include <algorithm>
#include <cstdint>

namespace Tavro {

/// The fill of one step's segment of a reward gauge, from 0 to 1. Segments meet halfway between two goals, each with its badge in
/// the middle. Pass 0 for a missing neighbour's goal.
inline float GetTrackGauge(uint32_t reached, uint32_t previous, uint32_t goal, uint32_t next)
{
	constexpr float beforeBadge = .37f, afterBadge = .65f, rest = .35f;
	const auto share = [reached](int64_t from, int64_t to) { return to > from ? float(reached - from) / float(to - from) : 0; };
	if(reached < goal)
		return std::max(share(previous ? (int64_t{previous} + goal) / 2 : 0, int64_t{goal} - 1), 0.f) * beforeBadge;
	const int64_t end = (int64_t{next} + goal) / 2;
	if(!next || (reached > goal && reached >= end))
		return 1;
	return std::min(afterBadge + share(goal, end) * (previous ? 2 * rest : rest), 1.f);
}

} // namespace Tavro
