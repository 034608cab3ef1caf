#include "CombatBgSceneRoot.h"

#include "Client/Game/User/Settings/SettingManager.h"
#include "Client/SceneManagement/Graphics/GraphicSettingsManager.h"
#include "Client/SceneManagement/Scenes/CombatSceneRoot.h"
#include "Client/SceneManagement/TavroSceneManager.h"
#include "Client/UI/Screens/Fill.h"
#include "Engine/Device/Device.h"
#include "Engine/Time/Tween.h"

namespace Tavro {

DESCRIBE(CombatBgSceneRoot, AssistanceSceneRoot, BgSceneType, DungeonBg, Place, PointLights, BgVolume,
         InvalidatePointLightsByDistance)

void CombatBgSceneRoot::InitScene()
{
	SettingManager::Instance().OnChangeGraphicQuality.Add({this, [this] { OnChangeGraphicQuality(); }});
	if(const Ref<CombatSceneRoot> fight = CombatSceneRoot::Instance)
		fight->CombatViewManager().If([this](CombatViewManager &manager) { manager.OnLoadDungeonBgScene(this); });
	DungeonBg.If([](DungeonBackground &ground) { ground.Init(); });
	OnChangeGraphicQuality();
	EnterScene();
}

void CombatBgSceneRoot::EnterScene()
{
	TavroSceneManager::Instance().SetActiveScene(SceneType());
	Owner().SetActive(true);
	SetVolumeActive(true);
	ApplySceneGraphicSetting();
}

/// Below the lobby nobody sees it.
void CombatBgSceneRoot::ExitScene()
{
	SetVolumeActive(false);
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
	if(!SceneGraphicSettings)
		return;
	AssistanceSceneRoot::ApplySceneGraphicSetting();
	const Tavro::SceneGraphicSettings &settings = *SceneGraphicSettings;
	GraphicSettingsManager::ApplyAtmosphereMaterial(settings.AtmosphereMaterial);
	CombatSceneRoot::Instance.If([&](CombatSceneRoot &fight) {
		fight.SetAllowedCameraAngles(Pairs(settings.AllowedCameraAngles), Pairs(settings.BlockedCameraAngles));
	});
}

bool CombatBgSceneRoot::IsCloudOn() const
{
	return SceneGraphicSettings && SceneGraphicSettings->CloudOn;
}

// ---- Lights

void CombatBgSceneRoot::SetBossAppearance(bool set)
{
	EnableLight(!set);
	if(!set)
		ApplySceneGraphicSetting();
}

void CombatBgSceneRoot::EnableLight(bool enable)
{
	Place.If([=](PlaceBody &place) {
		Tween::Cancel(place);
		Tween::Value(place, place.Brightness, enable ? 1 : .55f, .4f,
		             [&place](float brightness) { place.Brightness = brightness; });
	});
}

static bool HasPointLights(int qualityLevel)
{
	return qualityLevel >= 2;
}

void CombatBgSceneRoot::InvalidatePointLights(Vec3 focusPos)
{
	constexpr float reach = 20;
	_focusPos = focusPos;
	if(!InvalidatePointLightsByDistance)
		return;
	if(!HasPointLights(Device::Get().QualityLevel))
		return EnablePointLights(false);
	for(const Ref<Object> &light : PointLights)
		if(light) {
			const Vec3 way = light->Position() - focusPos;
			light->SetActive(way.x * way.x + way.z * way.z <= reach * reach);
		}
}

void CombatBgSceneRoot::EnablePointLights(bool enable)
{
	for(const Ref<Object> &light : PointLights)
		SetActive(light, enable);
}

void CombatBgSceneRoot::CollectPointLights()
{
	PointLights.clear();
	for(const Ref<LightBody> &light : Owner().AllBelow<LightBody>())
		PointLights.push_back(light->Owner());
}

// ---- Post-processing and quality

void CombatBgSceneRoot::SetVolumeActive(bool active)
{
	SetActive(BgVolume, active);
}

void CombatBgSceneRoot::SetBloomActive(bool active)
{
	if(BgVolume)
		BgVolume->BloomOn = active;
}

void CombatBgSceneRoot::SetBloomQuality(int bloomQuality)
{
	SetBloomActive(bloomQuality != 1);
	if(BgVolume)
		BgVolume->BloomSkipIterations = bloomQuality == 0 ? 12 : bloomQuality == 1 ? 8 : 4;
}

void CombatBgSceneRoot::OnChangeGraphicQuality()
{
	const int level = Device::Get().QualityLevel;
	if(HasPointLights(level))
		InvalidatePointLights(_focusPos);
	else
		EnablePointLights(false);
	SetBloomQuality(level);
}

} // namespace Tavro
