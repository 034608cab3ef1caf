#pragma once

#include "Engine/Objects/Object.h"

namespace Tavro {

/// Shows its first part for a second, then all the others.
class ShieldTest : public Component {
public:
	void Describe(Description &d) override;
	void OnEnable() override;
	void OnFrame(float seconds) override;
	void SetPart();

	std::vector<Ref<Object>> parts;

private:
	int _count = 0;
	float _time = 0;
};

} // namespace Tavro
