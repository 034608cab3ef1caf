#pragma once

#include "Engine/Objects/Component.h"

namespace Tavro {

class CharacterBackground;
class CharacterUpgradeSection;
class StatSetupSection;
class TavroToggleGroup;

/// The growth screen with its two tabs: talents and rank.
class CharacterStatSection : public Component {
public:
	void Describe(Description &d) override;

	/// Opens the talent tab. The callback runs when the player leaves the screen.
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
