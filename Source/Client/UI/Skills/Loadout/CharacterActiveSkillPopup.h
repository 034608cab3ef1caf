#pragma once

#include "Engine/Objects/Object.h"
#include "Utils/TavroType.h"

namespace Tavro {

class ActiveSkillSection;

/// The skills and relics that the player's character takes on the road. What isn't saved goes with it.
class CharacterActiveSkillPopup : public Component {
public:
	void Describe(Description &d) override;
	void OnCreate() override;
	void OnDestroy() override;

	/// `callback`: once, when it has closed.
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
