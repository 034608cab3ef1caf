/*
 * Fills the card for a skill or a relic and shows it. The overloads for a skill record and a fight
 * log node first run the one that takes a uid, which clears, fills and shows the card, and then
 * write their own details over it. Relics follow the same pattern on their own path. Buttons are
 * set up last, because each fill hides them again; a click on one hands over the id of what the
 * slot holds at that moment.
 */
#include "SkillTooltip.h"

#include "Client/UI/Screens/Popups.h"
#include "Client/UI/Skills/SetInfoElem.h"
#include "Client/UI/Skills/SkillTypeTag.h"
#include "Client/UI/Slots/SkillSlot.h"
#include "Client/UI/Widgets/Buttons/TavroButton.h"
#include "Client/UI/Widgets/Images/TavroImageLabel.h"
#include "Client/UI/Widgets/Images/TavroSpriteHelper.h"
#include "Client/UI/Widgets/Text/GradeTag.h"
#include "GameDataManager/Tables/GameDataManager.h"
#include "GameLogic/Log/SkillLogNodes.h"
#include "GameLogic/Log/SkillResult.h"

using namespace Tavro::GameData;

namespace Tavro {

DESCRIBE(SkillTooltip, TooltipSmall, SkillName, SkillDesc, RelicMainStat, SkillSlot, GradeTag, SkillTypeTag, SkillAttribute,
         SkillResult, RelicTypeText, RelicStatName, ImmuneTag, RelicStatGroup, ContinuousInfoGroup, ButtonSection,
         ContinuousInfos, TooltipButtons, Close)
DESCRIBE(SkillTooltipSmall, TooltipSmall, Icon)
DESCRIBE(SkillTrainingSuccess, Component)

void SkillTooltip::Clear()
{
	SkillSlot.If([](UI::SkillSlot &slot) { slot.Clear(); });
	for(const auto &button : TooltipButtons)
		SetActive(button, false);
	for(const auto &part : {ImmuneTag, RelicStatGroup, ButtonSection})
		SetActive(part, false);
	SetActive(RelicTypeText, false);
	SetActive(GradeTag, false);
	SetActive(SkillTypeTag, false);
	SetActive(SkillAttribute, false);
	SetActive(SkillResult, false);
	SetText(SkillName, "");
	SetSkillContinuousInfos(0);
	// Stays visible when no data is found for the uid, together with the empty name set above.
	SetLang(Message, "lang.common.desc.none");
}

// ---- Skills

void SkillTooltip::Invalidate(uint64_t uid, uint32_t level, int descTypeIndex, uint32_t mastery)
{
	if(!uid)
		return Close();
	Clear();
	SkillSlot.If([=](UI::SkillSlot &slot) { slot.SetSkill(uid, level); });
	if(const auto *info = TavroSkillHelper::GetSkillInfo(uid))
		InvalidateInner(*info, level, descTypeIndex, mastery);
	Show();
}

void SkillTooltip::InvalidateInner(const SkillInfoSpec &info, uint32_t level, int descTypeIndex, uint32_t mastery)
{
	SetText(SkillName, info.Name());
	SetText(SkillDesc, info.Desc());
	Fill(GradeTag, info.SkillGrade());
	const SkillType type = TavroSkillHelper::GetSkillType(info.SkillType());
	// A type without a text has no tag.
	SetActive(SkillTypeTag, !TextDataManager::GetSkillTypeText(uint32_t(type)).empty());
	Fill(SkillTypeTag, type);
	// Clear has hidden the label, so a skill without an attribute needs no further step.
	if(info.SkillAttribute() != SAT_None)
		SkillAttribute.If([&](TavroImageLabel &label) {
			label.SetActiveObject(true);
			label.SetSubSprite(TavroSpriteHelper::GetSkillAttributeSpriteInfo(info.SkillAttribute()));
			label.SetLabelText(TextDataManager::GetSkillAttrText(info.SkillAttribute()));
		});
	SetActive(ImmuneTag, info.IsImmune());
	SetSkillContinuousInfos(info.Uid());
	SetText(Message, TavroSkillHelper::GetSkillDesc(info.Uid(), level, descTypeIndex, mastery));
}

void SkillTooltip::Invalidate(const Record<DBSkill> &dbSkill, const Record<DBSkillSlot> &slotInfo, bool showButtonSection,
                              int descTypeIndex)
{
	if(!dbSkill)
		return Close();
	// Without a slot record the description is worked out with mastery 0.
	Invalidate(dbSkill->Uid(), dbSkill->Level(), descTypeIndex, slotInfo ? slotInfo->Mastery() : 0);
	// Must follow the call above, which clears the slot and fills it from uid and level alone.
	SkillSlot.If([&](UI::SkillSlot &slot) { slot.SetDbSkill(dbSkill, false); });
	ShowButtonSection(showButtonSection);
}

void SkillTooltip::Invalidate(const Record<DBSkill> &dbSkill, bool showButtonSection, int descTypeIndex)
{
	Invalidate(dbSkill, Record<DBSkillSlot>(), showButtonSection, descTypeIndex);
}

void SkillTooltip::Invalidate(const SkillActionLogNode *logNode)
{
	if(!logNode)
		return Close();
	// Puts the skill's general texts in place first; a node that is not a skill use keeps them.
	Invalidate(logNode->SkillUid, 0);
	const auto *use = logNode->As<SkillInvokeActionLogNode>();
	if(!use)
		return;
	std::string results;
	size_t effects = 0;
	// Continuous results go to the effect rows from row 0 on, over the skill's own effects. The
	// others are joined into one message: damage, continuous, heal gives a message of two texts
	// and one row.
	for(const SkillCompResultStruct &result : use->GetSkillResultStruct())
		if(result.ResultType == SkillCompResultType::Continuous)
			SetContinuousInfo(effects++, result.ResultName, result.ResultDesc);
		else
			results += result.ResultDesc + " ";
	// Without results the description of the skill stays.
	if(!results.empty())
		SetText(Message, results);
	// The result tag is hidden when the type has no entry in its table.
	SetActive(SkillResult, SkillResult && SkillResult->Invalidate(logNode->ResultType));
}

// ---- Relics

void SkillTooltip::InvalidateRelic(uint64_t uid)
{
	if(!uid)
		return Close();
	Clear();
	SkillSlot.If([=](UI::SkillSlot &slot) { slot.SetRelic(uid); });
	SetActive(RelicTypeText, true);
	if(const auto *relic = GameDataManager::GetData<RelicInfoSpec>(uid)) {
		Fill(GradeTag, relic->RelicGrade());
		SetText(SkillName, relic->Name());
		SetText(SkillDesc, relic->Desc());
		SetText(Message, TavroSkillHelper::GetRelicDesc(uid));
		// A relic's lasting effects are those of the skill it refers to.
		SetSkillContinuousInfos(relic->SkillUid());
		SetActive(RelicStatGroup, true);
		SetText(RelicMainStat, TavroString::Format("{0}", relic->MainStatValue()));
		SetText(RelicStatName, TextDataManager::StatToString(relic->MainStatType()));
	}
	Show();
}

void SkillTooltip::InvalidateRelic(const Record<DBRelic> &dbRelic, bool showButtonSection)
{
	if(!dbRelic)
		return Close();
	InvalidateRelic(dbRelic->Uid());
	// As with skills, the record goes in after the fill by uid, which would otherwise clear it.
	SkillSlot.If([&](UI::SkillSlot &slot) { slot.SetDbRelic(dbRelic, false); });
	ShowButtonSection(showButtonSection);
}

// ---- Effect rows and buttons

void SkillTooltip::SetSkillContinuousInfos(uint64_t uid)
{
	// The group starts hidden, and SetContinuousInfo turns it on again with the first row that has
	// content.
	SetActive(ContinuousInfoGroup, false);
	for(const auto &line : ContinuousInfos)
		SetActive(line, false);
	size_t index = 0;
	// The index also advances for a hidden row, so an unnamed first effect leaves row 0 hidden and
	// the second effect in row 1.
	for(const auto *effect : TavroSkillHelper::GetSkillContinuousInfos(uid))
		SetContinuousInfo(index++, effect->Name(), effect->Desc());
}

void SkillTooltip::SetContinuousInfo(size_t index, const std::string &name, const std::string &description)
{
	// Effects beyond the available rows are dropped: with three rows, index 3 is ignored.
	if(index >= ContinuousInfos.size())
		return;
	const bool isShown = !name.empty() && !description.empty();
	SetActive(ContinuousInfos[index], isShown);
	Fill(ContinuousInfos[index], name, description);
	if(isShown)
		SetActive(ContinuousInfoGroup, true);
}

void SkillTooltip::ShowButtonSection(bool show)
{
	SetActive(ButtonSection, show);
}

void SkillTooltip::SetButtonEvent(int index, Callback<const std::string &> callback, const std::string &text)
{
	// The cast turns a negative index into a huge number, so one comparison rejects both ends of
	// the range.
	if(size_t(index) >= TooltipButtons.size() || !TooltipButtons[index])
		return;
	TavroButton &button = *TooltipButtons[index];
	// An empty text keeps the label the button already has.
	if(!text.empty())
		button.SetLabelText(text);
	// Setting a button twice replaces its action; otherwise one click would run both callbacks.
	button.Click.Clear();
	button.Click.Add({this, [this, callback = std::move(callback)] {
		                  // The id is read at the click, before Close.
		                  callback(SkillTooltipId());
		                  Close();
	                  }});
	button.Show();
}

std::string SkillTooltip::SkillTooltipId() const
{
	if(!SkillSlot)
		return "";
	return SkillSlot->Dbid.empty() ? GameDataManager::GetStringByUid(SkillSlot->Uid) : SkillSlot->Dbid;
}

void SkillTooltip::Close()
{
	// Inside a ModalPopup the whole popup has to close; a card placed directly in a screen only
	// hides.
	if(const auto popup = Owner().Get<ModalPopup>())
		popup->Close();
	else
		Hide();
}

void SkillTooltipSmall::Invalidate(const std::string &iconName, const std::string &message)
{
	SetIcon(Icon, iconName);
	// The base class must be named, since the overload with two arguments hides the inherited one.
	TooltipSmall::Invalidate(message);
}

} // namespace Tavro
