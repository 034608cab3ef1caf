#pragma once

#include "Client/Game/User/Records.h"
#include "Engine/Objects/Object.h"

namespace Tavro {

class DropDown;
class EquipSlot;
class TavroText;
class Toggle;

/// Shows the resulting piece of a refinery operation with a title and a description.
class RefineryResultPopup : public Component {
public:
	void Describe(Tavro::Description &d) override;
	void Invalidate(const std::string &title, const std::string &description, const Record<DBEquip> &equip);

	Ref<TavroText> Title, Description, SoulDescription;
	Ref<EquipSlot> Equip;
};

/// Asks for the criteria of an automatic selection.
class SmartChoiceSection : public Component {
public:
	void Describe(Tavro::Description &d) override;

	/// The callback receives the grade, and the states of `ExcludeOption` and `MaxLevel`.
	void Show(Callback<GameData::EquipGradeType, bool, bool> callback);
	void OnOk();
	void OnCancel() { Owner().SetActive(false); }

	Ref<DropDown> GradeOption;
	Ref<Toggle> ExcludeOption, OneLevel, MaxLevel;

private:
	Callback<GameData::EquipGradeType, bool, bool> _callback;
};

/// A popup without content.
class SmeltPopup : public Component {
public:
	void Describe(Description &d) override;
	void Invalidate() {}
};

} // namespace Tavro
