#pragma once

#include "Client/UI/Popup/TavroPopup.h"
#include "Client/UI/Screens/Surroundings.h"

namespace Tavro {

class TavroToggleGroup;

/// In the order of the tabs.
enum class TrainingCampPage { Enhance = 0, Succession = 1, Compose = 2, Reset = 3 };

/// The skill lab, with four pages for the character's skills. Open it on the lower layer, so that the top bar with the
/// currencies stays visible.
class TrainingCampPopup : public TavroPopup {
public:
	void Describe(Description &d) override;
	void OnCreate() override;
	void OnEnable() override;
	void OnDisable() override { _around.Restore(); }
	/// Removes the "new" marks of all skills, whichever way the popup is closed.
	void OnHide(const TavroType::FunctionNoParam &callback) override;

	void Invalidate() override;
	void Invalidate(TrainingCampPage index);
	/// Selects a skill on that page, if the page is open.
	void SetEnhancePageSkill(const std::string &dbid);
	void SetComposePageSkill(const std::string &dbid);
	/// The number of skills and the limit, in red once the limit is reached.
	static std::string GetSkillCountText();
	static void SetSkillCheck();

	void OnCloseButton() { Close(); }
	void OnClickHelpButton();
	void OnClickMoveToLaboratoryButton();

	Ref<TavroToggleGroup> TabBar;

private:
	void ShowCurrency();

	int _selectedIndex = 0;
	Surroundings _around;
};

} // namespace Tavro
