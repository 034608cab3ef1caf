#pragma once

#include "Client/Game/User/Loadouts/CombatSetting.h"
#include "Client/UI/Popup/TavroPopup.h"
#include "Client/UI/Screens/Errand.h"

namespace Tavro {

namespace UI {
class SkillSlot;
}
class TavroToggleGroup;
class TextInput;

/// The look of a preset button.
class SkillPresetButtonController : public Component {
public:
	/// `Normal` holds a preset, `Add` creates the next one, `Empty` is not usable yet.
	enum class Look { Normal, Add, Empty };

	void Describe(Description &d) override;
	void Invalidate(Look look);

	Ref<Image> InactiveBg, NormalBg, DecoDot, PlusIcon;
};

/// A character's named loadouts, stored on the server. Loading a preset only changes the loadout that is being edited, which
/// still has to be saved.
class SkillPresetPopup : public TavroPopup {
public:
	void Describe(Description &d) override;
	void OnCreate() override;

	using TavroPopup::Invalidate;
	void Invalidate(CombatSettingType settingType, const std::string &characterId);
	/// The callback runs after a preset was loaded.
	void SetInvalidateCallback(TavroType::FunctionNoParam callback) { _invalidateCallback = std::move(callback); }

	void OnClickRenameButton();
	void OnSubmitName();
	void OnClickSaveButton();
	void OnClickLoadButton();
	void OnClickDeleteButton();
	void OnClickDisabledButton();
	void OnClickAttributeInfoButton();

	Ref<TextInput> NameInputField;
	std::vector<Ref<UI::SkillSlot>> SkillSlots, RelicSlots;
	Ref<TavroToggleGroup> PresetGroup;
	Ref<TavroButton> RenameButton, SaveButton, LoadButton, DeleteButton;

private:
	RecordList<DBCharacterPreset> Presets() const;
	std::shared_ptr<CombatSetting> CurrentCombatSetting() const;
	/// Redraws all preset buttons, and selects the given one or the last preset before it.
	void Select(int index);
	void OnPresetToggle(int index);
	void InvalidateSkillAndRelic(const Record<DBCharacterPreset> &preset);
	void CreateNewPreset(const std::string &name);
	/// Overwrites the selected preset with the loadout.
	void SavePreset();
	/// Renames the selected preset.
	void EditPreset(const std::string &name);
	void SendEdit(const std::string &name, const Protocol::CharacterSkillRelicSet &set, bool tellSaved);
	void Load();
	void DeletePreset();

	CombatSettingType _combatSettingType = CombatSettingType::MyOwn;
	std::string _characterId;
	Record<DBCharacterPreset> _selected;
	TavroType::FunctionNoParam _invalidateCallback;
	Errand _errand;
};

} // namespace Tavro
