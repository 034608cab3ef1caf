#include "TutorialCombatViewManager.h"

#include "Client/Game/Combat/AssetMaintenanceManager.h"
#include "Client/Game/Combat/CameraRay.h"
#include "Client/Game/Combat/CombatModelView.h"
#include "Client/Game/Combat/TutorialTalkManager.h"
#include "Client/Game/Combat/UnitReferenceManager.h"
#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/Managers/AddressableManager.h"
#include "Client/Managers/GuideManager.h"
#include "Client/SceneManagement/Scenes/CombatSceneRoot.h"
#include "Client/SceneManagement/Scenes/GnbSceneRoot.h"
#include "Client/SceneManagement/TavroSceneManager.h"
#include "Client/UI/Combat/CombatHpView.h"

namespace Tavro {

DESCRIBE(TutorialCombatViewManager, CombatViewManager)

void TutorialCombatViewManager::Init()
{
	CombatViewManager::Init();
	for(const char *key :
	    {"character.warrior.1", "character.rogue.1", "character.mage.1", "character.druid.1", "monster.troll.earth"})
		AddressableManager::Instance().Preload(key);
	CameraRay.If([](Tavro::CameraRay &camera) { camera.SetFov(15, 18); });
	GnbSceneRoot::Instance.If([](GnbSceneRoot &bars) {
		bars.PushGNB();
		bars.PushTop();
	});
}

uint64_t TutorialCombatViewManager::CurrentStageUid()
{
	const uint64_t shown = CombatViewManager::CurrentStageUid();
	return shown ? shown : UserManager::Instance()->PartyStageUid();
}

const GameData::ArtAreaInfoSpec *TutorialCombatViewManager::GetAreaInfo() const
{
	return UserManager::Instance()->AdventureAreaInfo();
}
void TutorialCombatViewManager::PlayStageBgm(const GameData::ArtAreaInfoSpec *spec)
{
	UserManager::Instance()->PlayStageBgm(spec);
}

void TutorialCombatViewManager::OnDungeonStateChanged(DungeonState current, DungeonState previous)
{
	if(current == DungeonState::Exploration)
		TutorialTalkManager::Instance().Refresh();
	else if(current == DungeonState::RewardCompleted)
		AssetMaintenanceManager::Instance().CheckMaintainability();
	else if(current == DungeonState::StageCompleted)
		StageCompleted();
	CombatViewManager::OnDungeonStateChanged(current, previous);
	if(current == DungeonState::FinishDungeon) {
		_isOver = true;
		if(!GuideManager::Instance().IsPlayingGuide())
			GoOn();
	}
}

uint64_t TutorialCombatViewManager::ApplyDungeonStateResult(const Step &result)
{
	if(!result)
		return 0;
	TutorialTalkManager::Instance().Update();
	if(result->PauseLogNode) {
		GuideManager::Instance().ExecuteTutorialDungeonGuide(result->PauseLogNode->NextGuideUid);
		CombatModelView.If([](Tavro::CombatModelView &view) { view.TutorialPause(); });
		// With nobody there to explain anything, the fight goes on.
		if(!GuideManager::Instance().IsPlayingGuide())
			ResumeCombat();
	}
	return CombatViewManager::ApplyDungeonStateResult(result);
}

void TutorialCombatViewManager::EnterStage()
{
	CombatViewManager::EnterStage();
	TutorialTalkManager::Instance().Refresh();
}

bool TutorialCombatViewManager::InitCharacters()
{
	ReleaseCharacters();
	const bool hasCharacters = CombatViewManager::InitCharacters();
	CombatHpView.If([this](Tavro::CombatHpView &bars) { bars.SetCharacterHpViewScale(_hpViewScale); });
	TutorialTalkManager::Instance().Refresh();
	return hasCharacters;
}

void TutorialCombatViewManager::InitMonsters()
{
	CombatViewManager::InitMonsters();
	CombatHpView.If([this](Tavro::CombatHpView &bars) { bars.SetMonsterHpViewScale(_hpViewScale); });
}

Ref<TutorialCombatViewManager> TutorialCombatViewManager::Running()
{
	const Ref<CombatSceneRoot> &scene = CombatSceneRoot::Instance;
	return scene ? dynamic_cast<TutorialCombatViewManager *>(scene->CombatViewManager().Get()) : nullptr;
}

void TutorialCombatViewManager::GoOn()
{
	if(_isOver)
		MoveToAdventure();
	else
		ResumeCombat();
}

void TutorialCombatViewManager::SetCameraScale(float minFov, float maxFov, float hpViewScale)
{
	CameraRay.If([=](Tavro::CameraRay &camera) { camera.SetFov(minFov, maxFov); });
	_hpViewScale = hpViewScale;
	CombatHpView.If([=](Tavro::CombatHpView &bars) {
		bars.SetCharacterHpViewScale(hpViewScale);
		bars.SetMonsterHpViewScale(hpViewScale);
	});
}

void TutorialCombatViewManager::RewardComplete()
{
	StateLog.clear();
	GetStageReward();
}

void TutorialCombatViewManager::Leave()
{
	CheckHideBossAppearance();
	AssetMaintenanceManager::Instance().CheckMaintainability();
	ReleaseCharacters();
	ReleaseMonsters();
	UnitReferenceManager::Instance().ClearAllUnitReferenceComponents();
	PlayStageBgm(GetAreaInfo());
	TavroSceneManager::Instance().ResetPrimarySceneRoot();
	Dm().SetMode(DungeonType::Adventure);
	GnbSceneRoot::Instance.If([](GnbSceneRoot &bars) {
		bars.PopGNB();
		bars.PopTop();
	});
}

void TutorialCombatViewManager::MoveToWorldmap()
{
	Leave();
	GnbSceneRoot::Instance.If([](GnbSceneRoot &bars) { bars.OnClickWorldButton(); });
}

void TutorialCombatViewManager::MoveToAdventure()
{
	Leave();
	GuideManager::Instance().FinishChapter();
	TavroSceneManager::Instance().LoadScene(SceneType::Combat, Scene::Single, true);
}

} // namespace Tavro
