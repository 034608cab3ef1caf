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

/// One place of a loadout as a row: a skill with the mastery of its slot, a relic, or nothing. It knows its place also after
/// rows were dragged.
class SkillReorderItem : public Component {
public:
	void Describe(Description &d) override;

	/// Without a record the slot is empty. `onTouch` receives the row's current index.
	void Invalidate(const Record<DBSkill> &skill, const Record<DBSkillSlot> &skillSlot, int index, Callback<int> onTouch,
	                CombatSettingType type);
	void Invalidate(const Record<DBRelic> &relic, int index, Callback<int> onTouch);
	void Invalidate(int index, Callback<int> onTouch);
	void EmptySlot(const std::string &sprite);
	/// Shows that a skill and a relic work together here.
	void ActiveBinding();
	/// 0 puts the mastery away.
	void SetSlotMasteryMode(int mode);
	/// Some row was moved.
	void InvalidateOrder(int from, int to);
	int Index() const { return _index; }
	void ShowSelectFrame(bool show);
	/// Neither a skill nor a relic.
	void ShowDefaultIcon();
	/// Reports a touch.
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
	/// All that is said about the skill or the relic; the mastery takes its place.
	Ref<Object> Details;

	/// Of the skill or the relic.
	std::string SkillId;

private:
	void SetIndex(int index);
	void Show(const std::string &id, const std::string &name, uint32_t grade, const std::string &description);

	int _index = 0;
	bool _hasMastery = false;
	Callback<int> _onSkillSelect;
};

} // namespace Tavro
