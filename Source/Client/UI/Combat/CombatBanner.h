#pragma once

#include "Client/UI/Widgets/Images/TavroImage.h"
#include "Client/UI/Widgets/Text/TavroText.h"
#include "Engine/Time/Tween.h"

namespace Tavro {

NAMED_ENUM(BannerType, None = 0, Exploration = 1, EnterDungeon = 2, EnterStage = 3, Victory = 4, Defeat = 5, ChallengeStart = 6,
           ChallengeFinish = 7)
NAMED_ENUM(BannerAnimationType, None = 0, Up = 1, Down = 2, FadeIn = 3, FadeOut = 4, FadeOutScaleUp = 5)

/// A line across the screen: what begins, or how it ended.
class CombatBanner : public Component {
public:
	void Describe(Description &d) override;

	void ShowBanner(BannerType bannerType, BannerAnimationType animationType, float time);
	void HideBanner(BannerAnimationType animationType, float time);
	void SetText(BannerType bannerType);
	void SetText(const std::string &text);
	void SetBannerAlpha(float alpha);
	/// Interpolates the scale from 1, at a value of 0, to `maxScale`, at 1.
	void SetBannerScale(float value, float maxScale);
	void FadeOutScaleUp(float value);

	/// Raised when a show or hide animation has completed.
	Event<BannerType, bool> OnCompleteListeners;

	Ref<TavroImage> BgImage, LeftBgImage, RightBgImage;
	Ref<TavroText> BannerText;
	/// The height at which a shown banner rests.
	float DefaultBannerPosY = 200;

private:
	static constexpr float Away = 1500;
	void Place(float y);
	void Run(Tween tween, Ease ease, bool show);

	BannerType _bannerType = BannerType::None;
	Tween _tween;
};

} // namespace Tavro
