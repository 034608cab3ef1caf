#pragma once

#include <string>

namespace Tavro {

/// A request for one action: which unit uses which skill on which target. The simulation makes none, since units choose their
/// actions themselves.
struct ActionInput {
	static const ActionInput DefaultActionInput;

	void SetInput(const std::string &ownerId, const std::string &skillId, const std::string &targetId)
	{
		*this = {ownerId, skillId, targetId};
	}
	bool CheckTargetAlive() const { return false; }

	std::string OwnerId = {}, SkillId = {}, TargetId = {};
};

inline const ActionInput ActionInput::DefaultActionInput;

} // namespace Tavro
