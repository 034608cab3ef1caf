/*
 * Writes the chapter, the stage and the earnings to their labels. Init sets starting values, and
 * each setter then replaces its own value without touching the others.
 */
#include "CombatProgressInfoView.h"

#include "Client/UI/Screens/Fill.h"
#include "GameDataManager/Tables/GameDataManager.h"

namespace Tavro {

DESCRIBE(CombatProgressInfoView, Component, ChapterNameLabel, StageNameLabel, GoldTimeUnitLabel, ExpTimeUnitLabel, GoldLabel,
         ExpLabel)

void CombatProgressInfoView::Init()
{
	// The stage name is not reset here; it stays until SetStageNameText is called.
	SetChapterNameText("");
	SetGold(0);
	SetExp(0);
	// The argument is empty because the numbers have labels of their own.
	SetTimeUnitText(TextDataManager::GetFormattedText("lang.adventure.rpm", ""));
}

void CombatProgressInfoView::SetChapterNameText(const std::string &name)
{
	SetText(ChapterNameLabel, name);
}

void CombatProgressInfoView::SetStageNameText(const std::string &name)
{
	SetText(StageNameLabel, name);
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
	// Gold and experience share one unit text, so both labels change together.
	SetText(GoldTimeUnitLabel, text);
	SetText(ExpTimeUnitLabel, text);
}

} // namespace Tavro
