#pragma once

#include "Client/UI/Popup/TavroPopup.h"

namespace Tavro {

class AnimationEventTrigger;
class Animator;
class PlayerIndicator;

/// A new chapter lies before the party: what it is called, and what opens with it. A touch closes it, once the player has
/// seen everything.
class ChapterClearPopup : public TavroPopup {
public:
	void Describe(Description &d) override;
	void OnFrame(float seconds) override;

	using TavroPopup::Invalidate;
	/// Closes for an unknown chapter and for the first one.
	void Invalidate(uint64_t newChapterUid);
	void SetGuideText(const std::string &text);
	/// The animation calls these.
	void ShowRewardFx();
	void OnCompleteAnimation() { _isAnimationFinished = true; }
	void OnClickBackCoverButton();
	void OnClickBackCover() override { OnClickBackCoverButton(); }

	/// Brings the banner in, in the way of its chapter ("ChapterIndex").
	Ref<Animator> ChapterAnimator;
	Ref<Tavro::PlayerIndicator> PlayerIndicator;
	/// Relays the events of the animation to the popup.
	Ref<Tavro::AnimationEventTrigger> AnimationEventTrigger;
	Ref<TavroText> Guide;
	/// One for each thing that opens: a name, with an icon below it.
	std::vector<Ref<TavroText>> RewardLabels;
	std::vector<Ref<Object>> RewardFxs;

private:
	static constexpr float LongestAnimation = 5;

	void PlayChapterAnimation(int chapterIndex);
	Routine ShowRewardFxs();

	float _totalTime = 0;
	bool _isAnimationFinished = false;
};

} // namespace Tavro
