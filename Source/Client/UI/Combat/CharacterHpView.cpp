#include "CharacterHpView.h"

#include "Client/UI/Screens/Fill.h"
#include "Client/UI/ShortCut/TavroShortCut.h"
#include "Client/UI/Widgets/Layout/TavroUIExtension.h"

namespace Tavro {

DESCRIBE(CharacterHpView, UnitHpViewFollow, HighlightSection, OfflineImage, CurrentActionImage, TalkBalloon, PcHpImage,
         NpcHpImage)
DESCRIBE(MonsterHpView, UnitHpViewFollow, BossImage, BossTitle, BossSize)

bool CharacterHpView::BindUnit(const ObjectId &unitId)
{
	if(!UnitHpViewFollow::BindUnit(unitId))
		return false;
	const auto *character = dynamic_cast<const SharedCharacter *>(Unit());
	const Ref<TavroImage> look = character && character->IsNpc ? NpcHpImage : PcHpImage;
	if(!look)
		return true;
	for(const auto &bar : {HpBar, HpDoubleBar})
		bar.If([&](Image &image) {
			image.Frame = look->Frame;
			image.Sprite = look->Sprite;
		});
	// The trail keeps its own pale tint.
	HpBar.If([&](Image &image) { image.Tint = look->Tint; });
	return true;
}

void CharacterHpView::SetCurrentActionUnit(bool show)
{
	CurrentActionImage.If([=](TavroImage &image) { image.Show(show); });
}

void CharacterHpView::SetHighlightShortCut(const std::string &key)
{
	TavroUIExtension::AddShortCut<TavroTutorialShortCut>(HighlightSection, key).If([](TavroTutorialShortCut &shortCut) {
		shortCut.HighlightWidthScale = shortCut.HighlightHeightScale = 2;
	});
}

void CharacterHpView::SetOnline(bool online)
{
	OfflineImage.If([=](TavroImage &image) { image.Show(!online); });
}

void CharacterHpView::ShowTalk(const std::string &text, float duration)
{
	TalkBalloon.If([&](Tavro::TalkBalloon &balloon) { balloon.Show(text, duration); });
}

void CharacterHpView::HideTalk()
{
	TalkBalloon.If([](Tavro::TalkBalloon &balloon) { balloon.Hide(); });
}

void CharacterHpView::EnableTalk(bool enable)
{
	TalkBalloon.If([=](Tavro::TalkBalloon &balloon) { balloon.EnableTalk(enable); });
}

bool MonsterHpView::BindUnit(const ObjectId &unitId)
{
	const bool isBound = UnitHpViewFollow::BindUnit(unitId);
	const bool isBoss = isBound && IsBossMonster();
	BossImage.If([=](TavroImage &image) { image.Show(isBoss); });
	SetActive(BossTitle, isBoss);
	if(!_size)
		_size = {Owner().Width, Owner().Height};
	Owner().Width = isBoss && BossSize.x > 0 ? Length(BossSize.x) : _size->first;
	Owner().Height = isBoss && BossSize.y > 0 ? Length(BossSize.y) : _size->second;
	return isBound;
}

float MonsterHpView::Width() const
{
	const float title = BossTitle && BossTitle->IsActive() ? BossTitle->Area.w * Owner().Scale.x : 0;
	return std::max(title, UnitHpViewFollow::Width());
}

void MonsterHpView::PerformDead()
{
	UnitHpViewFollow::PerformDead();
	UnbindUnit();
}

} // namespace Tavro
