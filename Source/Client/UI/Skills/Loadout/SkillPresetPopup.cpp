#include "SkillPresetPopup.h"

#include "Client/Game/User/Loadouts/CombatSettingManager.h"
#include "Client/UI/Screens/EnterKey.h"
#include "Client/UI/Screens/OwnRequest.h"
#include "Client/UI/Screens/Popups.h"
#include "Client/UI/Skills/AttributeInfoPopup.h"
#include "Client/UI/Slots/SkillSlot.h"
#include "Client/UI/Widgets/Buttons/TavroToggleGroup.h"
#include "Engine/Rendering/Letters.h"
#include "Engine/UI/TextInput.h"

namespace Tavro {

DESCRIBE(SkillPresetButtonController, Component, InactiveBg, NormalBg, DecoDot, PlusIcon)
DESCRIBE(SkillPresetPopup, TavroPopup, NameInputField, SkillSlots, RelicSlots, PresetGroup, RenameButton, SaveButton, LoadButton,
         DeleteButton, OnClickRenameButton, OnSubmitName, OnClickSaveButton, OnClickLoadButton, OnClickDeleteButton,
         OnClickDisabledButton, OnClickAttributeInfoButton)

void SkillPresetButtonController::Invalidate(Look look)
{
	Tavro::SetEnabled(InactiveBg, look == Look::Empty);
	Tavro::SetEnabled(NormalBg, look != Look::Empty);
	Tavro::SetEnabled(DecoDot, look == Look::Normal);
	Tavro::SetEnabled(PlusIcon, look == Look::Add);
}

void SkillPresetPopup::OnCreate()
{
	TavroPopup::OnCreate();
	if(PresetGroup)
		PresetGroup->OnToggled = {this, [this](int index, TavroToggle &) { OnPresetToggle(index); }};
}

RecordList<DBCharacterPreset> SkillPresetPopup::Presets() const
{
	const auto member = CombatSettingManager::Instance().GetPartyInfo(_characterId);
	return member ? member->Presets : RecordList<DBCharacterPreset>();
}

std::shared_ptr<CombatSetting> SkillPresetPopup::CurrentCombatSetting() const
{
	return CombatSettingManager::Instance().GetCombatSetting(_combatSettingType, _characterId);
}

// ---- Showing

void SkillPresetPopup::Invalidate(CombatSettingType settingType, const std::string &characterId)
{
	_combatSettingType = settingType;
	_characterId = characterId;
	Select(0);
}

void SkillPresetPopup::Select(int index)
{
	if(!PresetGroup)
		return;
	using Look = SkillPresetButtonController::Look;
	const auto presets = Presets();
	const int count = int(presets.size());
	PresetGroup->Init();
	for(int i = 0; i < PresetGroup->Count(); ++i)
		PresetGroup->GetToggle(i).If([&](TavroToggle &place) {
			place.Interactable = i <= count;
			place.SetLabelText(i < count ? presets[i]->PresetName() : i == count ? Lang("lang.skill.preset.add") : "");
			Fill(place.Owner().Get<SkillPresetButtonController>(), i < count    ? Look::Normal
			                                                       : i == count ? Look::Add
			                                                                    : Look::Empty);
		});
	for(const auto &button : {LoadButton, SaveButton, DeleteButton, RenameButton})
		SetInteractable(button, count > 0);
	index = std::min(index, count - 1);
	PresetGroup->SetSelectedIndex(index);
	InvalidateSkillAndRelic(index >= 0 ? presets[index] : nullptr);
}

void SkillPresetPopup::InvalidateSkillAndRelic(const Record<DBCharacterPreset> &preset)
{
	_selected = preset;
	SetTitleText(preset ? preset->PresetName() : Lang("lang.toast.preset.nopreset"));
	CombatSetting shown(_combatSettingType, _characterId);
	if(const auto member = preset ? CombatSettingManager::Instance().GetPartyInfo(_characterId) : nullptr)
		shown.Fill(GetNames(*preset), *member);
	for(size_t i = 0; i < SkillSlots.size(); ++i)
		SkillSlots[i].If([&](UI::SkillSlot &slot) { slot.SetDbSkill(shown.GetSkill(int(i)), false); });
	for(size_t i = 0; i < RelicSlots.size(); ++i)
		RelicSlots[i].If([&](UI::SkillSlot &slot) { slot.SetDbRelic(shown.GetRelic(int(i)), false); });
}

void SkillPresetPopup::OnPresetToggle(int index)
{
	const auto presets = Presets();
	if(size_t(index) < presets.size())
		return InvalidateSkillAndRelic(presets[index]);
	// Keep the old selection until the new preset exists: the player may decline, or the request may fail.
	Select(index);
	Records<DBCharacterPreset> taken;
	for(const auto &preset : presets)
		taken.push_back(preset.get());
	const std::string name = DefaultPresetName(taken, index + 1);
	Confirm(Lang("lang.skill.preset.add"), Lang("lang.skill.desc.preset.save", name),
	        {this, [=, this] { CreateNewPreset(name); }});
}

// ---- Changing

void SkillPresetPopup::CreateNewPreset(const std::string &name)
{
	const auto loadout = CurrentCombatSetting();
	if(!loadout)
		return UIManager::Instance()->ShowDialogPopupWithLangKey("lang.common.error", "lang.toast.preset.error");
	auto request = OwnRequest<Protocol::ReqPresetNew>();
	request.SetPresetName(name);
	*request.MutableCharacterSkillRelicSet() = loadout->ToSkillRelicSet();
	_errand.Send(request, [this](const auto &res) {
		const auto presets = Presets();
		const auto made =
		    std::ranges::find_if(presets, [&](const auto &one) { return one->Dbid() == res.CharacterPreset().Dbid(); });
		Select(int(made - presets.begin()));
	});
}

void SkillPresetPopup::SendEdit(const std::string &name, const Protocol::CharacterSkillRelicSet &set, bool tellSaved)
{
	auto request = OwnRequest<Protocol::ReqPresetEdit>();
	request.SetPresetId(_selected->Dbid());
	request.SetPresetName(name);
	*request.MutableCharacterSkillRelicSet() = set;
	_errand.Send(request, [=, this](const auto &) {
		Select(PresetGroup->SelectedIndex());
		if(tellSaved)
			Toast("lang.toast.preset.save");
	});
}

void SkillPresetPopup::OnClickSaveButton()
{
	if(_selected)
		Confirm(Lang("lang.skill.preset.save"), Lang("lang.skill.desc.preset.save", Letters::Plain(_selected->PresetName())),
		        {this, [this] { SavePreset(); }});
}

void SkillPresetPopup::SavePreset()
{
	if(const auto loadout = _selected ? CurrentCombatSetting() : nullptr)
		SendEdit(_selected->PresetName(), loadout->ToSkillRelicSet(), true);
}

void SkillPresetPopup::OnClickRenameButton()
{
	if(!_selected || !NameInputField)
		return;
	SetActive(Title, false);
	SetActive(NameInputField, true);
	NameInputField->SetTextWithoutNotify(_selected->PresetName());
	NameInputField->Focus();
}

void SkillPresetPopup::OnSubmitName()
{
	if(!NameInputField || !NameInputField->Owner().IsActive())
		return;
	if(EnterKey::IsDown() && UIManager::Instance()->IsWaiting())
		return NameInputField->Focus();
	const std::string name = NameInputField->Text();
	SetActive(NameInputField, false);
	SetActive(Title, true);
	EditPreset(name);
}

void SkillPresetPopup::EditPreset(const std::string &name)
{
	if(_selected && !name.empty() && name != _selected->PresetName())
		SendEdit(name, CombatSetting::ToSkillRelicSetFromPreset(*_selected), false);
}

void SkillPresetPopup::OnClickLoadButton()
{
	if(_selected)
		Confirm(Lang("lang.skill.preset.load"), Lang("lang.skill.desc.preset.load", Letters::Plain(_selected->PresetName())),
		        {this, [this] { Load(); }});
}

void SkillPresetPopup::Load()
{
	const auto loadout = CurrentCombatSetting();
	if(!loadout || !_selected || _selected->PresetCharacterId() != loadout->CharacterId)
		return Toast("lang.toast.preset.error");
	loadout->ApplyPreset(*_selected);
	_invalidateCallback();
	Close();
	Toast("lang.toast.preset.load");
}

void SkillPresetPopup::OnClickDeleteButton()
{
	if(_selected)
		Confirm(Lang("lang.skill.preset.delete"), Lang("lang.skill.desc.preset.delete", Letters::Plain(_selected->PresetName())),
		        {this, [this] { DeletePreset(); }});
}

void SkillPresetPopup::DeletePreset()
{
	if(!_selected)
		return;
	auto request = OwnRequest<Protocol::ReqPresetDelete>();
	request.SetPresetId(_selected->Dbid());
	_errand.Send(request, [this, name = Letters::Plain(_selected->PresetName())](const auto &) {
		Select(PresetGroup->SelectedIndex());
		Toast("lang.toast.preset.delete", name);
	});
}

void SkillPresetPopup::OnClickDisabledButton()
{
	Toast("lang.toast.preset.nopreset");
}

void SkillPresetPopup::OnClickAttributeInfoButton()
{
	PopUp<AttributeInfoPopup>();
}

} // namespace Tavro
