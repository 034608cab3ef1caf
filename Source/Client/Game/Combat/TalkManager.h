#pragma once

#include "GameLogic/ObjectId.h"

#include <messages.h>

#include <deque>
#include <map>

namespace Tavro {

/// The party's idle talk while it walks: short conversations between two classes, line by line.
class TalkManager {
public:
	/// The time for which a line is shown, in seconds. The next one follows it.
	static constexpr int TalkMessageTime = 2;

	bool IsPlaying() const { return _talkInfoUid; }
	/// Who speaks for each class, and what they have to say to each other.
	void Refresh();
	void TryToTalk();
	/// Shows the next line when it is due.
	void Update();
	void StopTalk();

private:
	void ShowTalk();

	std::vector<const GameData::TalkInfoSpec *> _availableTalkInfos;
	std::deque<const GameData::TalkTextInfoSpec *> _talkTextQueue;
	std::map<GameData::ClassType, ObjectId> _talkMembers;
	uint64_t _talkInfoUid = 0, _lastTalkTimestamp = 0;
};

} // namespace Tavro
