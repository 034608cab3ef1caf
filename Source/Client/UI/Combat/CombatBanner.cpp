#include "CombatBanner.h"

#include "Client/UI/Screens/Fill.h"
#include "Client/UI/Widgets/Layout/TavroUIExtension.h"

#include <algorithm>

namespace Tavro {

DESCRIBE(CombatBanner, Component, BgImage, LeftBgImage, RightBgImage, BannerText, DefaultBannerPosY)

void CombatBanner::Place(float y)
{
	TavroUIExtension::SetLocalPositionY(Owner(), y);
}

void CombatBanner::Run(Tween tween, Ease ease, bool show)
{
	_tween = tween.SetEase(ease).OnComplete({this, [=, this] { OnCompleteListeners(_bannerType, show); }});
}

void CombatBanner::ShowBanner(BannerType bannerType, BannerAnimationType animationType, float time)
{
	using enum BannerAnimationType;
	_tween.Cancel();
	SetText(bannerType);
	_bannerType = bannerType;
	Owner().SetLocalScale({1, 1, 1});
	Place(animationType == Up ? -Away : animationType == Down ? Away : DefaultBannerPosY);
	SetBannerAlpha(animationType == FadeIn ? 0 : 1);
	Vec3 rest = Owner().LocalPosition();
	rest.y = DefaultBannerPosY;
	if(animationType == Up || animationType == Down)
		Run(Tween::MoveLocal(Owner(), rest, time), Ease::OutCirc, true);
	else if(animationType == FadeIn)
		Run(Tween::Value(*this, 0, 1, time, [this](float alpha) { SetBannerAlpha(alpha); }), Ease::OutCirc, true);
}

void CombatBanner::HideBanner(BannerAnimationType animationType, float time)
{
	using enum BannerAnimationType;
	_tween.Cancel();
	Vec3 away = Owner().LocalPosition();
	if(animationType == Up || animationType == Down) {
		away.y = animationType == Up ? Away : -Away;
		return Run(Tween::MoveLocal(Owner(), away, time), animationType == Up ? Ease::InBack : Ease::OutCirc, false);
	}
	if(animationType != FadeOut && animationType != FadeOutScaleUp)
		return Place(Away);
	SetBannerAlpha(1);
	const bool grows = animationType == FadeOutScaleUp;
	Run(Tween::Value(*this, 1, 0, time,
	                 [=, this](float value) {
		                 if(grows)
			                 CombatBanner::FadeOutScaleUp(value);
		                 else
			                 SetBannerAlpha(value);
	                 }),
	    Ease::OutCirc, false);
}

void CombatBanner::SetText(BannerType bannerType)
{
	switch(bannerType) {
	case BannerType::Exploration:
		return SetText("#주변의 적들을 찾고 있습니다.");
	case BannerType::EnterDungeon:
		return SetText("BATTLE START");
	case BannerType::EnterStage:
		return;
	case BannerType::Victory:
		return SetText("VICTORY");
	case BannerType::Defeat:
		return SetText("DEFEATED");
	case BannerType::ChallengeStart:
		return SetText("#강력한 적이 다가오고 있습니다.");
	default:
		return SetText("bannerType : " + std::string(NamesOf<BannerType>().NameOf(int(bannerType))));
	}
}

void CombatBanner::SetText(const std::string &text)
{
	BannerText.If([&](TavroText &label) { label.SetText(text); });
}

void CombatBanner::SetBannerAlpha(float alpha)
{
	BannerText.If([=](TavroText &label) { label.Owner().Alpha = alpha; });
	for(const auto &image : {BgImage, LeftBgImage, RightBgImage})
		image.If([=](TavroImage &part) { part.Color = Color{255, 255, 255, uint8_t(223 * std::clamp(alpha, 0.f, 1.f))}; });
	SetActive(BgImage, alpha > .1f);
}

void CombatBanner::SetBannerScale(float value, float maxScale)
{
	const float scale = 1 + (maxScale - 1) * std::clamp(value, 0.f, 1.f);
	Owner().SetLocalScale({scale, scale, scale});
}

void CombatBanner::FadeOutScaleUp(float value)
{
	SetBannerAlpha(value);
	SetBannerScale(1 - value, 3);
}

} // namespace Tavro
