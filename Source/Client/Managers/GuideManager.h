#pragma once

#include "Client/SceneManagement/SceneType.h"
#include "Engine/Objects/Ref.h"
#include "Rules/Guides.h"
#include "Utils/Callback.h"
#include "Utils/Singleton.h"

#include <map>
#include <set>

namespace Tavro {

namespace Protocol {
class ResCharacterSaveTutorialProcess;
class TutorialProcess;
} // namespace Protocol
class GuideChapter;
class GuideViewPopup;
struct GuideStep;

/// Runs the guides (tutorials). Screens report the player's actions and location; it starts the first matching guide of the data
/// and plays it step by step. Completed guides are stored on the server. It also knows which features are still locked.
///
/// A guide never blocks the player: one that cannot be shown is dropped, and a fight paused for one resumes when it ends.
class GuideManager : public Singleton<GuideManager>, public Mortal {
public:
	/// Returns whether a guide started. None does while another one is played.
	bool DispatchGuideEvent(GuideEventType type, const std::vector<std::string> &arguments = {});
	Event<GuideEventType, const std::vector<std::string> &> OnGuideEvent;
	/// A story guide starts or ends over the fight, so that the chat can make room.
	Event<bool> OnStoryInCombat;

	// What is played

	bool IsPlayingGuide() const { return bool(_currentGuideChapter); }
	bool IsCurrentGuide(uint64_t guideUid) const;
	bool IsCurrentGuide(const std::string &guideKey) const { return IsCurrentGuide(UidOf(guideKey)); }
	/// For developers.
	std::string CurrentChapterInfo() const;
	/// Starts the guide that a pause of the tutorial fight refers to, even while another one is played.
	void ExecuteTutorialDungeonGuide(uint64_t guideUid);
	void NextStep();
	/// Ends the current guide as completed, also when the player skips it. False if another guide started at once.
	bool FinishChapter();
	/// The view of a scene's guides; none before the first guide, nor after the scene was destroyed.
	Ref<GuideViewPopup> GetGuideViewPopup(SceneType sceneType) const;
	Ref<GuideViewPopup> ActiveGuideViewPopup() const { return GetGuideViewPopup(_activeSceneType); }
	static void CloseGuideViewPopup(Ref<GuideViewPopup> popup);

	// Completed guides

	bool IsGuideDone(uint64_t guideUid) const { return _finishedGuideUids.contains(guideUid); }
	/// Guides that can be repeated are never done.
	bool IsGuideDoneWithoutRepeatability(const GameData::GuideInfoSpec *guide) const;
	static bool IsStoryGuide(uint64_t guideUid);
	void UpdateGuideProcess(const google::protobuf::RepeatedPtrField<Protocol::TutorialProcess> &processes);
	void SetGuideDone(uint64_t guideUid) { _finishedGuideUids.insert(guideUid); }
	/// Marks a running guide as done, so that it never starts again.
	void SetGuideDoneIntermediately(uint64_t guideUid);
	void SaveGuideProcess(uint64_t guideUid);
	void SaveAllGuideProcesses() const;

	// What others ask

	/// The record that locks the short-cut with this tag; none when it is always open.
	static const GameData::GameLockInfoSpec *GetGameLockInfo(const std::string &shortCutTag) { return FindGameLock(shortCutTag); }
	/// The materials of the tutorials in the skill lab and the refinery: the same one twice, for the player's class.
	static std::vector<uint64_t> GetSkillComposeTutorialSkillUids();
	static std::vector<uint64_t> GetEquipSynthesisTutorialEquipUids();
	/// 0 until the first event after the game data was loaded.
	uint64_t SkillComposeGuideUid = 0, EquipSynthesisGuideUid = 0;

	/// Forgets the progress of the selected character.
	void Reset();

private:
	/// A guide with one of its events.
	struct GuideInfoData {
		uint64_t Uid;
		SceneType ActiveSceneType;
		Tavro::GuideEventType GuideEventType;
		/// Nothing for an event that can't be read; it never matches.
		std::optional<std::string> Subject;
		std::vector<GuideCondition> GuideConditionSet;
		bool CanSkip, Repeat;
		/// It has started, and doesn't start again.
		bool IsSpent = false;
	};

	bool Load();
	bool CanExecute(const GuideInfoData &guide, GuideEventType type, const std::string &subject) const;
	void Execute(const GuideInfoData &guide);
	void OpenGuideViewPopup();
	/// Closes the popups of all scenes.
	void ClearGuideViewPopupRefs();
	void ExecuteGuideStep(const std::shared_ptr<const GuideStep> &step);
	/// Shows the reward that the server gave for it.
	static void OnSaveGuideProcess(uint64_t guideUid, const Protocol::ResCharacterSaveTutorialProcess &answer);
	/// Aborts the guide; it may start again.
	void DropChapter();
	/// Resumes the tutorial's paused fight.
	static void ReleaseTutorial();

	bool _loadComplete = false;
	std::vector<GuideInfoData> _guides;
	std::set<uint64_t> _finishedGuideUids;
	std::shared_ptr<GuideChapter> _currentGuideChapter;
	/// The scene of the guide that started last.
	SceneType _activeSceneType = SceneType::None;
	std::map<SceneType, Ref<GuideViewPopup>> _guideViewPopupRefs;
};

} // namespace Tavro
