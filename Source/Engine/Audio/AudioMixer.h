#pragma once

#include "Utils/Mortal.h"

#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace Tavro {

/// The audio mixer: named groups with a volume in decibels, and snapshots, which set all groups at once and cross-fade.
class AudioMixer : public Mortal {
public:
	/// Reads the groups and snapshots that Content/Sounds/Mixer.xml lists.
	explicit AudioMixer(const std::string &text);

	/// Sets a volume in decibels, from -80 (silent) up. False for an unknown parameter.
	bool SetFloat(std::string_view parameter, float decibels);
	std::optional<float> GetFloat(std::string_view parameter) const;
	/// False when there is none of that name.
	bool TransitionTo(std::string_view snapshot, float seconds);
	const std::string &Snapshot() const { return _snapshot; }

	void Update(float seconds);
	/// The gain of a group, times the master's; an unknown group counts as the master.
	float Gain(std::string_view group) const;

private:
	struct Group {
		std::string name, parameter;
		float volume = 0;
		/// The snapshot's offset: current and target.
		float shift = 0, target = 0;
	};
	std::vector<Group> _groups;
	std::map<std::string, std::map<std::string, float, std::less<>>, std::less<>> _snapshots;
	std::string _snapshot;
	float _left = 0;
};

} // namespace Tavro
