#pragma once

#include "Client/UI/Popup/TavroPopup.h"

#include <messages.h>

namespace Tavro {

class BaseSlot;

/// The base of the popups that let the player choose what an item turns into. The item's key ends in the grade of the result;
/// each slot of the popup is one choice, in the order of the template.
class ChoicePopup : public TavroPopup {
public:
	/// Receives the item's uid, whether to use all of them, an equipment set's uid, and the choice.
	using OnUse = Callback<uint64_t, bool, uint64_t, GameData::SkillAttributeType, GameData::EquipType>;

	void Describe(Description &d) override;
	void OnCreate() override;

	using TavroPopup::Invalidate;
	/// Shows nothing for an item whose key names no grade.
	void Invalidate(uint64_t itemUid, OnUse callback);
	void OnSelectSlot(BaseSlot &slot);
	void OnClickRecieveButton();
	void OnCloseButton() { Close(); }

	Ref<TavroText> GuideText;
	Ref<TavroButton> ReceiveButton;

protected:
	// Choices count from 1, like the members of the enumerations that they stand for.
	virtual void Draw(BaseSlot &slot, int choice, GameData::EquipGradeType grade) = 0;
	virtual std::string GuideFor(int choice, GameData::EquipGradeType grade) const = 0;
	virtual void Report(const OnUse &callback, uint64_t itemUid, int choice) const = 0;

private:
	std::vector<Ref<BaseSlot>> _slots;
	OnUse _callback;
	GameData::EquipGradeType _gradeType{};
	uint64_t _itemUid = 0;
	int _selectedIndex = -1;
};

} // namespace Tavro
