#pragma once

#include "Client/Game/User/Records.h"
#include "Engine/Objects/Object.h"

namespace Tavro {

class DropDown;
class EquipSlot;
class TavroText;
class Toggle;

/// A piece that came off a workbench, with a few words.
class RefineryResultPopup : public Component {
public:
	void Describe(Tavro::Description &d) override;
	void Invalidate(const std::string &title, const std::string &description, const Record<DBEquip> &equip);

	Ref<TavroText> Title, Description, SoulDescription;
	Ref<EquipSlot> Equip;
};

/// Asks by which marks pieces shall be chosen.
class SmartChoiceSection : public Component {
public:
	void Describe(Tavro::Description &d) override;

	/// The callback hears the grade, and how the two switches stand.
	void Show(Callback<GameData::EquipGradeType, bool, bool> callback);
	void OnOk();
	void OnCancel() { Owner().SetActive(false); }

	Ref<DropDown> GradeOption;
	Ref<Toggle> ExcludeOption, OneLevel, MaxLevel;

private:
	Callback<GameData::EquipGradeType, bool, bool> _callback;
};

/// A frame without anything to fill in.
class SmeltPopup : public Component {
public:
	void Describe(Description &d) override;
	void Invalidate() {}
};

} // namespace Tavro
