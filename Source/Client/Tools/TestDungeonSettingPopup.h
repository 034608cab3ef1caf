#pragma once

#include "Client/Tools/TestFight.h"
#include "Client/UI/Popup/TavroPopup.h"

namespace Tavro {

class DropDown;
class TextInput;
class Toggle;

/// A developer chooses any stage of any dungeon, how hard it is, and its affixes.
class TestDungeonSettingPopup : public TavroPopup {
public:
	void Describe(Description &d) override;

	using TavroPopup::Invalidate;
	void Invalidate(Callback<const TestDungeonSetting &> testDungeonCallback);
	void OnDungeonTypeChanged(int dungeonTypeIndex);
	void OnStageUidChanged(int stageUidIndex);
	void OnClickStartButton();
	void OnCloseButton() { Close(); }
	void SavePreviousSettings() const { _setting.Save(); }

	/// The keys of the stages of that kind of dungeon.
	static std::vector<std::string> GetStageUids(GameData::DungeonCriteriaType dungeonType);
	// All stages of their tables.
	static std::vector<std::string> GetBastionStageUids();
	static std::vector<std::string> GetChapterStageUids();
	static std::vector<std::string> GetLabyrinthStageUids();
	static std::vector<std::string> GetNoneStageUids() { return {}; }

	Ref<Toggle> WithPartyToggle, AllowExterminationToggle;
	Ref<DropDown> DungeonTypeDropdown, StageUidDropdown, AffixDropDown0, AffixDropDown1, AffixDropDown2, AffixDropDown3;
	/// A stage typed into `DungeonUidInput` overrides the one chosen in the list.
	Ref<TextInput> DungeonUidInput, GradeInput, LevelInput;

private:
	std::array<Ref<DropDown>, 4> AffixDropDowns() const
	{
		return {AffixDropDown0, AffixDropDown1, AffixDropDown2, AffixDropDown3};
	}
	void ApplySettingsToUi();
	void ApplySettingsToValue();

	TestDungeonSetting _setting;
	Callback<const TestDungeonSetting &> _callback;
	std::vector<std::string> _stageUids, _affixUids;
};

} // namespace Tavro
