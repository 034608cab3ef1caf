#pragma once

#include "Client/UI/Widgets/TavroView.h"
#include "Client/UI/Widgets/Text/TavroNumberText.h"
#include "Engine/Animation/Animator.h"
#include "Engine/UI/Image.h"

namespace Tavro {

// Signs that come up in a fight and go again. Whoever shows the fight says when.

/// The boss of a stage comes.
class BossAppearanceView : public TavroView {
public:
	void Describe(Description &d) override;
	using TavroView::Show;
	void Show() override;
	void Invalidate() override {}
};

/// The party is looking for enemies.
class DetectingEnemyView : public TavroView {
public:
	void Describe(Description &d) override;
	static constexpr ParameterName InitTrigger = "init", HideTrigger = "hide";

	/// After some seconds; only the last call counts.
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

/// A duel has taken too long: all blows are harder from now on.
class SuddenDeathAlertView : public TavroView {
public:
	void Describe(Tavro::Description &d) override;
	void Invalidate(int additionalDamagePercent);

	Ref<TavroText> Title, Description;
};

class EnrageAlertView : public TavroView {
public:
	void Describe(Description &d) override;
};

/// How a challenge ended.
class ChallengeVictoryView : public TavroView {
public:
	void Describe(Description &d) override;
	void Invalidate() override {}
	void SetStageName(const std::string &name);
	void SetTitleKey(const std::string &key);

	Ref<TavroText> TitleText, StageText;
};
class ChallengeDefeatView : public TavroView {
public:
	void Describe(Description &d) override;
	void Invalidate() override {}
	void SetStageName(const std::string &name);

	Ref<TavroText> StageText;
};

/// Where the party is, and what it earns there in a minute.
class CombatProgressInfoView : public Component {
public:
	void Describe(Description &d) override;

	void Init();
	void SetChapterNameText(const std::string &name);
	void SetStageNameText(const std::string &name);
	void SetGold(uint32_t gold);
	void SetExp(uint32_t exp);
	void SetTimeUnitText(const std::string &text);

	Ref<TavroText> ChapterNameLabel, StageNameLabel, GoldTimeUnitLabel, ExpTimeUnitLabel;
	Ref<TavroNumberText> GoldLabel, ExpLabel;
};

/// What a won stage brought.
class AdventureRewardView : public TavroView {
public:
	void Describe(Description &d) override;
	void Invalidate(int goldDelta, int expDelta);
	/// Sends them to the bar at the top.
	void ShowRewardVfx();

	Ref<TavroText> GoldText, ExpText;
	Ref<Image> GoldIcon, ExpIcon;
};

} // namespace Tavro
