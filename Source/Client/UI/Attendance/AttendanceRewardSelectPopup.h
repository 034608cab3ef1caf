#pragma once

#include "Client/UI/Popup/TavroPopup.h"
#include "Client/UI/Screens/Errand.h"

namespace Tavro {

class SkillBookSlot;

/// Lets the player choose the skill book that an attendance run ends with.
class AttendanceRewardSelectPopup : public TavroPopup {
public:
	void Describe(Description &d) override;

	using TavroPopup::Invalidate;
	void Invalidate(uint64_t rewardSetUid);
	void OnSelectReward(int index);
	void OnClickOkButton();
	void OnClickDisabledOkButton();
	/// Null for an index without a slot.
	Ref<SkillBookSlot> GetSkillBookSlot(int index) const;

	std::vector<Ref<SkillBookSlot>> SkillBooks;
	/// For each book, the object of its place and its selection mark.
	std::vector<Ref<Object>> Places;
	std::vector<Ref<Object>> RadioButtons;
	Ref<TavroImage> Fairy;
	Ref<Object> PopupBg0, PopupBg1;
	Ref<TavroButton> OkButton;

private:
	void ShowBook(size_t index);
	void ShowTooltip(int index);

	std::vector<uint64_t> _rewardItemUids;
	int _selectedIndex = -1;
	Errand _start;
};

} // namespace Tavro
