/*
 * Fills the widgets that describe a piece of equipment, and the sections and buttons built around
 * them. Each way of showing a piece first runs Clear, which hides the optional parts, and then the
 * Show methods switch on what the piece has. An owned piece takes its soul, energy and level from
 * its record, while a table piece takes them from its spec. Selection is kept in the section and
 * reported through a callback, so that a list can coordinate several sections.
 */
#include "EquipDetailInfoSection.h"

#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/UI/Equipment/SoulInfoElem.h"
#include "Client/UI/Equipment/SoulNameElem.h"
#include "Client/UI/Equipment/SoulStat.h"
#include "Client/UI/Screens/Fill.h"
#include "Client/UI/Slots/EquipSlot.h"
#include "Client/UI/Widgets/Layout/FitToChildText.h"
#include "Client/UI/Widgets/Layout/FitToChildren.h"
#include "Client/UI/Widgets/Text/GradeTag.h"
#include "Engine/Animation/ClipPlayer.h"
#include "GameLogic/Units/Equip.h"
#include "Rules/Possessions.h"

using namespace Tavro::GameData;

namespace Tavro {

DESCRIBE(EquipDetailInfoSection, Component, EquipSlot, EquipName, ClassName, EquipType, SoulEnergy, MythrilBonusText,
         EquipMainStat, EquipMainStatName, EquipDiffStat, EquipMainStat2, EquipMainStat2Name, EquipDiffStat2, MainStat1,
         MainStat2, SoulStats, SoulSkills, MythrilBonus, GradeInfo, SelectedFrame, SubStats, SoulName, SoulSkillMain,
         SoulSkillSub, Fitter, OnSelect)
DESCRIBE(EquipDiffSection, Component, EquipDetail, EnhanceButton, SynthesisButton, ScaleAnimation, OnEquip, OnUnEquip, OnEnhance,
         OnSynthesis)
DESCRIBE(EquipSetPassiveElem, Component)
DESCRIBE(EquipCraftSection, Component, Content, StoneListPrefab)

static const EquipSpec *FindSpec(uint64_t uid)
{
	const auto *spec = GameDataManager::GetData<EquipSpec>(uid);
	if(!spec)
		TavroLog::LogError("[EquipScrollItem] Cannot find EquipSpec for {0}", uid);
	return spec;
}

// Decides whether the soul's name and skills are shown, and whether the sub stats are drawn in the
// dragon or the monster style.
static bool HasDragonSoul(const EquipSpec &spec)
{
	return spec.EquipSoulType() == EquipSoulType_Soul || spec.EquipSoulType() == EquipSoulType_InGameSoul;
}

void EquipDetailInfoSection::Invalidate(const Record<DBEquip> &equip, OnSelected onEquipSelected, bool showUpgradeStatus,
                                        bool showIcon)
{
	const EquipSpec *spec = equip ? FindSpec(equip->Uid()) : nullptr;
	if(!spec)
		return;
	// Clear also drops the id and the callback, so both are assigned only after it.
	Clear(showIcon);
	_equipId = equip->Dbid();
	_onEquipSelect = std::move(onEquipSelected);

	const UserManager &user = *UserManager::Instance();
	const auto worn = user.GetCurrentEquipForSlot(spec->type());
	const bool isWorn = worn && worn->Dbid() == _equipId;
	if(showIcon && EquipSlot) {
		EquipSlot->SetEquip(equip, isWorn);
		if(showUpgradeStatus)
			EquipSlot->ShowUpgradeStatus();
	}
	// Type None has no soul data, so null is expected here; ShowSpec then fills only the name,
	// class, type and grade.
	const auto info = spec->EquipSoulType() == EquipSoulType_None ? nullptr : Equip::LoadSouls(*equip);
	ShowSpec(*spec, info.get());
	if(info) {
		ShowSoul(*spec, *info, equip->SoulUidMain(), UserManager::IsMaxLevel(*equip));
		ShowSoulEnergy(*spec, equip->SoulEnergyUseCount(), equip->SoulEnergyLimit());
		ShowSubStats(*info, HasDragonSoul(*spec));
		// The comparison needs another piece in the same slot and a shown piece that the user
		// owns. Comparing the worn piece with itself would yield only zeros.
		if(worn && !isWorn && user.GetEquip(_equipId))
			ShowDifference(*info, *worn);
	}
	// Fits the layout last, when the rows have been switched and their texts are set.
	Fill(Fitter);
}

void EquipDetailInfoSection::Invalidate(uint64_t uid, uint32_t level)
{
	const EquipSpec *spec = uid ? FindSpec(uid) : nullptr;
	if(!spec)
		return;
	Clear(true);
	Fill(EquipSlot, uid, level);
	const auto info = spec->EquipSoulType() == EquipSoulType_None ? nullptr : Equip::LoadSouls(uid, level);
	ShowSpec(*spec, info.get());
	if(info) {
		// A table piece has no record, so its soul comes from the spec, its sub skill is shown as
		// awake and its used energy as 0. Sub stats and the comparison are left out.
		ShowSoul(*spec, *info, spec->SoulUid(), true);
		ShowSoulEnergy(*spec, 0, GameDataManager::GetConfigNumber("config.equip.soul.select.mutation.probability", 5));
	}
	Fill(Fitter);
}

void EquipDetailInfoSection::Invalidate(const std::string &uidString, uint32_t level)
{
	Invalidate(UidOf(uidString), level);
}

void EquipDetailInfoSection::InvalidateUnknown(GameData::EquipType type, StatType statType, uint32_t grade)
{
	Clear(true);
	EquipSlot.If([=](Tavro::EquipSlot &slot) {
		slot.InitSilhouetteSlot(type);
		slot.ShowQuestionMark();
		slot.SetGrade(grade);
		slot.SetClickListener({});
	});
	SetText(EquipType, TextDataManager::GetEquipTypeText(type));
	SetLang(EquipName, "lang.common.random");
	Fill(GradeInfo, grade);
	// Only the first main stat is announced; Clear has already hidden the second row.
	SetActive(MainStat1, true);
	SetText(EquipMainStatName, TextDataManager::StatToString(statType));
	SetLang(EquipMainStat, "lang.common.questionmark");
}

void EquipDetailInfoSection::ShowDefaultIcon(GameData::EquipType type)
{
	Clear(true);
	EquipSlot.If([=](Tavro::EquipSlot &slot) { slot.InitDefaultSlot(type); });
}

void EquipDetailInfoSection::Clear(bool showIcon)
{
	// Resets the flag directly and not through DeSelect, so that no listener hears of a change
	// while the section is being refilled.
	_selected = false;
	_equipId.clear();
	_onEquipSelect = {};
	ShowSelectFrame(false);
	SetActive(EquipSlot, showIcon);
	for(const Ref<Object> &part : {MainStat1, MainStat2, SoulStats, SoulSkills, MythrilBonus})
		SetActive(part, false);
	for(const Ref<TavroText> &label : {SoulEnergy, EquipDiffStat, EquipDiffStat2})
		SetActive(label, false);
	for(const Ref<TavroText> &label : {EquipName, ClassName, EquipType, EquipMainStat, EquipMainStatName})
		SetText(label, "");
	Fill(GradeInfo, 0u);
}

void EquipDetailInfoSection::ShowSpec(const EquipSpec &spec, const EquipInfo *info)
{
	SetText(EquipName, spec.Name());
	SetText(ClassName, TextDataManager::GetClassString(spec.ClassType()));
	SetText(EquipType, TextDataManager::GetEquipTypeText(spec.type()));
	Fill(GradeInfo, spec.EquipGrade());
	// Missing data is an error only for a type that should have a soul. In both cases the stat
	// rows stay hidden as Clear left them.
	if(!info) {
		if(spec.EquipSoulType() != EquipSoulType_None)
			TavroLog::LogError("Invalid EquipInfo for " + GameDataManager::GetStringByUid(spec.Uid()));
		return;
	}
	// A line of type ST_None hides its row, so a piece with one main stat shows one row.
	const auto show = [](const StatStruct &line, const auto &row, const auto &name, const auto &value) {
		SetActive(row, line.StatType != ST_None);
		SetText(name, TextDataManager::StatToString(line.StatType));
		SetText(value, TavroString::NumberFormat(line.StatFinal));
	};
	show(info->MainStats[0], MainStat1, EquipMainStatName, EquipMainStat);
	show(info->MainStats[1], MainStat2, EquipMainStat2Name, EquipMainStat2);
}

void EquipDetailInfoSection::ShowSoul(const EquipSpec &spec, const EquipInfo &info, uint64_t soulUid, bool isAwake)
{
	if(!HasDragonSoul(spec))
		return;
	SetActive(SoulSkills, true);
	SetActive(SoulName, true);
	Fill(SoulName, soulUid);
	// A skill uid of 0 means that the soul lacks this skill, and its block is hidden.
	SetActive(SoulSkillMain, info.MainSkillUid != 0);
	Fill(SoulSkillMain, info.MainSkillUid, 1, true);
	SetActive(SoulSkillSub, info.SubSkillUid != 0);
	// For an owned piece the sub skill counts as awake once the piece has reached its maximum
	// level.
	Fill(SoulSkillSub, info.SubSkillUid, 10, isAwake);
}

/// Only equipment of type `Soul` has soul energy and a mithril bonus.
void EquipDetailInfoSection::ShowSoulEnergy(const EquipSpec &spec, int64_t used, int64_t limit)
{
	if(spec.EquipSoulType() != EquipSoulType_Soul)
		return;
	SetActive(MythrilBonus, true);
	SetLang(MythrilBonusText, "lang.common.percent", GameDataManager::GetConfigNumber("config.mithril.mining.bonus.percent", 20));
	SetActive(SoulEnergy, true);
	SetText(SoulEnergy, Lang("lang.common.soulenergy.num", used, limit) + " " + Lang("lang.common.soulforge"));
}

void EquipDetailInfoSection::ShowSubStats(const EquipInfo &info, bool isDragon)
{
	// The number of rows is fixed by the widgets. With 4 rows and 2 sub stats, rows 0 and 1 are
	// filled and rows 2 and 3 are hidden; stats beyond the last row are not shown.
	for(size_t i = 0; i < SubStats.size(); ++i) {
		SetActive(SubStats[i], i < info.SubStats.size());
		if(!SubStats[i] || i >= info.SubStats.size())
			continue;
		if(isDragon)
			SubStats[i]->InvalidateDragon(info.SubStats[i]);
		else
			SubStats[i]->InvalidateMonster(info.SubStats[i]);
	}
	// The block appears only if at least one row is in use. Each row's own flag is asked, because
	// SoulStats itself is still switched off by Clear.
	SetActive(SoulStats, std::ranges::any_of(SubStats, [](const auto &row) { return row && row->Owner().IsActiveSelf(); }));
}

void EquipDetailInfoSection::ShowDifference(const EquipInfo &info, const DBEquip &worn)
{
	const auto other = Equip::LoadSouls(worn);
	if(!other)
		return;
	const Ref<TavroText> labels[] = {EquipDiffStat, EquipDiffStat2};
	for(size_t i = 0; i < std::size(labels); ++i) {
		// The gain is this piece minus the worn one: 120 against 100 shows +20 in green, 80
		// against 100 shows the loss of 20 in red. The plus is added here, while a minus comes
		// from the number itself.
		const int64_t gain = info.MainStats[i].StatFinal - other->MainStats[i].StatFinal;
		// Equal values need no label, and values of different stat types cannot be compared, so
		// both cases hide it.
		SetActive(labels[i], gain && info.MainStats[i].StatType == other->MainStats[i].StatType);
		SetText(labels[i], (gain > 0 ? "<color=#7FD06A>+" : "<color=#FF6A5C>") + TavroString::NumberFormat(gain) + "</color>");
	}
}

void EquipDetailInfoSection::OnSelect()
{
	// The new state is stored before the callback runs, so that a listener which calls DeSelect
	// sees the current one.
	_selected = !_selected;
	ShowSelectFrame(_selected);
	_onEquipSelect(_equipId, _selected);
}

void EquipDetailInfoSection::DeSelect()
{
	// Going through OnSelect tells the listener about the change. The check is needed because
	// OnSelect toggles, and would select a section that was not selected.
	if(_selected)
		OnSelect();
}

void EquipDetailInfoSection::ShowSelectFrame(bool show)
{
	Tavro::SetEnabled(SelectedFrame, show);
}

void EquipDiffSection::Invalidate(const Record<DBEquip> &equip, OnAction callback, bool changed)
{
	if(!equip)
		return TavroLog::LogError("Equip is null");
	// Report passes copies of the callback and the id, so a handler may call Invalidate on this
	// section while it runs.
	_callback = std::move(callback);
	_equipId = equip->Dbid();
	Fill(EquipDetail, equip);
	UpdateEnhanceButton(*equip, EnhanceButton, SynthesisButton);
	ScaleAnimation.If([=](ClipPlayer &player) {
		// Always returns the clip to its start, so that a highlight still running for the previous
		// piece does not carry over.
		player.Rewind();
		player.Stop();
		if(changed)
			player.Play();
	});
}

void UpdateEnhanceButton(const DBEquip &equip, const Ref<Object> &enhanceButton, const Ref<Object> &synthesisButton)
{
	// At the last grade both buttons are hidden, and a missing grade spec is accepted. The tests
	// below check isLast first, which keeps them from reading a null grade.
	const bool isLast = equip.Grade() >= uint32_t(UserManager::MaxEquipGrade());
	const auto *grade = GameDataManager::GetData<EquipGradeSpec>(UidOf("equip_grade.", equip.Grade()));
	if(!isLast && !grade)
		return TavroLog::LogError("Fail to retrieve grade spec for grade {0}", equip.Grade());
	SetActive(enhanceButton, !isLast && equip.Level() < grade->MaxLevel());
	// With a maximum level of 20, a piece at level 19 gets the enhance button and one at level 20
	// the synthesis button, provided its grade is below EGT_EpicPlus.
	SetActive(synthesisButton, !isLast && equip.Level() >= grade->MaxLevel() && equip.Grade() < uint32_t(EGT_EpicPlus));
}

void EquipSetPassiveElem::Invalidate(uint64_t setUid, int, Callback<> callback)
{
	const Ref<FitToChildText> text = Owner().Get<FitToChildText>();
	if(!text)
		return;
	// Stored before SetText, so that OnTextSizeChanged finds this callback even if the layout
	// finishes within that call.
	_callback = std::move(callback);
	if(const auto *set = GameDataManager::GetData<EquipSetSpec>(setUid))
		text->SetText(set->Name());
	else
		text->SetText(TavroString::Format("Invalid Set Spec {0}", setUid), {this, [this] { OnTextSizeChanged(); }});
}

} // namespace Tavro
