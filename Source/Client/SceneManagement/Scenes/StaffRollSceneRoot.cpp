#include "StaffRollSceneRoot.h"

#include "Client/Game/Combat/AssetMaintenanceManager.h"
#include "Client/Game/Combat/CameraRay.h"
#include "Client/Game/Combat/CombatModelView.h"
#include "Client/Game/Combat/DungeonBackground.h"
#include "Client/Game/Combat/UnitReferenceManager.h"
#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/Managers/AddressableManager.h"
#include "Client/SceneManagement/Scenes/GnbSceneRoot.h"
#include "Client/SceneManagement/TavroSceneManager.h"
#include "Client/UI/Popup/MessagePopup.h"
#include "Client/UI/Screens/Popups.h"

namespace Tavro {

DESCRIBE(StaffRollSceneRoot, CombatSceneRoot)
DESCRIBE(StaffRollCombatViewManager, CombatViewManager)
DESCRIBE(StaffRollController, Component, OnAnimationFinished, OnClickBgButton)

static const std::vector<std::string> Runners = {"character.warrior.4", "character.rogue.4", "character.mage.4",
                                                 "character.druid.4"};

void StaffRollSceneRoot::InitScene()
{
	CombatSceneRoot::InitScene();
	UserManager::Instance()->SetSettingItem("StaffRollShown", 1, "");
}

Ref<CombatViewManager> StaffRollSceneRoot::CreateCombatViewManager()
{
	const Ref<Tavro::CombatViewManager> made = ViewManagerObject().Add<StaffRollCombatViewManager>();
	made->Init();
	return made;
}

void StaffRollCombatViewManager::Init()
{
	CombatViewManager::Init();
	for(const std::string &key : Runners)
		AddressableManager::Instance().Preload(key);
	CameraRay.If([](Tavro::CameraRay &camera) { camera.SetFov(15, 18); });
	_around.HideNavigation().HideTopBar();
}

const GameData::ArtAreaInfoSpec *StaffRollCombatViewManager::GetAreaInfo() const
{
	return GameDataManager::GetData<GameData::ArtAreaInfoSpec>("art_area.plain.1");
}

void StaffRollCombatViewManager::PlayStageBgm(const GameData::ArtAreaInfoSpec *spec)
{
	UserManager::Instance()->PlayStageBgm(spec);
}

void StaffRollCombatViewManager::OnLoadDungeonBgScene(Ref<CombatBgSceneRoot> dungeonBgSceneRoot)
{
	TavroSceneManager::Instance().EndLoadingScreen();
	CombatViewManager::OnLoadDungeonBgScene(dungeonBgSceneRoot);
	DungeonBg().If([](DungeonBackground &plain) { plain.Move(.1f); });
	CombatModelView.If([](Tavro::CombatModelView &models) {
		models.SetCharacterModels(Runners, {{0, 0, 0}, {-2, 0, -2}, {2, 0, -2}, {0, 0, -4}});
		models.CharactersRunForward();
	});
}

void StaffRollCombatViewManager::MoveToTerritory()
{
	if(std::exchange(_isQuitting, true))
		return;
	CheckHideBossAppearance();
	AssetMaintenanceManager::Instance().CheckMaintainability();
	ReleaseCharacters();
	ReleaseMonsters();
	UnitReferenceManager::Instance().ClearAllUnitReferenceComponents();
	PlayStageBgm(UserManager::Instance()->AdventureAreaInfo());
	TavroSceneManager::Instance().ResetPrimarySceneRoot();
	Dm().SetMode(DungeonType::Adventure);
	_around.Restore();
	GnbSceneRoot::Instance.If([](GnbSceneRoot &bars) { bars.OnClickTerritoryButton(); });
}

void StaffRollController::MoveToTerritory()
{
	if(const Ref<CombatSceneRoot> root = CombatSceneRoot::Instance)
		if(auto *credits = dynamic_cast<StaffRollCombatViewManager *>(root->CombatViewManager().Get()))
			credits->MoveToTerritory();
}

void StaffRollController::OnClickBgButton()
{
	const auto answered = [](MessagePopupResult result) {
		if(result == MessagePopupResult::Yes)
			MoveToTerritory();
	};
	UIManager::Instance()->ShowMessageBox("", Lang("lang.credit.desc.info"), answered).If([](MessagePopup &box) {
		box.SetDualButtonLabelKey(0, "lang.common.cancel");
		box.SetDualButtonLabelKey(1, "lang.common.check");
	});
}

} // namespace Tavro
