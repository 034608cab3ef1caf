#pragma once

#include "Utils/Mortal.h"

#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace Tavro {

/// The desk through which all sound goes: groups whose loudness is set in decibels under a name, and snapshots,
/// which are settings for all groups at once and blend into one another.
class AudioMixer : public Mortal {
public:
	/// Reads the groups and snapshots that Content/Sounds/Mixer.xml lists.
	explicit AudioMixer(const std::string &text);

	/// In decibels, from -80 (silent) up. False for a name that the desk does not have.
	bool SetFloat(std::string_view parameter, float decibels);
	std::optional<float> GetFloat(std::string_view parameter) const;
	/// False when there is none of that name.
	bool TransitionTo(std::string_view snapshot, float seconds);
	const std::string &Snapshot() const { return _snapshot; }

	void Update(float seconds);
	/// The factor for a sound of this group, the master's included; a group that the desk lacks counts as the master.
	float Gain(std::string_view group) const;

private:
	struct Group {
		std::string name, parameter;
		float volume = 0;
		/// What the snapshot adds: now, and where it goes.
		float shift = 0, target = 0;
	};
	std::vector<Group> _groups;
	std::map<std::string, std::map<std::string, float, std::less<>>, std::less<>> _snapshots;
	std::string _snapshot;
	float _left = 0;
};

} // namespace Tavro
