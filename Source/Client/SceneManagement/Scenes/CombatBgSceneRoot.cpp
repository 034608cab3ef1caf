#include "CombatBgSceneRoot.h"

#include "Client/SceneManagement/Scenes/CombatSceneRoot.h"
#include "Client/SceneManagement/TavroSceneManager.h"
#include "Engine/Time/Tween.h"

namespace Tavro {

DESCRIBE(CombatBgSceneRoot, AssistanceSceneRoot, BgSceneType, DungeonBg, Place, AllowedCameraAngles, BlockedCameraAngles)

void CombatBgSceneRoot::InitScene()
{
	if(const Ref<CombatSceneRoot> fight = CombatSceneRoot::Instance)
		fight->CombatViewManager().If([this](CombatViewManager &manager) { manager.OnLoadDungeonBgScene(this); });
	EnterScene();
}

void CombatBgSceneRoot::EnterScene()
{
	TavroSceneManager::Instance().SetActiveScene(SceneType());
	Owner().SetActive(true);
	ApplySceneGraphicSetting();
}

/// Below the lobby nobody sees it.
void CombatBgSceneRoot::ExitScene()
{
	Place.If([](PlaceBody &place) { place.SetEnabled(false); });
}

static std::vector<Vec2> Pairs(const std::vector<float> &angles)
{
	std::vector<Vec2> pairs;
	for(size_t i = 1; i < angles.size(); i += 2)
		pairs.push_back({angles[i - 1], angles[i]});
	return pairs;
}

/// Some areas have no scene of their own, and lie in that of the plain.
static const char *GuestOfThePlain()
{
	const Ref<CombatSceneRoot> fight = CombatSceneRoot::Instance;
	const Ref<CombatViewManager> manager = fight ? fight->CombatViewManager() : nullptr;
	const SceneType area = manager ? manager->BgSceneType : SceneType::None;
	return area == SceneType::CombatBgCanyon ? "canyon" : area == SceneType::CombatBgVolcano ? "volcano" : "plain";
}

void CombatBgSceneRoot::ApplySceneGraphicSetting()
{
	Place.If([this](PlaceBody &place) {
		if(BgSceneType == Tavro::SceneType::CombatBgPlain && place.Place != GuestOfThePlain()) {
			place.SetEnabled(false);
			place.Place = GuestOfThePlain();
		}
		place.SetEnabled(true);
	});
	CombatSceneRoot::Instance.If(
	    [this](CombatSceneRoot &fight) { fight.SetAllowedCameraAngles(Pairs(AllowedCameraAngles), Pairs(BlockedCameraAngles)); });
}

void CombatBgSceneRoot::SetBossAppearance(bool set)
{
	Place.If([=](PlaceBody &place) {
		Tween::Cancel(place);
		Tween::Value(place, place.Brightness, set ? .55f : 1, .4f, [&place](float brightness) { place.Brightness = brightness; });
	});
	if(!set)
		ApplySceneGraphicSetting();
}

} // namespace Tavro
