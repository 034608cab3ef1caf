#pragma once

#include "Engine/UI/Label.h"

namespace Tavro {

/// A name and its value, side by side.
class StatValueUI : public Component {
public:
	void Describe(Description &d) override;

	virtual void Show() { Owner().SetActive(true); }
	virtual void Hide() { Owner().SetActive(false); }
	void SetValue(const std::string &title, const std::string &value);

	Ref<Label> Title, Value;
};

} // namespace Tavro
