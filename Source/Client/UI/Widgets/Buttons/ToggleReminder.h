#pragma once

#include "Engine/Objects/MonoSingleton.h"

#include <map>

namespace Tavro {

/// Remembers the tab that was chosen last in each group of tabs, for as long as the game runs.
class ToggleReminder : public MonoSingleton<ToggleReminder> {
public:
	void Describe(Description &d) override;

	void OnToggle(const std::string &group, const std::string &toggle) { _lastToggle[group] = toggle; }
	bool CheckIfLast(const std::string &group, const std::string &toggle) const
	{
		auto last = _lastToggle.find(group);
		return last != _lastToggle.end() && last->second == toggle;
	}

private:
	std::map<std::string, std::string> _lastToggle;
};

} // namespace Tavro
