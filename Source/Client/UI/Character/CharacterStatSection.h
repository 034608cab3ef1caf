#pragma once

#include "Engine/Objects/Component.h"

namespace Tavro {

class CharacterBackground;
class CharacterUpgradeSection;
class StatSetupSection;
class TavroToggleGroup;

/// How the hero grows besides his level, on two tabs: his talents, and his grade.
class CharacterStatSection : public Component {
public:
	void Describe(Description &d) override;

	/// Opens on the talents tab. The callback runs when the player leaves.
	void Invalidate(Ref<CharacterBackground> modelView, Callback<> callback);
	void OnTab(int index);
	void OnBackButton();

	Ref<StatSetupSection> StatSection;
	Ref<CharacterUpgradeSection> UpgradeSection;
	Ref<TavroToggleGroup> Group;

private:
	Ref<CharacterBackground> _modelView;
	Callback<> _callback;
};

} // namespace Tavro
