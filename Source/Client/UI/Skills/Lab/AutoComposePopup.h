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

/// One composition of an auto-compose plan.
struct SkillAutoComposeData {
	Record<DBSkill> Skill() const;

	std::string SkillId;
	std::vector<std::string> MaterialIds;
	/// False excludes it from the request.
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

/// Plans all compositions that the player's spare skills allow, best skills first, each skill in at most one. The player may
/// deselect some; the rest is sent as one request.
class AutoComposePopup : public TavroPopup {
public:
	void Describe(Description &d) override;

	using TavroPopup::Invalidate;
	/// `SCT_None`: compositions of every kind.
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

/// Shows the skills that an auto-compose has produced.
class AutoComposeSuccessPopup : public TavroPopup {
public:
	void Describe(Description &d) override;

	using TavroPopup::Invalidate;
	void Invalidate(const RecordList<DBSkill> &skills);
	void OnCloseButton() { Close(); }

	Ref<SkillGridView> GridView;
};

} // namespace Tavro
