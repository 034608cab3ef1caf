#pragma once

#include "Client/UI/Combat/UnitBaseView.h"
#include "Client/UI/Popup/TavroPopup.h"
#include "Client/UI/Slots/SkillSlot.h"

namespace Tavro {

struct SharedCharacter;

/// The card of one skill that a fighter uses.
class SkillInfoView : public Component {
public:
	void Describe(Description &d) override;

	void Invalidate(const SharedSkill &skill);

	Ref<UI::SkillSlot> SkillSlot;
	Ref<TavroText> SkillName, SkillGrade, SkillType, SkillDesc;
};

/// The skills of the fighters in a running fight, with a tab for each fighter.
class SkillInfoPopup : public TavroPopup {
public:
	void Describe(Description &d) override;

	/// Closes for an empty list.
	void Init(const std::vector<const SharedCharacter *> &characters);
	void OnClickCharacter(const ObjectId &unitId);
	void OnSaveButton() { Close(); }
	void OnCloseButton() { Close(); }

	std::vector<Ref<UnitBaseView>> CharacterTabs;
	std::vector<Ref<SkillInfoView>> SkillInfoViews;
};

} // namespace Tavro
