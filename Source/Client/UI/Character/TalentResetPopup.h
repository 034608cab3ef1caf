#pragma once

#include "Client/UI/Popup/TavroPopup.h"
#include "Client/UI/Screens/Errand.h"
#include "Client/UI/Screens/Rows.h"

namespace Tavro {

class Animator;
class CurrencyButton;

/// Puts the price of taking all talents of a kind back on a button, which is hidden while there are none.
enum class TalentKind { Common, Expert };

void SetResetPrice(const Ref<CurrencyButton> &button, TalentKind kind, Callback<bool> onPress, Callback<> onDisabledPress = {});

/// The sign of an expert talent, with how often it was learned. A touch explains it.
class LearnedExpertTalent : public Component {
public:
	void Describe(Description &d) override;

	void Invalidate(uint64_t skillUid, int64_t count);
	/// Plays the highlight animation if this is the given skill.
	bool SelectSkill(uint64_t skillUid);
	void OnClick();

	Ref<TavroImage> SkillIcon;
	Ref<TavroText> SkillCount;
	Ref<Animator> AnimController;

private:
	uint64_t _skillId = 0;
	int64_t _count = 0;
};

/// An expert talent's icon with its name.
class TalentListElem : public Component {
public:
	void Describe(Description &d) override;
	void Invalidate(uint64_t skillUid, int64_t count);

	Ref<LearnedExpertTalent> SkillSlot;
	Ref<TavroText> SkillName, SkillLevel;
};

/// Gives back all points that went into expert talents.
class TalentResetPopup : public TavroPopup {
public:
	void Describe(Description &d) override;

	using TavroPopup::Invalidate;
	/// The callback runs after the reset.
	void Invalidate(Callback<> callback);
	void OnResetButton(bool use);

	Ref<TalentListElem> Prefab;
	Ref<TavroText> ResetPoints;
	Ref<CurrencyButton> ResetButton;

private:
	Errand _reset;
	Rows<TalentListElem> _list;
	Callback<> _callback;
};

} // namespace Tavro
