/*
 * Draws a skill or a relic, either from a record or from the game data alone. The setters first
 * clear the slot, then store Dbid, Uid and DataType, and then fill the parts; later calls such as
 * SetLevel, SetCount or SetExp add to that. Only the record's id is kept, so Shown and the
 * tooltips look the record up again and get its present state. An empty Dbid with a Uid means a
 * thing without a record, which is described by uid. ArenaSkillSlot also holds on to the record
 * itself.
 */
#include "SkillSlot.h"

#include "Client/Game/User/Loadouts/CombatSettingManager.h"
#include "Client/Managers/UIManager.h"
#include "Client/UI/Screens/Fill.h"
#include "Client/UI/Skills/SkillTooltip.h"
#include "Client/UI/Slots/ThingInfo.h"
#include "Client/UI/Widgets/Images/TavroSpriteHelper.h"
#include "GameLogic/Log/Snapshots.h"
#include "Utils/TavroColor.h"
#include "Utils/TavroLog.h"

namespace Tavro::UI {

using namespace GameData;

DESCRIBE(SkillSlot, BaseSlot, EquipStateIcon, BaseSkillIcon, LevelTextBg, NewTag, SkillAttributeImage, SkillGradeImage,
         SkillSubGradeImage, LevelText, NameText, ManaText, CountText, ManaGroup, BetterTag, UpgradeIndicator, ImmuneIndicator,
         ExpBar)
DESCRIBE(ArenaSkillSlot, SkillSlot)

void SkillSlot::Enable(const Ref<Image> &part, bool enabled)
{
	part.If([=](Image &image) { image.SetEnabled(enabled); });
}

void SkillSlot::Clear()
{
	// Relics put their grade into the frame, which is reset here while DataType still tells that a
	// relic was shown.
	if(DataType == SlotDataType::Relic)
		ClearRelicSlotBg();
	BaseSlot::Clear();
	Dbid.clear();
	_slotInfo = nullptr;
	Uid = 0;
	Level = 0;
	GradeType = EGT_None;
	AttributeType = SAT_None;
	// The list needs a single element type, hence the conversions of the TavroImage references.
	for(const Ref<Image> &image : {EquipStateIcon, BaseSkillIcon, NewTag, Ref<Image>(SkillAttributeImage),
	                               Ref<Image>(SkillGradeImage), Ref<Image>(SkillSubGradeImage)})
		Enable(image, false);
	for(const Ref<Object> &object : {ImmuneIndicator, BetterTag, UpgradeIndicator})
		SetActive(object, false);
	CountText.If([](TavroText &text) { text.SetEnabled(false); });
	HideLevel();
	SetMana(false, 0);
	SetName("");
	ExpBar.If([](TavroBar &bar) { bar.Hide(); });
}

void SkillSlot::HideLevel()
{
	// Only the display goes; Level keeps its value, which the tooltip of a skill without a record
	// still uses.
	LevelText.If([](TavroText &text) { text.Hide(); });
	Enable(LevelTextBg, false);
}

// ---- Skills

void SkillSlot::SetDbSkill(const Record<DBSkill> &skill, bool showEquipped)
{
	if(!skill)
		return Clear();
	SetSkill(skill->Uid(), skill->Level(), skill->Dbid());
	// Follows SetSkill, which clears the slot and would switch the mark off again.
	SetEquipped(showEquipped);
	// Of several copies of a skill, only the one that the player's skill map holds for the base
	// uid gets the indicator, and only that one can be tagged as new, until it has been checked.
	// Without the player's own info both stay off, as Clear left them.
	if(const auto own = CombatSettingManager::Instance().MyPartyMemberInfo()) {
		const auto best = own->GetSkillMapSkill(skill->BaseUid());
		const bool isBest = best && best->Dbid() == skill->Dbid();
		ActivateBaseSkillIndicator(isBest);
		SetNewTag(isBest && !skill->Check());
	}
}

void SkillSlot::SetSkill(uint64_t uid, uint32_t level, const std::string &dbId)
{
	Clear();
	Dbid = dbId;
	Uid = uid;
	DataType = SlotDataType::Skill;
	// An unknown uid still keeps its id, uid and level, but gets no name, icon or grade. A
	// negative mana cost is raised to 0, as it would become a huge number when unsigned.
	if(const auto *info = TavroSkillHelper::GetSkillInfo(uid))
		SetInner(info->Name(), info->IconName(), info->SkillAttribute(), info->SkillGrade(),
		         uint32_t(std::max(info->ManaCost(), 0)));
	SetLevel(level);
}

void SkillSlot::SetSkill(const std::string &iconName, SkillAttributeType attribute, EquipGradeType grade)
{
	// Only the looks are set. Dbid and Uid stay empty, so Shown returns an empty item.
	Clear();
	DataType = SlotDataType::Skill;
	SetInner("", iconName, attribute, grade, 0);
}

void SkillSlot::SetSharedSkill(const SharedSkill *skill)
{
	// Only the id of the shared skill is used; the level and the rest come from the record found
	// for it.
	SetDbSkill(CombatSettingManager::Instance().GetSkill(skill ? skill->dbId : ""), false);
}

void SkillSlot::SetInner(const std::string &skillName, const std::string &iconName, SkillAttributeType attribute,
                         EquipGradeType grade, uint32_t manaCost)
{
	SetName(skillName);
	SetSkillAttribute(attribute);
	SetSkillGrade(grade);
	SetIcon(iconName);
	SetMana(true, manaCost);
}

void SkillSlot::SetSkillAttribute(SkillAttributeType attribute)
{
	AttributeType = attribute;
	SkillAttributeImage.If(
	    [=](TavroImage &image) { image.SetSprite(TavroSpriteHelper::GetSkillAttributeSpriteInfo(attribute)); });
}

void SkillSlot::SetSkillGrade(EquipGradeType grade)
{
	GradeType = grade;
	// For no grade the sprite is left as it is; Clear has switched the image off.
	if(grade != EGT_None)
		SkillGradeImage.If([=](TavroImage &image) { image.SetSprite(TavroSpriteHelper::GetSkillGradeSpriteInfo(grade)); });
	Enable(SkillSubGradeImage, IsPlusTier(grade));
}

void SkillSlot::SetBossSkill(uint64_t uid, const std::string &dbId)
{
	// Draws the ordinary skill first, then replaces the parts that look different for a boss. In
	// the other order SetSkill would undo them.
	SetSkill(uid, 0, dbId);
	SetSkillGrade(EGT_None);
	const auto *info = TavroSkillHelper::GetSkillInfo(uid);
	// The skill type is asked for only if there is a casting time; otherwise the default value
	// picks the frame.
	const auto type = info && info->CastingTime() ? TavroSkillHelper::GetSkillType(info->SkillType()) : SkillType{};
	Enable(SlotBg, false);
	SkillGradeImage.If([=](TavroImage &image) {
		image.SetCommonSprite(type == SkillType::Casting      ? "frame_bossSkill_PDCasting"
		                      : type == SkillType::Channeling ? "frame_bossSkill_PDChanneling"
		                                                      : "frame_bossSkill_PD");
	});
	SetActive(ImmuneIndicator, info && info->IsImmune());
	Enable(SkillAttributeImage, false);
	Enable(SkillSubGradeImage, false);
	SetName(" ");
}

void SkillSlot::SetBossSkill(bool set)
{
	// The copy is needed: SetSkill takes the id by reference and clears Dbid before reading it, so
	// passing Dbid itself would lose the id. The level is dropped to 0, which hides it.
	if(!set)
		return SetSkill(Uid, 0, std::string(Dbid));
	// Works on the skill already shown and only changes its frame, sub-grade and name, so the
	// skill has to be set before.
	Enable(SlotBg, false);
	SkillGradeImage.If([](TavroImage &image) { image.SetCommonSprite("frame_bossSkill_D"); });
	Enable(SkillSubGradeImage, false);
	SetName(" ");
}

// ---- Relics

void SkillSlot::SetDbRelic(const Record<DBRelic> &relic, bool showEquipped)
{
	// A null relic becomes uid 0, which leaves a cleared slot with the empty relic frame.
	SetRelic(relic ? relic->Uid() : 0, relic ? relic->Dbid() : "");
	SetEquipped(relic && showEquipped);
}

void SkillSlot::SetRelic(uint64_t uid, const std::string &dbId)
{
	Clear();
	// Clear resets this frame only if a relic was shown before, so a slot that held a skill or
	// nothing needs it here.
	ClearRelicSlotBg();
	if(uid)
		SetRelicInner(uid, dbId);
}

void SkillSlot::SetRelicInner(uint64_t uid, const std::string &dbId)
{
	Dbid = dbId;
	Uid = uid;
	DataType = SlotDataType::Relic;
	const auto relic = ThingInfo::Find(DataType, uid);
	// Dbid, Uid and DataType are already set at this point, so a relic missing from the data still
	// counts as shown, only without name, icon and grade.
	if(!relic)
		return TavroLog::LogError("[SkillScrollItem] Cannot find RelicInfoSpec for {0}", uid);
	SetName(relic->Name);
	SlotBg.If([&](TavroImage &frame) {
		frame.SetSprite(TavroSpriteHelper::GetSlotBgGradeSpriteInfo(EquipGradeType(relic->Grade), true));
	});
	Enable(SkillSubGradeImage, IsPlusTier(relic->Grade));
	SetIcon(relic->Icon);
}

void SkillSlot::ClearRelicSlotBg()
{
	SlotBg.If([](TavroImage &frame) { frame.SetSprite(TavroSpriteHelper::GetSlotBgGradeSpriteInfo(EGT_None, true)); });
}

// ---- The parts

void SkillSlot::SetLevel(uint32_t level, std::string prefix, const std::string &color, const std::string &postfix)
{
	Level = level;
	// Level 0 means that there is none to show; the stored Level is 0 as well.
	if(!level)
		return HideLevel();
	if(prefix.empty())
		prefix = TextDataManager::GetText("lang.common.level.eng");
	// The postfix belongs to the number and takes its colour, while the prefix stays outside the
	// colour tag.
	const std::string number = std::to_string(level) + postfix;
	LevelText.If([&](TavroText &text) {
		text.Show();
		text.SetText(prefix + (color.empty() ? number : "<color=#" + color + ">" + number + "</color>"));
	});
	Enable(LevelTextBg, true);
}

void SkillSlot::SetLevel(uint64_t uid, uint32_t level)
{
	// Picks colour and postfix for the level. At the maximum it is coloured and gets the max text,
	// at or above the character's level it is only coloured, and below that it stays plain. The
	// call then goes to the other overload, which writes the text.
	const bool isMax = TavroSkillHelper::IsMaxLevel(uid, level);
	const bool hasCaughtUp = isMax || TavroSkillHelper::IsGeCharacterLevel(level);
	SetLevel(level, "", hasCaughtUp ? TavroColor::GetHexaDecimalCode(TavroColor::Mustard) : "",
	         isMax ? TextDataManager::GetText("lang.common.level.max") : "");
}

void SkillSlot::SetMana(bool show, uint32_t manaCost)
{
	ManaText.If([=](TavroText &text) { text.SetText(show ? std::to_string(manaCost) : ""); });
	// A cost of 0 hides the group, even though the text then reads "0".
	ShowManaGroup(show && manaCost);
}

void SkillSlot::ShowBaseSkillIndicator(bool visible)
{
	SetActive(BaseSkillIcon, visible);
}

void SkillSlot::SetName(const std::string &nameText)
{
	NameText.If([&](TavroText &text) { text.SetText(nameText); });
}

void SkillSlot::SetExp(float ratio, const std::string &text)
{
	ExpBar.If([&](TavroBar &bar) {
		bar.SetBar(ratio, text);
		// Clear hides the bar, so it has to be shown again whenever a value is set.
		bar.Show();
	});
}

void SkillSlot::SetSelectionColor(Color color)
{
	SelectionImage.If([=](Image &image) { image.Color = color; });
}

void SkillSlot::SetCount(int64_t count)
{
	// A count of 5 is written, 1 or less is not. An older number isn't removed here, so the slot
	// has to be cleared or refilled before a smaller count is set.
	if(count > 1)
		CountText.If([=](TavroText &text) {
			text.SetNumber(count);
			text.SetEnabled(true);
		});
}

void SkillSlot::EmptySlot(const std::string &emptySlotIcon)
{
	Clear();
	if(!emptySlotIcon.empty())
		Icon.If([&](TavroImage &icon) { icon.SetCommonSprite(emptySlotIcon); });
}

// ---- What it tells about itself

Record<DBSkill> SkillSlot::GetDbSkillInfo() const
{
	return CombatSettingManager::Instance().GetSkill(Dbid);
}

CommonItem SkillSlot::Shown() const
{
	// Without a record the uid alone describes the thing, as a single one; an empty slot gives an
	// empty item. With an id the result is built from the record as it is now.
	if(Dbid.empty())
		return Uid ? CommonItem(DataType, Uid, 1) : CommonItem();
	return DataType == SlotDataType::Relic ? CommonItem(CombatSettingManager::Instance().GetRelic(Dbid))
	                                       : CommonItem(GetDbSkillInfo());
}

Ref<SkillTooltip> SkillSlot::OpenTooltip() const
{
	return UIManager::Instance()->OpenPopup<SkillTooltip>(Layer);
}

void SkillSlot::ShowTooltip()
{
	// Any other DataType opens nothing.
	if(DataType == SlotDataType::Relic)
		ShowRelicTooltip();
	else if(DataType == SlotDataType::Skill)
		ShowSkillTooltip();
}

void SkillSlot::ShowSkillTooltip() const
{
	// The popup is opened only once there is something to put in it: a uid with the stored Level,
	// or the record found by id. If that record has gone, no tooltip appears.
	if(Dbid.empty() && Uid)
		OpenTooltip().If([this](SkillTooltip &card) { card.Invalidate(Uid, Level); });
	else if(const auto skill = GetDbSkillInfo())
		OpenTooltip().If([&](SkillTooltip &card) { card.Invalidate(skill, _slotInfo, false); });
}

void SkillSlot::ShowRelicTooltip() const
{
	// The same choice as for skills, but a relic has no level to pass on.
	if(Dbid.empty() && Uid)
		OpenTooltip().If([this](SkillTooltip &card) { card.InvalidateRelic(Uid); });
	else if(const auto relic = CombatSettingManager::Instance().GetRelic(Dbid))
		OpenTooltip().If([&](SkillTooltip &card) { card.InvalidateRelic(relic, false); });
}

void ArenaSkillSlot::SetDbSkill(const Record<DBSkill> &skill, bool showEquipped)
{
	// The base class keeps only the id, so the record is stored here in addition, even when it is
	// null and the slot has been cleared.
	SkillSlot::SetDbSkill(skill, showEquipped);
	_dbSkill = skill;
}

} // namespace Tavro::UI
