#pragma once

#include "Client/Game/User/Loadouts/CombatSetting.h"
#include "Client/UI/Screens/Errand.h"
#include "Client/UI/Widgets/Layout/FitToChildText.h"
#include "Client/UI/Widgets/Text/TavroText.h"

namespace Tavro {

class ClipPlayer;
class CurrencyButton;
class GradeTag;
class Image;
class Slider;

/// The mastery of a loadout slot, its bonus for the slot's skill, and the upgrade button. Holding the button repeats the request,
/// one at a time.
class SkillSlotMasteryElem : public Component {
public:
	enum class GaugeEffect { None, Fail, Excellent, Great, Max };

	void Describe(Description &d) override;
	void OnEnable() override;
	void OnDisable() override { OnClickEnhanceRepeatEnd(); }

	void Invalidate(const Record<DBSkillSlot> &skillSlot, const Record<DBSkill> &skill, CombatSettingType type);
	void Clear();
	/// An empty text hides its frame.
	void SetLevelDownText(const std::string &text);
	/// 1 to pay with mithril, 2 to pay with gold.
	void SetSlotMasteryMode(int mode);
	/// The filled share of the mastery gauge, from 0 to 1.
	static float ShareOf(const DBSkillSlot &skillSlot);
	static GaugeEffect GetSkillMasteryQuality(uint64_t qualityUid);

	void OnClickEnhanceButton(bool use);
	void OnClickEnhanceRepeatButton();
	/// Runs at every end of a hold, also when the button is disabled or hidden.
	void OnClickEnhanceRepeatEnd() { SetHolding(false); }

	Ref<TavroText> SkillSlotDesc0, SkillSlotDesc1, SlotMasterySliderLabel;
	Ref<FitToChildText> LevelDownText;
	Ref<Tavro::GradeTag> GradeTag;
	Ref<Slider> SlotMasterySlider;
	Ref<Image> SliderImage;
	Ref<ClipPlayer> SkillSlotGaugeEffect;
	Ref<CurrencyButton> EnhanceButton;

private:
	static const char *MaxReason();
	void FollowLevel();
	void ShowSlot(const Record<DBSkillSlot> &slot);
	void SetHolding(bool holding);
	void RequestSkillEnhanceSlot();
	void ShowSkillEnhanceSlotResult(const Protocol::ResSkillEnhanceSlot &res);
	void PlaySkillSlotGaugeEffect(GaugeEffect effect);

	CombatSettingType _combatSettingType = CombatSettingType::MyOwn;
	std::string _skillSlotDbid;
	Record<DBSkill> _skill;
	int _masteryMode = 1;
	bool _isMax = false, _isHolding = false;
	Errand _practice;
};

} // namespace Tavro
