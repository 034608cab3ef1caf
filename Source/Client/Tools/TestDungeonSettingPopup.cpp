/*
 * Lets a developer put together a test dungeon and start it. Invalidate prepares the setting,
 * fills the lists and shows the setting in the controls; the start button goes the other way,
 * reading the controls into _setting, which it passes to the callback and then saves. _stageUids
 * and _affixUids hold the keys behind the entries of their lists, so an index from a list counts
 * only against the keys it was last filled with. Choosing a kind rebuilds the stages, and choosing
 * a stage writes its key into the text field.
 */
#include "TestDungeonSettingPopup.h"

#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/Managers/UIManager.h"
#include "Engine/UI/DropDown.h"
#include "Engine/UI/TextInput.h"
#include "GameDataManager/Tables/GameDataManager.h"

#include <algorithm>
#include <charconv>
#include <set>

using namespace Tavro::GameData;

namespace Tavro {

DESCRIBE(TestDungeonSettingPopup, TavroPopup, WithPartyToggle, AllowExterminationToggle, DungeonTypeDropdown, StageUidDropdown,
         AffixDropDown0, AffixDropDown1, AffixDropDown2, AffixDropDown3, DungeonUidInput, GradeInput, LevelInput,
         OnDungeonTypeChanged, OnStageUidChanged, OnClickStartButton, OnCloseButton)

static constexpr std::array dungeonTypes = {DCT_None, DCT_Bastion, DCT_Chapter, DCT_Labyrinth};

// ---- What there is to choose

std::vector<std::string> TestDungeonSettingPopup::GetStageUids(DungeonCriteriaType dungeonType)
{
	std::vector<std::string> keys;
	for(const auto *dungeon : GameDataManager::GetDataList<InstanceDungeonInfoSpec>()) {
		if(dungeon->CriteriaType() != dungeonType)
			continue;
		// A bastion has a stage for each weekday, such as the prefix with ".mon"; the other kinds
		// number theirs from 1, so a StageCount of 3 gives ".1", ".2" and ".3".
		if(dungeonType == DCT_Bastion)
			for(const char *day : {"mon", "tue", "wed", "thu", "fri", "sat", "sun"})
				keys.push_back(dungeon->StagePrefix() + "." + day);
		else
			for(int stage = 1; stage <= int(dungeon->StageCount()); ++stage)
				keys.push_back(dungeon->StagePrefix() + "." + std::to_string(stage));
	}
	return keys;
}

template <class Spec> static std::vector<std::string> KeysOf()
{
	std::vector<std::string> keys;
	for(const Spec *record : GameDataManager::GetDataList<Spec>())
		keys.push_back(GameDataManager::GetStringByUid(record->Uid()));
	return keys;
}

std::vector<std::string> TestDungeonSettingPopup::GetBastionStageUids()
{
	return KeysOf<InstanceBastionInfoSpec>();
}
std::vector<std::string> TestDungeonSettingPopup::GetChapterStageUids()
{
	return KeysOf<InstanceChapterInfoSpec>();
}
std::vector<std::string> TestDungeonSettingPopup::GetLabyrinthStageUids()
{
	return KeysOf<InstanceLabyrinthInfoSpec>();
}

static std::vector<std::string> GetAffixUids()
{
	// The set sorts the keys and keeps an affix that is in several groups from being listed twice.
	std::set<std::string> keys = {TestDungeonSetting::NoAffix};
	for(const auto *group : GameDataManager::GetDataList<AffixInfoSpec>())
		for(const uint64_t uid : group->AffixUids())
			keys.insert(GameDataManager::GetStringByUid(uid));
	// An empty key would be a blank entry in the lists.
	keys.erase("");
	return {keys.begin(), keys.end()};
}

void TestDungeonSettingPopup::Invalidate(Callback<const TestDungeonSetting &> testDungeonCallback)
{
	_setting.Init(UserManager::Instance()->CharacterId);
	std::vector<std::string> kinds;
	// The names go in the order of dungeonTypes, since OnDungeonTypeChanged uses the list's index
	// to look up the kind there.
	for(const DungeonCriteriaType kind : dungeonTypes)
		kinds.push_back(NamesOf<DungeonCriteriaType>().NameOf(kind));
	DungeonTypeDropdown.If([&](DropDown &list) { list.SetTexts(kinds); });
	_affixUids = GetAffixUids();
	for(const Ref<DropDown> &place : AffixDropDowns())
		place.If([this](DropDown &list) { list.SetTexts(_affixUids); });
	// Has to follow the filling of the lists, because it looks up the stored affixes in _affixUids
	// and selects their places.
	ApplySettingsToUi();
	_callback = std::move(testDungeonCallback);
}

void TestDungeonSettingPopup::OnDungeonTypeChanged(int dungeonTypeIndex)
{
	if(size_t(dungeonTypeIndex) >= dungeonTypes.size())
		return;
	_stageUids = GetStageUids(dungeonTypes[size_t(dungeonTypeIndex)]);
	StageUidDropdown.If([this](DropDown &list) {
		list.SetTexts(_stageUids);
		list.SetValueWithoutNotify(0);
		list.Interactable = !_stageUids.empty();
	});
	// The list was set without notifying anyone, so the first stage is passed on to the text field
	// here. Without any stages the field keeps its text.
	OnStageUidChanged(0);
}

void TestDungeonSettingPopup::OnStageUidChanged(int stageUidIndex)
{
	if(DungeonUidInput && size_t(stageUidIndex) < _stageUids.size())
		DungeonUidInput->SetText(_stageUids[size_t(stageUidIndex)]);
}

// ---- Between the setting and the controls

static int IndexOf(const auto &list, const auto &value, int otherwise = 0)
{
	const auto found = std::find(list.begin(), list.end(), value);
	return found == list.end() ? otherwise : int(found - list.begin());
}

void TestDungeonSettingPopup::ApplySettingsToUi()
{
	const auto choose = [](const Ref<DropDown> &list, int index) {
		list.If([=](DropDown &present) { present.SetValueWithoutNotify(index); });
	};
	const auto write = [](const Ref<TextInput> &field, const std::string &text) {
		field.If([&](TextInput &present) { present.SetText(text); });
	};
	WithPartyToggle.If([this](Toggle &toggle) { toggle.SetIsOnWithoutNotify(_setting.WithParty); });
	AllowExterminationToggle.If([this](Toggle &toggle) { toggle.SetIsOnWithoutNotify(_setting.AllowExtermination); });
	// The kind first: it proposes its first stage, and the stored one counts more.
	const int kind = IndexOf(dungeonTypes, _setting.CriteriaType);
	choose(DungeonTypeDropdown, kind);
	OnDungeonTypeChanged(kind);
	// A stored stage that isn't in the list selects the first entry, but the text field below
	// still shows the stored key, and that field wins when the controls are read.
	choose(StageUidDropdown, IndexOf(_stageUids, _setting.StageUid));
	write(DungeonUidInput, _setting.StageUid);
	write(GradeInput, std::to_string(_setting.Grade));
	write(LevelInput, std::to_string(_setting.Level));
	// The keys are sorted, so "no affix" needn't be the first. An affix that is no longer listed
	// falls back to this place and not to some other affix.
	const int none = IndexOf(_affixUids, TestDungeonSetting::NoAffix);
	// The order of the lists ties each one to its place in AffixUids, here and in
	// ApplySettingsToValue.
	for(size_t place = 0; const Ref<DropDown> &list : AffixDropDowns())
		choose(list, IndexOf(_affixUids, _setting.AffixUids[place++], none));
}

static void Read(const Ref<TextInput> &field, int &number)
{
	const std::string text = field ? TavroString::Trim(field->Text()) : "";
	int read = 0;
	const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), read);
	// The whole trimmed text has to be a number: " 12 " gives 12, while "12a", an empty field or a
	// number too big for an int leaves the old value.
	if(error == std::errc() && end == text.data() + text.size())
		number = read;
}

static void Read(const Ref<DropDown> &list, const auto &choices, auto &value)
{
	// The cast also rejects a negative selection; the value then stays as it was, as it does
	// without a list.
	if(list && size_t(list->Value()) < choices.size())
		value = choices[size_t(list->Value())];
}

void TestDungeonSettingPopup::ApplySettingsToValue()
{
	WithPartyToggle.If([this](Toggle &toggle) { _setting.WithParty = toggle.IsOn(); });
	AllowExterminationToggle.If([this](Toggle &toggle) { _setting.AllowExtermination = toggle.IsOn(); });
	Read(GradeInput, _setting.Grade);
	Read(LevelInput, _setting.Level);
	Read(DungeonTypeDropdown, dungeonTypes, _setting.CriteriaType);
	// What is written in the field goes before the list, so a stage that the list doesn't offer
	// can be entered by hand.
	if(DungeonUidInput && !DungeonUidInput->Text().empty())
		_setting.StageUid = DungeonUidInput->Text();
	else
		Read(StageUidDropdown, _stageUids, _setting.StageUid);
	for(size_t place = 0; const Ref<DropDown> &list : AffixDropDowns())
		Read(list, _affixUids, _setting.AffixUids[place++]);
}

void TestDungeonSettingPopup::OnClickStartButton()
{
	ApplySettingsToValue();
	try {
		_callback(_setting);
		// Saved only after the callback has returned: if it throws a TavroException, this line is
		// skipped, the message appears as a toast and the refused setting isn't stored.
		_setting.Save();
	}
	catch(const TavroException &refusal) {
		UIManager::Instance()->ShowToastPopup(refusal.what());
	}
}

} // namespace Tavro
