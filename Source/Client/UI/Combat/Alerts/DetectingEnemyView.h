#pragma once

#include "Client/UI/Widgets/TavroView.h"
#include "Engine/Animation/Animator.h"

namespace Tavro {

/// Shown while the party searches for enemies.
class DetectingEnemyView : public TavroView {
public:
	void Describe(Description &d) override;
	static constexpr ParameterName InitTrigger = "init", HideTrigger = "hide";

	/// Appears after a delay in seconds; a later call replaces an earlier one.
	void Appear(float delay);
	void Disappear();

private:
	void AppearNow();
};

class DetectingBossView : public DetectingEnemyView {
public:
	void Describe(Description &d) override;
};

class DetectingMobView : public DetectingEnemyView {
public:
	void Describe(Description &d) override;
};

} // namespace Tavro
