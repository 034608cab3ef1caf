#pragma once

#include "Client/UI/Popup/TavroPopup.h"
#include "Client/UI/Screens/Surroundings.h"

namespace Tavro {

class TavroToggleGroup;

/// In the order of the tabs.
enum class TrainingCampPage { Enhance = 0, Succession = 1, Compose = 2, Reset = 3 };

/// The skill lab: four pages that work on the skills of the player's character. It lies on the lower layer, so that the
/// top bar shows what they are paid with.
class TrainingCampPopup : public TavroPopup {
public:
	void Describe(Description &d) override;
	void OnCreate() override;
	void OnEnable() override;
	void OnDisable() override { _around.Restore(); }
	/// However it was closed, the player has seen his skills.
	void OnHide(const TavroType::FunctionNoParam &callback) override;

	void Invalidate() override;
	void Invalidate(TrainingCampPage index);
	/// Chooses a skill on that page, if it is the open one.
	void SetEnhancePageSkill(const std::string &dbid);
	void SetComposePageSkill(const std::string &dbid);
	/// How many skills the character has, and may have; red when there is no room left.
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
