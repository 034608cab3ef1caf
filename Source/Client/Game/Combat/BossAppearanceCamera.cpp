#include "BossAppearanceCamera.h"

#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/Managers/UIManager.h"
#include "Client/SceneManagement/Graphics/SceneGraphicSettings.h"
#include "Client/SceneManagement/Scenes/CombatSceneRoot.h"
#include "Client/SceneManagement/Scenes/GnbSceneRoot.h"
#include "Client/SceneManagement/TavroSceneManager.h"
#include "Client/UI/Combat/BossAppearPopup.h"
#include "Client/UI/Screens/Fill.h"
#include "GameDataManager/Tables/GameDataManager.h"
#include "Utils/TavroLog.h"

namespace Tavro {

DESCRIBE(BossAppearanceCamera, Component, AppearanceCamera, SceneGraphicSettings)

bool BossAppearanceCamera::IsAnyCombatScene()
{
	return TavroSceneManager::Instance().IsAnyCombatScene();
}

void BossAppearanceCamera::SetBossAppearance(bool set)
{
	const Ref<CombatSceneRoot> root = CombatSceneRoot::Instance;
	if(!root || !root->CombatViewManager())
		return;
	root->CombatViewManager()->SetBossAppearance(set);
	_targetSceneType = root->SceneType();
}

void BossAppearanceCamera::ApplySceneGraphicSetting()
{
	SceneGraphicSettings.If([](Tavro::SceneGraphicSettings &settings) { settings.Apply(); });
}

void BossAppearanceCamera::Activate()
{
	_isActivated = true;
	SetBossAppearance(true);
	ApplySceneGraphicSetting();
	ShowPopup();
	OnFrame(0);
	InvokeAfter(&BossAppearanceCamera::InvalidatePopup, 4);
}

/// The player may leave the fight in the middle of it, and come back.
void BossAppearanceCamera::OnFrame(float)
{
	if(!_isActivated)
		return;
	AppearanceCamera.If([](StageCamera &camera) { camera.SetEnabled(IsAnyCombatScene()); });
	HideGnb();
}

void BossAppearanceCamera::Deactivate()
{
	if(!std::exchange(_isActivated, false))
		return;
	CancelInvoke(&BossAppearanceCamera::InvalidatePopup);
	SetBossAppearance(false);
	ShowOthers(true);
	std::exchange(_popup, {}).If([](BossAppearPopup &popup) { UIManager::Instance()->ClosePopup(popup); });
	ShowGnb();
}

void BossAppearanceCamera::HideGnb()
{
	const Ref<GnbSceneRoot> bars = GnbSceneRoot::Instance;
	if(_isGnbHidden || !bars || !IsAnyCombatScene())
		return;
	_isGnbHidden = true;
	bars->PushGNB();
	bars->PushTop();
}

void BossAppearanceCamera::ShowGnb()
{
	const Ref<GnbSceneRoot> bars = GnbSceneRoot::Instance;
	if(!bars || !std::exchange(_isGnbHidden, false))
		return;
	bars->PopGNB();
	bars->PopTop();
}

void BossAppearanceCamera::ShowOthers(bool show)
{
	const Ref<UIManager> ui = UIManager::Instance();
	if(!ui)
		return;
	ui->EnableRootCanvasLowerThan(show, UILayer::TopModalLayer, _targetSceneType);
	for(const char *popup : {"GuideViewPopup", "ItemAcquirementPopup"})
		SetActive(ui->FindModal(popup, _targetSceneType, UILayer::TopModalLayer), show);
}

void BossAppearanceCamera::ShowPopup()
{
	const Ref<UIManager> ui = UIManager::Instance();
	if(!ui)
		return;
	_popup = ui->OpenPopup<BossAppearPopup>(UILayer::TopModalLayer, _targetSceneType);
	_popup.If([](BossAppearPopup &popup) {
		popup.Init();
		popup.Owner().PlaceFirst();
	});
	ShowOthers(false);
}

// ---- Who it is

template <class Stage> static InstanceBossInfo BossOf(const Stage *stage, uint32_t level = 0)
{
	if(!stage || stage->BossUids().empty())
		return {};
	if constexpr(requires { stage->BossLevels(); })
		if(level == 0 && !stage->BossLevels().empty())
			level = stage->BossLevels()[0];
	return {GameDataManager::GetData<GameData::MonsterInfoSpec>(stage->BossUids()[0]), level};
}

static InstanceBossInfo GetInstanceBoss(const DBSchema::DBInstanceProcess &process)
{
	using namespace GameData;
	const auto *dungeon = GameDataManager::GetData<InstanceDungeonInfoSpec>(process.DungeonUid());
	if(!dungeon)
		return {};
	const uint64_t stage = process.StageUid();
	const auto level = uint32_t(process.Level());
	switch(dungeon->CriteriaType()) {
	case DCT_Labyrinth:
		return BossOf(GameDataManager::GetData<InstanceLabyrinthInfoSpec>(stage));
	case DCT_Bastion:
		return BossOf(GameDataManager::GetData<InstanceBastionInfoSpec>(stage), level);
	case DCT_Chapter:
		return BossOf(GameDataManager::GetData<InstanceChapterInfoSpec>(stage), level);
	case DCT_Mine:
		return BossOf(GameDataManager::GetData<InstanceMineInfoSpec>(stage));
	default:
		TavroLog::LogError("Wrong instance criteriaType : " + GameDataManager::GetStringByUid(process.DungeonUid()) + " / " +
		                   NamesOf<DungeonCriteriaType>().NameOf(dungeon->CriteriaType()));
		return {};
	}
}

static InstanceBossInfo GetBoss()
{
	using namespace GameData;
	const UserManager &user = *UserManager::Instance();
	const auto process = user.TryingInstanceProcess;
	const DungeonType kind = DungeonManager::Instance().CurDungeonType();
	switch(kind) {
	case DungeonType::Adventure:
		return BossOf(GameDataManager::GetData<AdventureStageInfoSpec>(user.AdventureStageUid));
	case DungeonType::Test:
	case DungeonType::Instance:
		return process ? GetInstanceBoss(*process) : InstanceBossInfo();
	case DungeonType::WorldBoss: {
		// The boss's age is unknown here.
		InstanceBossInfo boss =
		    process ? BossOf(GameDataManager::GetData<InstanceWorldBossSpec>(process->StageUid())) : InstanceBossInfo();
		boss.BossLevel = 0;
		return boss;
	}
	case DungeonType::Rift:
		return process ? BossOf(GameDataManager::GetData<InstanceRiftInfoSpec>(process->StageUid()), uint32_t(process->Level()))
		               : InstanceBossInfo();
	case DungeonType::Tutorial:
		return {};
	default:
		TavroLog::LogError("A wrong CurDungeonType : " + NamesOf<DungeonType>().NameOf(int(kind)));
		return {};
	}
}

void BossAppearanceCamera::InvalidatePopup()
{
	const InstanceBossInfo boss = _popup && UserManager::IsLoaded() ? GetBoss() : InstanceBossInfo();
	if(boss.BossSpec)
		_popup->Invalidate(boss);
}

} // namespace Tavro
