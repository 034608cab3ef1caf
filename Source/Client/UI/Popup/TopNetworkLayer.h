#pragma once

#include "Engine/Objects/Component.h"
#include "Engine/UI/Canvas.h"

namespace Tavro {

/// The topmost canvas, in every scene, for as long as the program runs.
class TopNetworkLayer : public Component {
public:
	void Describe(Description &d) override;
	void OnCreate() override;

	/// None once the application quits.
	static Ref<TopNetworkLayer> Instance();

	Ref<Canvas> UiPopupTopNetworkRoot;

private:
	static inline Ref<TopNetworkLayer> _instance;
};

} // namespace Tavro
