#pragma once

#include "Client/UI/Widgets/Text/TavroText.h"
#include "Engine/UI/CanvasGroup.h"

namespace Tavro {

/// Says that the game waits for the server. It covers the screen, so that nothing is pressed meanwhile.
class WaitIndicator : public Component {
public:
	void Describe(Description &d) override;
	void OnEnable() override;
	void OnDisable() override { CanvasGroup::AreAllCovered = false; }
	void OnFixedStep() override;

	void Init();

	/// They rotate in opposite directions, one turn in `Period` seconds.
	Ref<Object> CircleNode, LightNode;
	float Period = 2;
	Ref<TavroText> LoadingText;
};

} // namespace Tavro
