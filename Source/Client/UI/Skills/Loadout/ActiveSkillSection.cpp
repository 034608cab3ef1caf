/*
 * Shows one loadout of four skills or four relics and lets the player change, reorder and save it.
 * InvalidateSkill and InvalidateRelic run the same path: TakeLoadout fetches or builds
 * CurrentCombatSetting, the list and the icons of the other kind are rebuilt from it, then the
 * bindings play. _combatSettingType and _characterId select the loadout and must be set before
 * that path runs; _relicMode tells which list is shown. Taps open a change section, which reports
 * back through OnSkillChanged or OnRelicChanged. OnSave sends the loadouts, and its answer clears
 * the temporary ones and draws the section again.
 */
#include "ActiveSkillSection.h"

#include "Client/Game/User/Loadouts/CombatSettingManager.h"
#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/UI/Screens/Popups.h"
#include "Client/UI/Skills/AttributeInfoPopup.h"
#include "Client/UI/Skills/Loadout/LoadoutChangeSection.h"
#include "Client/UI/Skills/Loadout/SkillPresetPopup.h"
#include "Client/UI/Skills/Loadout/SkillReorderItem.h"
#include "Client/UI/Skills/SkillTooltip.h"
#include "Client/UI/Slots/SkillSlot.h"
#include "Client/UI/Widgets/Buttons/TavroToggleGroup.h"
#include "Engine/Animation/ClipPlayer.h"
#include "Engine/UI/ReorderableList.h"

using namespace Tavro::Protocol;

namespace Tavro {

DESCRIBE(ActiveSkillSection, Component, SkillListSection, RelicListSection, BaseTitleSection, SkillSlotTitleSection, GuideText,
         MasteryButtonCaption, GoldText, MythrilText, SkillChangeSection, RelicChangeSection, ListController, RelicListController,
         SkillPrefab, RelicPrefab, RelicIconPrefab, SkillIconPrefab, SkillListToggleAnimation, MasteryButton,
         SkillSlotCurrencyToggle, EmptyRelicIcon, OnSave, OnSkillSectionButton, OnRelicSectionButton, OnClickMasteryButton,
         OnClickDisabledMasteryButton, OnClickPresetButton, OnClickAttributeInfoButton, OnClickHelpButton,
         OnClickSkillSlotHelpButton, OnClickFirstSkillItem, OnClickFirstRelicItem)

static constexpr int Places[] = {0, 1, 2, 3};

void ActiveSkillSection::OnCreate()
{
	UserManager::Instance()->OnResourceChanged.Add({this, [this](const auto &) { InvalidateResourceChanges(); }});
	for(const auto &list : {ListController, RelicListController})
		if(list)
			list->Dropped.Add({this, [this](int dragged, int dropped) { InvalidateOrder(dragged, dropped); }});
	if(SkillSlotCurrencyToggle) {
		// The index is set before the handler is attached, so this first selection doesn't reach
		// OnSkillSlotCurrencyChanged.
		SkillSlotCurrencyToggle->SetSelectedIndex(0);
		SkillSlotCurrencyToggle->OnToggled = {this, [this](int index, TavroToggle &) { OnSkillSlotCurrencyChanged(index); }};
	}
}

void ActiveSkillSection::OnEnter()
{
	CombatSettingManager::Instance().ClearTempCombatSetting(_combatSettingType);
}

void ActiveSkillSection::OnExit()
{
	CombatSettingManager::Instance().ClearTempCombatSetting(_combatSettingType);
	Owner().SetActive(false);
}

// ---- Choosing the loadout

void ActiveSkillSection::InvalidateSkill()
{
	// The order matters: the list is drawn from the loadout taken here, and the bindings need the
	// rows that ShowSkillList has built.
	TakeLoadout();
	ShowSkillList();
	InvalidateBindings();
}

void ActiveSkillSection::InvalidateSkill(CombatSettingType settingType, const std::string &characterId)
{
	// An open change section belongs to the previous character.
	SetActive(SkillChangeSection, false);
	SetActive(RelicChangeSection, false);
	_combatSettingType = settingType;
	_characterId = characterId;
	InvalidateSkill();
}

void ActiveSkillSection::InvalidateSkill(const std::shared_ptr<UserCharacterInfo> &info)
{
	if(!info)
		return;
	// Kept before the call below because TakeLoadout builds the read-only loadout from it. A null
	// info leaves the section as it is.
	_userCharacterInfo = info;
	InvalidateSkill(CombatSettingType::UserCharacterInfo, info->Character().Dbid());
}

void ActiveSkillSection::InvalidateRelic()
{
	TakeLoadout();
	ShowRelicList();
	InvalidateBindings();
}

void ActiveSkillSection::InvalidateRelic(CombatSettingType settingType, const std::string &characterId)
{
	_combatSettingType = settingType;
	_characterId = characterId;
	InvalidateRelic();
}

void ActiveSkillSection::InvalidateRelic(const std::shared_ptr<UserCharacterInfo> &info)
{
	if(!info)
		return;
	_userCharacterInfo = info;
	InvalidateRelic(CombatSettingType::UserCharacterInfo, info->Character().Dbid());
}

static std::shared_ptr<CombatSetting> MakeLoadout(const UserCharacterInfo &info)
{
	const auto loadout = std::make_shared<CombatSetting>(CombatSettingType::UserCharacterInfo, info.Character().Dbid());
	// Reads one place of a repeated field. With two filled skills sent, indices 0 and 1 give
	// copies while 2 and 3 give null, so a short list is not read past its end.
	const auto at = []<class T>(const google::protobuf::RepeatedPtrField<T> &records, int index) {
		// An empty record stands for an empty slot.
		return index < records.size() && records[index].ByteSizeLong() ? std::make_shared<T>(records[index]) : nullptr;
	};
	for(const int i : Places) {
		loadout->SetSkill(i, at(info.Skills(), i));
		loadout->SetRelic(i, at(info.Relics(), i));
		loadout->SetSkillSlot(i, at(info.SkillSlots(), i));
	}
	return loadout;
}

// Skills and relics are looked up by base uid, so a place may end up with another record of the
// same skill; skill slots are looked up by their own Dbid. Empty places stay empty, and a loadout
// whose member is unknown is left alone.
void ActiveSkillSection::Renew(CombatSetting &loadout)
{
	const auto member = CombatSettingManager::Instance().GetPartyInfo(loadout.CharacterId);
	if(!member)
		return;
	for(const int i : Places) {
		if(const auto skill = loadout.GetSkill(i))
			loadout.SetSkill(i, member->GetSkillMapSkill(skill->BaseUid()));
		if(const auto relic = loadout.GetRelic(i))
			loadout.SetRelic(i, member->GetRelicMapRelic(relic->BaseUid()));
		if(const auto slot = loadout.GetSkillSlot(i))
			loadout.SetSkillSlot(i, member->GetSkillSlot(slot->Dbid()));
	}
}

// Sets CurrentCombatSetting for the selected type and character, or null when there is none.
// Another player's loadout is built afresh on each call, so nothing written to it would last. The
// others come from the manager and are renewed each time, which also replaces a record just put in
// by OnSkillChanged with the member's copy for its base uid.
void ActiveSkillSection::TakeLoadout()
{
	if(IsReadOnly()) {
		CurrentCombatSetting = _userCharacterInfo ? MakeLoadout(*_userCharacterInfo) : nullptr;
		return;
	}
	if(_combatSettingType == CombatSettingType::MyOwn && _characterId.empty())
		_characterId = UserManager::Instance()->CharacterId;
	if((CurrentCombatSetting = CombatSettingManager::Instance().GetCombatSetting(_combatSettingType, _characterId)))
		Renew(*CurrentCombatSetting);
}

// ---- The two lists

static std::string DescriptionOf(CombatSettingType type)
{
	switch(type) {
	case CombatSettingType::MyOwn:
		return Lang("lang.setting.desc.adventure");
	case CombatSettingType::CoParty:
		return Lang("lang.setting.desc.boss");
	case CombatSettingType::SoloParty:
		return Lang("lang.setting.desc.instance");
	case CombatSettingType::SoloArenaAttack:
		return Lang("lang.arena.desc.setting.offence.info");
	case CombatSettingType::SoloArenaDefence:
		return Lang("lang.arena.desc.setting.defence.info");
	default:
		return "";
	}
}

// Switches to one of the two lists and empties all four row sets before the loadout is checked, so
// a missing loadout leaves no rows of the previous one. The callers fill the rows only on true.
bool ActiveSkillSection::OpenList(bool relicMode)
{
	_relicMode = relicMode;
	SetActive(SkillListSection, !relicMode);
	SetActive(RelicListSection, relicMode);
	(relicMode ? RelicListController : ListController).If([this](ReorderableList &list) {
		list.Refresh();
		list.IsDraggable = !IsReadOnly();
	});
	_skillItemList.Clear(SkillPrefab);
	_relicItemList.Clear(RelicPrefab);
	_relicIconList.Clear(RelicIconPrefab);
	_skillIconList.Clear(SkillIconPrefab);
	SetText(GuideText, DescriptionOf(_combatSettingType));
	SetActive(BaseTitleSection, relicMode || !IsMasteryMode());
	SetActive(SkillSlotTitleSection, !relicMode && IsMasteryMode());
	// From the relics, the button leads back to the skills as they were left. Where it is off, it says what can't be done.
	const bool isOff = MasteryButton && !MasteryButton->Interactable;
	// With the button usable, the skill list says skill_mastery while mastery is off and
	// skill.setting while it is on. The relic list is the reverse: with mastery on, true == true
	// gives skill_mastery, the view that a click returns to.
	SetLang(MasteryButtonCaption, isOff || IsMasteryMode() == relicMode ? Key("lang.mastery.skill_mastery")
	                                                                    : Key("lang.instance.dungeon.skill.setting"));
	if(!CurrentCombatSetting)
		TavroLog::LogError("There is no character setting. : {0} / {1}", _combatSettingType, _characterId);
	return bool(CurrentCombatSetting);
}

void ActiveSkillSection::ShowSkillList()
{
	if(!OpenList(false))
		return;
	_skillItemList.Rebuild(SkillPrefab, Places, [this](SkillReorderItem &row, int i) {
		const Callback<int> onTouch{this, [this](int index) { OnSkillTouch(index); }};
		const auto skill = CurrentCombatSetting->GetSkill(i);
		row.Invalidate(skill, CurrentCombatSetting->GetSkillSlot(i), i, onTouch, _combatSettingType);
		row.SetSlotMasteryMode(_masteryMode);
	});
	InvalidateIcons();
	InvalidateResourceChanges();
}

void ActiveSkillSection::ShowRelicList()
{
	if(!OpenList(true))
		return;
	_relicItemList.Rebuild(RelicPrefab, Places, [this](SkillReorderItem &row, int i) {
		const auto relic = CurrentCombatSetting->GetRelic(i);
		row.Invalidate(relic, i, {this, [this](int index) { OnRelicTouch(index); }});
		if(!relic)
			row.EmptySlot(EmptyRelicIcon);
	});
	InvalidateIcons();
}

// The icons show the kind that the list doesn't. Their handlers capture the place and not the
// record, so a click explains whatever is at that place by then.
void ActiveSkillSection::InvalidateIcons()
{
	if(_relicMode)
		return _skillIconList.Rebuild(SkillIconPrefab, Places, [this](UI::SkillSlot &icon, int i) {
			icon.SetDbSkill(CurrentCombatSetting->GetSkill(i), false);
			icon.SetClickListener({this, [=, this](BaseSlot &) { ExplainSkill(i); }});
		});
	_relicIconList.Rebuild(RelicIconPrefab, Places, [this](UI::SkillSlot &icon, int i) {
		if(const auto relic = CurrentCombatSetting->GetRelic(i))
			icon.SetDbRelic(relic, false);
		else
			icon.EmptySlot(EmptyRelicIcon);
		icon.SetClickListener({this, [=, this](BaseSlot &) { ExplainRelic(i); }});
	});
}

// A binding needs a skill and a relic at the same place. The place is asked of the row itself,
// because a drag doesn't reorder _skillItemList or _relicItemList.
void ActiveSkillSection::InvalidateBindings()
{
	if(!CurrentCombatSetting || IsReadOnly())
		return;
	for(const auto &row : _relicMode ? _relicItemList : _skillItemList)
		if(row && CurrentCombatSetting->GetSkill(row->Index()) && CurrentCombatSetting->GetRelic(row->Index()))
			row->ActiveBinding();
}

void ActiveSkillSection::InvalidateResourceChanges()
{
	if(const auto character = UserManager::Instance()->CurrentCharacter()) {
		SetText(GoldText, TavroString::ConvertBigNumber(character->Gold()));
		SetText(MythrilText, TavroString::ConvertBigNumber(character->Mithril()));
	}
}

// ---- Changing the loadout

void ActiveSkillSection::InvalidateOrder(int dragged, int dropped)
{
	// The list counts the template, too.
	const int from = std::max(dragged - 1, 0), to = std::max(dropped - 1, 0);
	// Dragged 3 and dropped 1 become 2 and 0. The clamp turns the template's index 0 into place 0,
	// so moving the first row from 1 to 0 changes nothing.
	if(from == to || !CurrentCombatSetting)
		return;
	// The loadout and the rows must both be in the new order before InvalidateBindings compares
	// them.
	if(_relicMode)
		CurrentCombatSetting->RelicDropped(from, to);
	else
		CurrentCombatSetting->SkillDropped(from, to);
	for(const auto &row : _relicMode ? _relicItemList : _skillItemList)
		if(row)
			row->InvalidateOrder(from, to);
	InvalidateBindings();
}

void ActiveSkillSection::ExplainSkill(int index)
{
	if(const auto skill = CurrentCombatSetting ? CurrentCombatSetting->GetSkill(index) : nullptr)
		PopUp<SkillTooltip>(skill, CurrentCombatSetting->GetSkillSlot(index), false);
}

void ActiveSkillSection::ExplainRelic(int index)
{
	if(const auto relic = CurrentCombatSetting ? CurrentCombatSetting->GetRelic(index) : nullptr)
		UIManager::Instance()->OpenPopup<SkillTooltip>().If([&](SkillTooltip &card) { card.InvalidateRelic(relic); });
}

void ActiveSkillSection::OnSkillTouch(int index)
{
	if(IsReadOnly() || !SkillChangeSection || !CurrentCombatSetting)
		return ExplainSkill(index);
	if(!CurrentCombatSetting->GetSkill(index))
		TavroLog::LogError("Can't find a skillIndex : ");
	// The section is activated before it gets its place and callback, so its OnEnable must not
	// count on them.
	SetActive(SkillChangeSection, true);
	SkillChangeSection->Invalidate(index, _combatSettingType, _characterId,
	                               {this, [this](int place, const Record<DBSkill> &skill) { OnSkillChanged(place, skill); }});
}

void ActiveSkillSection::OnRelicTouch(int index)
{
	if(IsReadOnly() || !RelicChangeSection || !CurrentCombatSetting)
		return ExplainRelic(index);
	SetActive(RelicChangeSection, true);
	RelicChangeSection->Invalidate(index, _combatSettingType, _characterId,
	                               {this, [this](int place, const Record<DBRelic> &relic) { OnRelicChanged(place, relic); }});
}

// Index -1 with a null skill means that records have changed elsewhere, for example by a preset:
// nothing is written, but the loadout is renewed and drawn again. Otherwise the skill is written
// to the loadout just taken, before InvalidateSkill takes it again.
void ActiveSkillSection::OnSkillChanged(int index, const Record<DBSkill> &newSkill)
{
	TakeLoadout();
	if(CurrentCombatSetting && newSkill)
		CurrentCombatSetting->SetSkill(index, newSkill);
	InvalidateSkill();
	OnSkillChangeCallback();
}

// Works like OnSkillChanged, but doesn't call OnSkillChangeCallback, which is for skills.
void ActiveSkillSection::OnRelicChanged(int index, const Record<DBRelic> &relic)
{
	TakeLoadout();
	if(CurrentCombatSetting && relic)
		CurrentCombatSetting->SetRelic(index, relic);
	InvalidateRelic();
}

void ActiveSkillSection::OnClickPresetButton()
{
	if(const auto popup = PopUp<SkillPresetPopup>(_combatSettingType, _characterId))
		popup->SetInvalidateCallback({this, [this] { OnSkillChanged(-1, nullptr); }});
}

// ---- Mastery

void ActiveSkillSection::OnClickMasteryButton()
{
	// From the relics the click only goes back; the mastery mode stays as it was.
	if(_relicMode)
		return InvalidateSkill();
	SetMasteryMode(!IsMasteryMode());
	SkillListToggleAnimation.If([](ClipPlayer &clips) { clips.Play(); });
}

void ActiveSkillSection::SetMasteryMode(bool on)
{
	// Off is 0. On is 1 for the first currency or without a toggle, and 2 once a later index is
	// selected.
	_masteryMode = !on ? 0 : SkillSlotCurrencyToggle && SkillSlotCurrencyToggle->SelectedIndex() > 0 ? 2 : 1;
	TakeLoadout();
	ShowSkillList();
}

void ActiveSkillSection::OnSkillSlotCurrencyChanged(int index)
{
	if(!IsMasteryMode())
		return;
	// Matches SetMasteryMode: index 0 gives 1 and index 1 gives 2. The rows are updated in place,
	// as the loadout itself doesn't change.
	_masteryMode = index + 1;
	for(const auto &row : _skillItemList)
		if(row)
			row->SetSlotMasteryMode(_masteryMode);
}

// ---- Saving

void ActiveSkillSection::OnSave()
{
	// Only the adventure request is built from CurrentCombatSetting and needs this check; the
	// others take their loadouts from the manager.
	if(!CurrentCombatSetting && _combatSettingType == CombatSettingType::MyOwn)
		return;
	switch(_combatSettingType) {
	case CombatSettingType::MyOwn:
		return Save(ReqCharacterSetting(), "lang.toast.autohunting.setting.save");
	case CombatSettingType::CoParty:
		return Save(ReqCharacterCoPartySetting(), "lang.toast.boss.setting.save");
	case CombatSettingType::SoloParty:
		return Save(ReqCharacterSoloPartySetting(), "lang.toast.dungeon.setting.save");
	case CombatSettingType::SoloArenaAttack:
		return Save(ReqCharacterSoloOffenceSetting(), "lang.toast.offence.setting.save");
	case CombatSettingType::SoloArenaDefence:
		return Save(ReqCharacterSoloDefenceSetting(), "lang.toast.defence.setting.save");
	case CombatSettingType::UserCharacterInfo:
		return;
	}
}

// The adventure request carries one set. The others carry one for each party member with a loadout
// of this type, so changes to several characters are saved together.
template <class Request> void ActiveSkillSection::Save(Request request, Key toast)
{
	request.SetCharacterId(UserManager::Instance()->CharacterId);
	auto &loadouts = CombatSettingManager::Instance();
	if constexpr(std::is_same_v<Request, ReqCharacterSetting>)
		*request.MutableCharacterSkillRelicSet() = CurrentCombatSetting->ToSkillRelicSet();
	else
		for(const auto &member : loadouts.PartyInfos)
			if(const auto loadout = loadouts.GetCombatSetting(_combatSettingType, member->CharacterId))
				*request.AddCharacterSkillRelicSets() = loadout->ToSkillRelicSet();
	// The type is captured by value since the section may show another loadout when the answer
	// arrives; the answer must clear the one that was saved.
	_saving.Send(request, [this, toast, type = _combatSettingType](const auto &) { OnSaveSkillRelicComplete(type, toast); });
}

void ActiveSkillSection::OnSaveSkillRelicComplete(CombatSettingType type, Key toast)
{
	// Cleared before redrawing, so that TakeLoadout no longer finds the temporary loadout.
	CombatSettingManager::Instance().ClearTempCombatSetting(type);
	if(_relicMode)
		InvalidateRelic();
	else
		InvalidateSkill();
	Toast(toast);
}

// ---- Explanations

void ActiveSkillSection::OnClickDisabledMasteryButton()
{
	Toast("lang.toast.mastery.button_disabled");
}

void ActiveSkillSection::OnClickAttributeInfoButton()
{
	PopUp<AttributeInfoPopup>();
}

void ActiveSkillSection::OnClickHelpButton()
{
	ShowHelp("lang.skill.desc.info");
}

void ActiveSkillSection::OnClickSkillSlotHelpButton()
{
	ShowHelp("lang.mastery.desc.mastery.info");
}

} // namespace Tavro
