#pragma once

#include "GameLogic/ObjectId.h"
#include "Utils/Singleton.h"

#include <messages.h>

#include <map>

namespace Tavro {

/// A line that a guide gives to a party member. The speaker is one of: "self", "warrior_any" (whoever speaks for the warriors),
/// "mage_self" (if the player is the mage), "rogue_exceptself", "no_druid_any" (any other class).
struct TutorialTalkMessage {
	std::string TalkerType, Message;
	/// The time from queueing to showing, in seconds.
	float Delay = 0;
	uint64_t ShowTimestamp = 0;

	bool IsValid() const { return !TalkerType.empty() || !Message.empty(); }
	bool IsSelf() const { return TalkerType == "self"; }
	bool ExceptClass() const { return TalkerType.starts_with("no_"); }
	GameData::ClassType ClassType() const { return GetClassType(TalkerType); }
	static GameData::ClassType GetClassType(std::string_view talkerType);
};

/// The party's balloons while a guide explains a fight.
class TutorialTalkManager : public Singleton<TutorialTalkManager> {
public:
	/// Shows a line until it is hidden or its speaker says another. False without a speaker or a text.
	bool AddTalk(std::string talkerType, const std::string &message, float delay);
	/// Shows the lines that are due. Called with every step of the fight.
	void Update();
	/// Chooses a speaker for each class again.
	void Refresh();
	void Clear() { _talkMessages.clear(); }
	void StopTalk();
	/// The unit that says the message; empty if it has no speaker.
	ObjectId GetTalker(const TutorialTalkMessage &message);

private:
	void ShowTalk(const TutorialTalkMessage &message);
	ObjectId GetTalkerCandidateWithClass(GameData::ClassType classType, bool exceptClass) const;

	std::vector<TutorialTalkMessage> _talkMessages;
	std::map<GameData::ClassType, ObjectId> _talkMembers;
	ObjectId _selfId;
};

} // namespace Tavro
