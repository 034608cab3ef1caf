#pragma once

#include "Client/Game/User/Records.h"
#include "Client/UI/Character/StatCard.h"
#include "Client/UI/Screens/Errand.h"
#include "Client/UI/Screens/Surroundings.h"

namespace Tavro {

class CharacterBackground;
class CurrencyButton;
class Image;
class LearnedExpertTalent;
class TavroButton;

/// One condition for the hero's next grade; each fill function returns whether it is met.
class QuestElem : public Component {
public:
	void Describe(Description &d) override;

	bool InvalidateLevelCondition(uint32_t level);
	bool InvalidateAchievementCondition(uint64_t achievementUid, uint32_t step);

	Ref<Image> Check;
	Ref<TavroText> Caption;

private:
	bool Show(const std::string &caption, bool isAchieved);
};

/// The rank tab: the conditions and rewards of the character's next grade, and the promotion. While the character has unspent
/// expert talent points, their cards are shown instead.
class CharacterUpgradeSection : public Component {
public:
	void Describe(Description &d) override;
	void OnEnable() override;
	void OnDisable() override { _around.Restore(); }
	void OnFixedStep() override;

	/// Redraws the tab and drops the unconfirmed picks.
	void Invalidate(Ref<CharacterBackground> modelView);
	/// True from the promotion until the player taps the screen.
	bool IsCelebrating() const { return _isCelebrating; }

	void OnUpgrade();
	void OnTouchTheScreenButton() { Invalidate(_modelView); }
	void OnLearnButton();
	void OnCancelAll() { Invalidate(_modelView); }
	void OnInfoButton();
	void OnExit() { Owner().SetActive(false); }
	void PlayAdvancementVoice();

	// The grade
	Ref<TavroText> GradeName, NewGradeName;
	Ref<TavroImage> ClassTag;
	Ref<Object> UpgradeSection, FullUpgradeMessage, NotYetMessage;
	Ref<QuestElem> Prefab;
	Ref<TavroText> Reward1, Reward2, Reward3, Reward4, UpgradeText;
	Ref<TavroButton> UpgradeButton;
	Ref<Animator> UpgradeAnimator;
	/// The first blocks input during the promotion; the second ends it.
	Ref<Object> Blocker, TouchScreenButton;

	// Expert talents
	Ref<Object> ExportPointSection, SelectCompleteMessage, GuideObject, SelectSkillGuideObject, DualButtonSection, NoTalents;
	Ref<TavroText> Points;
	Ref<Animator> CardAnimator;
	std::vector<Ref<Object>> Nodes;
	Ref<Tavro::StatCard> StatCard;
	std::vector<Ref<LearnedExpertTalent>> ExpertIcons;
	Ref<CurrencyButton> ResetButton;

private:
	void FollowConditions();
	void UpdateClassInfo(const GameData::CharacterGradeInfoSpec &grade);
	void InvalidateUpdateSection(const GameData::CharacterGradeInfoSpec &grade);
	void UpdateRewardInfo(const GameData::CharacterGradeInfoSpec *next);
	bool InflateQuestList(const GameData::CharacterGradeInfoSpec &grade);
	/// Every fifth promotion changes the hero's appearance.
	bool IsClassTransfer() const { return _character->Grade() % 5 == 0; }

	void ShowLeanedExpertSkills();
	void PrepareCard();
	void SaveLearnStat(uint64_t skillUid);
	void OnReset();

	void OnUpgradeComplete();
	void PlayUpgradeEffect();
	void PlayEnhanceEffect();
	void OnStopUpgradeEffect();
	void WaitForTouch();
	void Animate(const char *trigger);

	Ref<CharacterBackground> _modelView;
	/// The record as of the last redraw: after a promotion it still has the old grade.
	Record<DBCharacter> _character;
	std::vector<uint64_t> _learnStatCards;
	CardOffer _cards;
	Rows<QuestElem> _questList;
	Errand _errand;
	Surroundings _around;
	bool _isCelebrating = false;
	/// What `UpgradeAnimator` was asked for last.
	const char *_animation = "Enter";
	unsigned _stopListener = 0;
};

} // namespace Tavro
