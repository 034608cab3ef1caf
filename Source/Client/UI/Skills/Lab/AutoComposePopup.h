#pragma once

#include "Client/Game/User/Records.h"
#include "Client/UI/Popup/TavroPopup.h"
#include "Client/UI/Screens/Errand.h"
#include "Engine/UI/CellList.h"

namespace Tavro {

namespace UI {
class SkillSlot;
}
class CurrencyButton;
class SkillGridView;

/// One joining of a plan.
struct SkillAutoComposeData {
	Record<DBSkill> Skill() const;

	std::string SkillId;
	std::vector<std::string> MaterialIds;
	/// Otherwise it is left out.
	bool IsActivated = true;
};

class SkillAutoComposeCell : public Cell<std::shared_ptr<SkillAutoComposeData>> {
public:
	void Describe(Description &d) override;
	void UpdateContent(const std::shared_ptr<SkillAutoComposeData> &entry) override;
	void OnClickActiveToggleButton() { Shared->OnCellClicked(Index); }

	Ref<TavroText> IndexText;
	Ref<UI::SkillSlot> TargetSkill, ComposedSkill;
	std::vector<Ref<UI::SkillSlot>> MaterialSkills;
	Ref<Image> ActiveImage;
};

class SkillAutoComposeScrollView : public CellList<std::shared_ptr<SkillAutoComposeData>> {
public:
	void Describe(Description &d) override;

	std::vector<Entry> GetActiveSkillData() const;
};

/// Plans all the joinings that the player's spare skills allow, the best skills first and each skill in one of them at
/// most. He may strike some; the rest is paid and asked for at once.
class AutoComposePopup : public TavroPopup {
public:
	void Describe(Description &d) override;

	using TavroPopup::Invalidate;
	/// `SCT_None`: joinings of every kind.
	void Invalidate(GameData::SkillComposeType composeType);
	void ToggleCell(int index);
	void OnClickAutoComposeButton(bool use);
	void OnClickDisabledAutoComposeButton();
	void OnCloseButton() { Close(); }

	Ref<SkillAutoComposeScrollView> ScrollView;
	Ref<TavroText> WarningText;
	Ref<CurrencyButton> ComposeButton;

private:
	void UpdateCurrencyButton();

	Errand _compose;
};

/// The skills that came of many joinings.
class AutoComposeSuccessPopup : public TavroPopup {
public:
	void Describe(Description &d) override;

	using TavroPopup::Invalidate;
	void Invalidate(const RecordList<DBSkill> &skills);
	void OnCloseButton() { Close(); }

	Ref<SkillGridView> GridView;
};

} // namespace Tavro
