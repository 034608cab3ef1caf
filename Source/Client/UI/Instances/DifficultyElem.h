#pragma once

#include "Client/UI/Widgets/Images/TavroImage.h"
#include "Client/UI/Widgets/Text/TavroText.h"

namespace Tavro {

/// A difficulty and what it asks for. Whoever shows it fills it.
class DifficultyElem : public Component {
public:
	void Describe(Description &d) override;

	Ref<TavroText> Difficulty, Condition;
	Ref<Image> Check;
};

} // namespace Tavro
