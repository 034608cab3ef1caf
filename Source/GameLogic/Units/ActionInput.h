#pragma once

#include <string>

namespace Tavro {

/// One action that is asked for: who is to use which skill on whom. Units choose for themselves and ask for none.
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
