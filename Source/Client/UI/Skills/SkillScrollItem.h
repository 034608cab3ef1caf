#pragma once

#include "Client/Game/User/Records.h"
#include "Client/UI/Widgets/Images/TavroImage.h"
#include "Client/UI/Widgets/Text/TavroText.h"

namespace Tavro {

namespace UI {
class SkillSlot;
}

/// A list row with a skill's name and description. An owned skill can be selected, unless it is equipped.
class SkillScrollItem : public Component {
public:
	/// Receives the skill's id, and whether it is selected now.
	using OnSelected = Callback<const std::string &, bool>;

	void Describe(Description &d) override;

	void Invalidate(const Record<DBSkill> &skill, OnSelected callback);
	/// Shows a learned talent with its count. `InvalidateWithLevel` also uses the count as the skill level.
	void Invalidate(uint64_t skillUid, int count) { ShowLearned(skillUid, count, 0); }
	void InvalidateWithLevel(uint64_t skillUid, int count) { ShowLearned(skillUid, count, uint32_t(std::max(count, 0))); }
	void OnSelect();
	void DeSelect();
	void ShowSelectFrame(bool show);
	void ShowDefaultIcon() { Begin("", "", false); }

	Ref<UI::SkillSlot> SkillSlot;
	Ref<TavroText> SkillName, SkillOption;
	Ref<Image> SkillEquippedBG, SelectedFrame;

private:
	void Begin(const std::string &name, const std::string &option, bool isEquipped);
	void ShowLearned(uint64_t skillUid, int count, uint32_t level);
	void Select(bool selected);

	std::string _skillId;
	bool _selected = false, _isEquipped = false;
	OnSelected _onSkillSelect;
};

} // namespace Tavro
