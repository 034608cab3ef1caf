#pragma once

#include "Client/Game/User/Loadouts/CombatSetting.h"
#include "Client/UI/Widgets/Images/TavroImage.h"
#include "Client/UI/Widgets/Text/TavroText.h"

namespace Tavro {

namespace UI {
class SkillSlot;
}
class Animator;
class SkillSlotMasteryElem;
class SkillTypeTag;
class Slider;

/// The row of a loadout slot: a skill with the slot's mastery, a relic, or an empty slot. It keeps its index up to date while
/// rows are dragged.
class SkillReorderItem : public Component {
public:
	void Describe(Description &d) override;

	/// Without a record the slot is empty. `onTouch` receives the row's current index.
	void Invalidate(const Record<DBSkill> &skill, const Record<DBSkillSlot> &skillSlot, int index, Callback<int> onTouch,
	                CombatSettingType type);
	void Invalidate(const Record<DBRelic> &relic, int index, Callback<int> onTouch);
	void Invalidate(int index, Callback<int> onTouch);
	void EmptySlot(const std::string &sprite);
	/// Plays the animation that shows that a skill and a relic work together.
	void ActiveBinding();
	/// Shows the mastery panel in place of the details; 0 hides it.
	void SetSlotMasteryMode(int mode);
	/// Updates the index after a row was dragged.
	void InvalidateOrder(int from, int to);
	int Index() const { return _index; }
	void ShowSelectFrame(bool show);
	/// Shows an empty slot.
	void ShowDefaultIcon();
	/// Reports a tap.
	void Trigger() { _onSkillSelect(_index); }
	void OnSkillChangeButton() { Trigger(); }

	Ref<UI::SkillSlot> SkillSlot;
	Ref<TavroText> PlaceText, SkillName, SkillDesc, SkillMainStat, SkillMainStatName, GradeText, GuideText;
	Ref<TavroImage> GradeTextBg, SlotMasterySliderBar;
	Ref<Tavro::SkillTypeTag> SkillTypeTag;
	Ref<Image> SelectedFrame;
	Ref<Animator> BindingAnimator;
	Ref<Slider> SlotMasterySlider;
	Ref<Tavro::SkillSlotMasteryElem> SkillSlotMasteryElem;
	/// The name and description of the skill or relic; hidden in mastery mode.
	Ref<Object> Details;

	/// The id of the skill or relic; empty for an empty slot.
	std::string SkillId;

private:
	void SetIndex(int index);
	void Show(const std::string &id, const std::string &name, uint32_t grade, const std::string &description);

	int _index = 0;
	bool _hasMastery = false;
	Callback<int> _onSkillSelect;
};

} // namespace Tavro
