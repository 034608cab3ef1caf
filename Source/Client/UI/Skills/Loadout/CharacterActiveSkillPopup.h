#pragma once

#include "Engine/Objects/Object.h"
#include "Utils/TavroType.h"

namespace Tavro {

class ActiveSkillSection;

/// Edits the skills and relics of the player's adventure loadout. Unsaved changes are dropped on closing.
class CharacterActiveSkillPopup : public Component {
public:
	void Describe(Description &d) override;
	void OnCreate() override;
	void OnDestroy() override;

	/// The callback runs once, after closing.
	void Invalidate(TavroType::FunctionNoParam callback = {});
	void OnClickAttributeInfoButton();
	void OnClickPresetButton();
	void OnClickHelpButton();

	Ref<ActiveSkillSection> SkillSection;

private:
	void OnClose();

	TavroType::FunctionNoParam _callback;
	bool _hasModal = false;
};

} // namespace Tavro
