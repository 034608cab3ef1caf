#pragma once

#include "Engine/UI/Label.h"

namespace Tavro {

/// Sets the label on the same object to a fixed localized text.
class LocalizedText : public Component {
public:
	void Describe(Description &d) override;
	void OnStart() override { UpdateUIText(); }

	std::string Text() const;
	void UpdateUIText();

	uint64_t Uid = 0;

private:
	Ref<Label> _uiText;
};

} // namespace Tavro
