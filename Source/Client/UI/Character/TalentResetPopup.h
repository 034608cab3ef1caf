#pragma once

#include "Client/UI/Popup/TavroPopup.h"
#include "Client/UI/Screens/Errand.h"
#include "Client/UI/Screens/Rows.h"

namespace Tavro {

class Animator;
class CurrencyButton;

/// Common talents raise stats; expert talents are passive skills.
enum class TalentKind { Common, Expert };

/// Sets up a button with the price of resetting all talents of a kind. It is hidden while the character has none.
void SetResetPrice(const Ref<CurrencyButton> &button, TalentKind kind, Callback<bool> onPress, Callback<> onDisabledPress = {});

/// The icon of a learned expert talent, with its level. A tap opens its tooltip.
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

/// A row of the reset popup: an expert talent's icon, name and level.
class TalentListElem : public Component {
public:
	void Describe(Description &d) override;
	void Invalidate(uint64_t skillUid, int64_t count);

	Ref<LearnedExpertTalent> SkillSlot;
	Ref<TavroText> SkillName, SkillLevel;
};

/// Resets all expert talents, which returns their points.
class TalentResetPopup : public TavroPopup {
public:
	void Describe(Description &d) override;

	using TavroPopup::Invalidate;
	/// The callback runs after a successful reset.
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
