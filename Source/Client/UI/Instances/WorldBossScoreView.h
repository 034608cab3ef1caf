#pragma once

#include "Client/UI/Widgets/TavroView.h"
#include "Client/UI/Widgets/Text/TavroText.h"

namespace Tavro {

/// The score of a fight against the world boss, beside the player's best.
class WorldBossScoreView : public TavroView {
public:
	void Describe(Description &d) override;

	static uint64_t ScoreOf(int64_t damage) { return uint64_t(std::max<int64_t>(damage, 0)) / 1000; }
	using TavroView::Invalidate;
	void Invalidate(uint64_t currentScore);

	Ref<TavroText> CurrentScoreLabel, BestScoreLabel;
	Ref<Object> NewRecordEffectGo, TodayBestRecordEffectGo;
};

} // namespace Tavro
