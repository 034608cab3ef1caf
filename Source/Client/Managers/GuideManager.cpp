#include "GuideManager.h"

#include "Client/Game/Combat/TutorialCombatViewManager.h"
#include "Client/Game/Guide/GuideChapter.h"
#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/Managers/GuideConditions.h"
#include "Client/Managers/GuideEvents.h"
#include "Client/Managers/SoundManager.h"
#include "Client/Managers/UIManager.h"
#include "Client/SceneManagement/TavroSceneManager.h"
#include "Client/UI/Guide/GuideViewPopup.h"
#include "Client/UI/Rewards/ItemAcquirementPopup.h"
#include "Engine/Device/Device.h"
#include "Utils/Find.h"

namespace Tavro {

using GameData::GuideInfoSpec;

static bool IsInCombat()
{
	return TavroSceneManager::Instance().CurrentSceneType == SceneType::Combat;
}

// ---- Which guide begins

bool GuideManager::Load()
{
	if(!GameDataManager::Instance().GameDataReady || !GameDataManager::GetGameDataMap<GuideInfoSpec>())
		return false;
	SkillComposeGuideUid = GameDataManager::GetConfigUid("config.guide.compose.guide_uid.skilllab",
	                                                     UidOf("guide_tutorial.lobby.skilllab.real.compose"));
	EquipSynthesisGuideUid = GameDataManager::GetConfigUid("config.guide.compose.guide_uid.refinery",
	                                                       UidOf("guide_tutorial.lobby.refinery.real.compose"));
	for(const GuideInfoSpec *guide : GameDataManager::GetDataList<GuideInfoSpec>()) {
		std::vector<GuideCondition> conditions = ReadGuideConditions(guide->Condition());
		std::erase_if(conditions, [](const GuideCondition &condition) { return !IsReadable(condition); });
		for(const GuideEvent &event : ReadGuideEvents(guide->Event()))
			_guides.push_back({guide->Uid(), GetSceneType(guide->SceneType()), event.Type, SubjectOf(event), conditions,
			                   guide->CanSkip(), guide->IsRepeat()});
	}
	return _loadComplete = true;
}

bool GuideManager::DispatchGuideEvent(GuideEventType type, const std::vector<std::string> &arguments)
{
	OnGuideEvent(type, arguments);
	if(!_loadComplete && !Load())
		return false;
	// The player has left the scene of the guide, which destroyed its view.
	if(type == GuideEventType::SceneChange && IsPlayingGuide() && !ActiveGuideViewPopup() &&
	   DungeonManager::Instance().CurDungeonType() != DungeonType::Tutorial)
		DropChapter();
	if(IsPlayingGuide() || std::ranges::find(_guides, type, &GuideInfoData::GuideEventType) == _guides.end())
		return false;
	const std::optional<std::string> subject = SubjectOf({type, arguments});
	if(!subject)
		return false;
	const auto guide = std::ranges::find_if(_guides, [&](const auto &one) { return CanExecute(one, type, *subject); });
	if(guide == _guides.end())
		return false;
	guide->IsSpent = !guide->Repeat;
	Execute(*guide);
	return true;
}

bool GuideManager::CanExecute(const GuideInfoData &guide, GuideEventType type, const std::string &subject) const
{
	return guide.GuideEventType == type && guide.Subject == subject && !guide.IsSpent &&
	       (guide.Repeat || !IsGuideDone(guide.Uid)) && guide.ActiveSceneType == TavroSceneManager::Instance().CurrentSceneType &&
	       std::ranges::all_of(guide.GuideConditionSet,
	                           [](const GuideCondition &condition) { return IsQualified(condition).value_or(true); });
}

void GuideManager::ExecuteTutorialDungeonGuide(uint64_t guideUid)
{
	if(DungeonManager::Instance().CurDungeonType() != DungeonType::Tutorial || (!_loadComplete && !Load()))
		return;
	const auto guide = std::ranges::find(_guides, guideUid, &GuideInfoData::Uid);
	if(guide != _guides.end() && (guide->Repeat || !IsGuideDone(guideUid)))
		Execute(*guide);
}

// ---- How it is played

static void LogMissingPopup(const GuideStep &step)
{
	TavroLog::LogError("There's no ActiveGuideViewPopup : {0} / {1}", GameDataManager::GetStringByUid(step.GuideUid), step.Step);
}

void GuideManager::Execute(const GuideInfoData &guide)
{
	auto chapter = std::make_shared<GuideChapter>(guide.Uid);
	if(!chapter->StepCount())
		return TavroLog::LogError("Failed to Execute GuideInfoData : {0}", GameDataManager::GetStringByUid(guide.Uid));
	if(IsInCombat() && IsStoryGuide(guide.Uid))
		OnStoryInCombat(true);
	_activeSceneType = guide.ActiveSceneType;
	_currentGuideChapter = std::move(chapter);
	OpenGuideViewPopup();
	if(Ref<GuideViewPopup> popup = ActiveGuideViewPopup()) {
		popup->Init(guide.CanSkip || Device::Get().IsDevelopmentBuild);
		return ExecuteGuideStep(_currentGuideChapter->CurrentGuideStep());
	}
	LogMissingPopup(*_currentGuideChapter->CurrentGuideStep());
	DropChapter();
	ReleaseTutorial();
}

void GuideManager::OpenGuideViewPopup()
{
	if(ActiveGuideViewPopup())
		return;
	ClearGuideViewPopupRefs();
	UIManager::Instance().If(
	    [this](UIManager &ui) { _guideViewPopupRefs[_activeSceneType] = ui.OpenPopup<GuideViewPopup>(UILayer::TopModalLayer); });
}

void GuideManager::ClearGuideViewPopupRefs()
{
	for(const auto &[scene, popup] : _guideViewPopupRefs)
		CloseGuideViewPopup(popup);
	_guideViewPopupRefs.clear();
}

Ref<GuideViewPopup> GuideManager::GetGuideViewPopup(SceneType sceneType) const
{
	const Ref<GuideViewPopup> *popup = FindIn(_guideViewPopupRefs, sceneType);
	return popup && *popup && !(*popup)->IsClosing() ? *popup : nullptr;
}

void GuideManager::CloseGuideViewPopup(Ref<GuideViewPopup> popup)
{
	popup.If([](GuideViewPopup &present) { present.Close(); });
}

void GuideManager::ExecuteGuideStep(const std::shared_ptr<const GuideStep> &step)
{
	// The popup holds the step back until its scene is the current one.
	if(Ref<GuideViewPopup> popup = ActiveGuideViewPopup())
		popup->ExecuteGuideStep(step);
	else
		LogMissingPopup(*step);
}

void GuideManager::NextStep()
{
	if(!IsPlayingGuide())
		return;
	if(const std::shared_ptr<const GuideStep> step = _currentGuideChapter->NextGuideStep())
		ExecuteGuideStep(step);
	else if(FinishChapter())
		CloseGuideViewPopup(ActiveGuideViewPopup());
}

bool GuideManager::FinishChapter()
{
	if(!IsPlayingGuide())
		return true;
	const uint64_t uid = std::exchange(_currentGuideChapter, nullptr)->GuideUid;
	if(uid) {
		if(IsInCombat() && IsStoryGuide(uid))
			OnStoryInCombat(false);
		SetGuideDone(uid);
		SaveGuideProcess(uid);
		if(IsInCombat())
			SoundManager::Instance().SetMixerSnapshot("Combat");
		DispatchGuideEvent(GuideEventType::GuideFinished, {GameDataManager::GetStringByUid(uid)});
		// The next guide may have no steps.
		if(IsPlayingGuide())
			return false;
	}
	ReleaseTutorial();
	return true;
}

void GuideManager::DropChapter()
{
	const std::shared_ptr<GuideChapter> chapter = std::exchange(_currentGuideChapter, nullptr);
	for(GuideInfoData &guide : _guides)
		if(chapter && guide.Uid == chapter->GuideUid)
			guide.IsSpent = false;
}

void GuideManager::ReleaseTutorial()
{
	if(DungeonManager::Instance().CurDungeonType() == DungeonType::Tutorial)
		TutorialCombatViewManager::Running().If([](TutorialCombatViewManager &fight) { fight.GoOn(); });
}

bool GuideManager::IsCurrentGuide(uint64_t guideUid) const
{
	return guideUid && IsPlayingGuide() && _currentGuideChapter->GuideUid == guideUid;
}

std::string GuideManager::CurrentChapterInfo() const
{
	if(!IsPlayingGuide())
		return "current chapter is null.";
	return TavroString::Format("{0}  ({1} / {2})", GameDataManager::GetStringByUid(_currentGuideChapter->GuideUid),
	                           _currentGuideChapter->StepIndex, _currentGuideChapter->StepCount());
}

// ---- Completed guides

bool GuideManager::IsGuideDoneWithoutRepeatability(const GuideInfoSpec *guide) const
{
	return guide && !guide->IsRepeat() && IsGuideDone(guide->Uid());
}

bool GuideManager::IsStoryGuide(uint64_t guideUid)
{
	return GameDataManager::GetStringByUid(guideUid).starts_with("story.");
}

void GuideManager::UpdateGuideProcess(const google::protobuf::RepeatedPtrField<Protocol::TutorialProcess> &processes)
{
	for(const Protocol::TutorialProcess &process : processes)
		if(process.Done())
			SetGuideDone(process.Uid());
}

void GuideManager::SetGuideDoneIntermediately(uint64_t guideUid)
{
	if(_finishedGuideUids.insert(guideUid).second)
		UserManager::Instance()->SaveTutorialProcess(guideUid);
}

void GuideManager::SaveGuideProcess(uint64_t guideUid)
{
	UserManager::Instance()->SaveTutorialProcess(
	    guideUid, {this, [=](const Protocol::ResCharacterSaveTutorialProcess &answer) { OnSaveGuideProcess(guideUid, answer); }});
}

void GuideManager::OnSaveGuideProcess(uint64_t guideUid, const Protocol::ResCharacterSaveTutorialProcess &answer)
{
	const auto *guide = GameDataManager::GetData<GuideInfoSpec>(guideUid);
	if(!guide || !guide->RewardUid() || !ItemAcquirementPage::HasReward(answer))
		return;
	UIManager::Instance()->OpenPopup<ItemAcquirementPopup>(UILayer::TopModalLayer).If([&](ItemAcquirementPopup &popup) {
		popup.Layer = UILayer::TopModalLayer;
		popup.Invalidate(answer);
	});
}

void GuideManager::SaveAllGuideProcesses() const
{
	std::vector<Protocol::TutorialProcess> processes(_finishedGuideUids.size());
	auto process = processes.begin();
	for(const uint64_t uid : _finishedGuideUids) {
		process->SetUid(uid);
		(process++)->SetDone(true);
	}
	UserManager::Instance()->SetTutorialProcess(processes);
}

void GuideManager::Reset()
{
	_guides.clear();
	_finishedGuideUids.clear();
	_guideViewPopupRefs.clear();
	_currentGuideChapter = nullptr;
	_activeSceneType = SceneType::None;
	_loadComplete = false;
}

// ---- What others ask

/// `defaults`: a key for each class, in their order.
static std::vector<uint64_t> TwoOfAKind(const char *kind, std::initializer_list<const char *> defaults)
{
	const GameData::ClassType heroClass = UserManager::Instance()->CurrentClass();
	if(heroClass < GameData::CT_Warrior || heroClass > GameData::CT_Druid)
		return {};
	const std::string key =
	    std::string("config.guide.compose.material.") + kind + "." + std::string(TavroString::GetClassKeyword(heroClass));
	return std::vector<uint64_t>(
	    2, GameDataManager::GetConfigUid(Key(key), UidOf(defaults.begin()[heroClass - GameData::CT_Warrior])));
}

std::vector<uint64_t> GuideManager::GetSkillComposeTutorialSkillUids()
{
	return TwoOfAKind("skill", {"skill_item.warrior.skill12.earth.test.1", "skill_item.rogue.skill2.earth.test.1",
	                            "skill_item.mage.skill1.earth.test.1", "skill_item.druid.skill7.earth.test.1"});
}

std::vector<uint64_t> GuideManager::GetEquipSynthesisTutorialEquipUids()
{
	return TwoOfAKind("equip", {"equip.warrior.msoul1.weapon.test.1", "equip.rogue.msoul1.weapon.test.1",
	                            "equip.mage.msoul1.weapon.test.1", "equip.druid.msoul1.weapon.test.1"});
}

} // namespace Tavro
