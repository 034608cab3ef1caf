#include "CombatAlerts.h"

#include "Client/Managers/SoundManager.h"
#include "Client/SceneManagement/Scenes/GnbSceneRoot.h"
#include "Client/UI/Widgets/Effects/TavroStyle.h"
#include "GameDataManager/Tables/GameDataManager.h"

namespace Tavro {

DESCRIBE(BossAppearanceView, TavroView)
DESCRIBE(DetectingEnemyView, TavroView)
DESCRIBE(DetectingBossView, DetectingEnemyView)
DESCRIBE(DetectingMobView, DetectingEnemyView)
DESCRIBE(SuddenDeathAlertView, TavroView, Title, Description)
DESCRIBE(EnrageAlertView, TavroView)
DESCRIBE(ChallengeVictoryView, TavroView, TitleText, StageText)
DESCRIBE(ChallengeDefeatView, TavroView, StageText)
DESCRIBE(CombatProgressInfoView, Component, ChapterNameLabel, StageNameLabel, GoldTimeUnitLabel, ExpTimeUnitLabel, GoldLabel,
         ExpLabel)
DESCRIBE(AdventureRewardView, TavroView, GoldText, ExpText, GoldIcon, ExpIcon)

static void Write(const Ref<TavroText> &label, const std::string &text)
{
	label.If([&](TavroText &present) { present.SetText(text); });
}

void BossAppearanceView::Show()
{
	TavroView::Show();
	SoundManager::Instance().PlaySound("Snd_UI_Battle_Boss_Appear");
}

void DetectingEnemyView::Appear(float delay)
{
	CancelInvoke();
	InvokeAfter(&DetectingEnemyView::AppearNow, delay);
}

void DetectingEnemyView::AppearNow()
{
	Show();
	Owner().Get<Animator>().If([](Animator &animator) {
		animator.SetTrigger(InitTrigger);
		animator.ResetTrigger(HideTrigger);
	});
}

void DetectingEnemyView::Disappear()
{
	// It may be about to come.
	CancelInvoke(&DetectingEnemyView::AppearNow);
	if(IsHidden())
		return;
	Owner().Get<Animator>().If([](Animator &animator) { animator.SetTrigger(HideTrigger); });
	HideAfter(1.5f);
}

void SuddenDeathAlertView::Invalidate(int additionalDamagePercent)
{
	Write(Title, TextDataManager::GetText("lang.arena.sudden_death"));
	Write(Description,
	      TextDataManager::GetFormattedText("lang.arena.desc.sudden_death.effect", float(additionalDamagePercent) * .01f));
}

void ChallengeVictoryView::SetStageName(const std::string &name)
{
	Write(StageText, name);
}

void ChallengeVictoryView::SetTitleKey(const std::string &key)
{
	Write(TitleText, TextDataManager::GetText(key));
	if(TitleText)
		TitleText->Owner().Get<TavroStyle>().If([&](TavroStyle &style) {
			style.Uid = GameDataManager::GetUidByString(key);
			style.UidString = key;
		});
}

void ChallengeDefeatView::SetStageName(const std::string &name)
{
	Write(StageText, name);
}

void CombatProgressInfoView::Init()
{
	SetChapterNameText("");
	SetGold(0);
	SetExp(0);
	SetTimeUnitText(TextDataManager::GetFormattedText("lang.adventure.rpm", ""));
}

void CombatProgressInfoView::SetChapterNameText(const std::string &name)
{
	Write(ChapterNameLabel, name);
}

void CombatProgressInfoView::SetStageNameText(const std::string &name)
{
	Write(StageNameLabel, name);
}

void CombatProgressInfoView::SetGold(uint32_t gold)
{
	GoldLabel.If([=](TavroNumberText &label) { label.SetNumber(TavroText::NumberOf(gold)); });
}

void CombatProgressInfoView::SetExp(uint32_t exp)
{
	ExpLabel.If([=](TavroNumberText &label) { label.SetNumber(TavroText::NumberOf(exp)); });
}

void CombatProgressInfoView::SetTimeUnitText(const std::string &text)
{
	Write(GoldTimeUnitLabel, text);
	Write(ExpTimeUnitLabel, text);
}

void AdventureRewardView::Invalidate(int goldDelta, int expDelta)
{
	GoldText.If([=](TavroText &label) { label.SetNumber(goldDelta); });
	ExpText.If([=](TavroText &label) { label.SetNumber(expDelta); });
	CancelInvoke(&AdventureRewardView::ShowRewardVfx);
	InvokeAfter(&AdventureRewardView::ShowRewardVfx, 1);
}

void AdventureRewardView::ShowRewardVfx()
{
	const auto at = [](const Ref<Image> &icon) { return icon ? Ref<Object>(icon->Owner()) : nullptr; };
	if(GnbSceneRoot::Instance && GnbSceneRoot::Instance->TopInfoBar)
		GnbSceneRoot::Instance->TopInfoBar->ShowRewardVfx(
		    {{SlotDataType::Gold, at(GoldIcon), 5}, {SlotDataType::Exp, at(ExpIcon), 5}});
}

} // namespace Tavro
