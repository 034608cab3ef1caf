#pragma once

#include "Rules/Guides.h"
#include "Utils/Callback.h"
#include "Utils/Singleton.h"

#include <set>

namespace Tavro {

namespace Protocol {
class TutorialProcess;
}

/// Hears from all screens what the player does and where he is, and knows which features are still locked.
class GuideManager : public Singleton<GuideManager> {
public:
	/// Whether a guide started.
	bool DispatchGuideEvent(GuideEventType type, const std::vector<std::string> &arguments = {});
	Event<GuideEventType, const std::vector<std::string> &> OnGuideEvent;

	/// The record that locks the short-cut with this tag; none when it is always open.
	static const GameData::GameLockInfoSpec *GetGameLockInfo(const std::string &shortCutTag) { return FindGameLock(shortCutTag); }

	/// Takes over which guides the player has been through.
	void UpdateGuideProcess(const google::protobuf::RepeatedPtrField<Protocol::TutorialProcess> &processes);
	bool IsGuideDone(uint64_t guideUid) const { return _doneGuides.contains(guideUid); }
	bool IsCurrentGuide(uint64_t guideUid) const { return guideUid && _currentGuide == guideUid; }
	bool IsPlayingGuide() const { return _currentGuide; }
	/// Another character begins anew.
	void Reset();

private:
	std::set<uint64_t> _doneGuides;
	/// 0 while none runs.
	uint64_t _currentGuide = 0;
};

} // namespace Tavro
