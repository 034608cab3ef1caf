#include "UnitModelRenderer.h"

#include "Client/Managers/AddressableManager.h"
#include "GameDataManager/Tables/GameDataManager.h"
#include "Rules/Stages.h"

namespace Tavro {

DESCRIBE(UnitModelRenderer, Component, Camera, ModelLayerName, Anchors)
DESCRIBE(MonsterModelRenderer, UnitModelRenderer, BgAnchor)

static AddressableManager &Assets()
{
	return AddressableManager::Instance();
}

Ref<Object> UnitModelRenderer::DefaultAnchor() const
{
	return Anchors.empty() ? Ref<Object>(Owner()) : Anchors[0];
}

Ref<Object> UnitModelRenderer::GetCharacterAnchor(GameData::ClassType classType) const
{
	return size_t(classType) < Anchors.size() ? Anchors[size_t(classType)] : DefaultAnchor();
}

Ref<UnitModelResource> UnitModelRenderer::InitUnitModelResource(const Ref<Object> &model, const std::string &layerName)
{
	const Ref<UnitModelResource> resource = model ? model->Below<UnitModelResource>(true) : nullptr;
	resource.If([&](UnitModelResource &resource) {
		resource.Init({});
		resource.SetModelLayer(layerName);
	});
	return resource;
}

void UnitModelRenderer::Frame(const Ref<StageCamera> &camera, const Ref<UnitModelResource> &model,
                              RenderCameraAnchorType anchorType)
{
	const Ref<Object> place = model ? model->GetRenderCameraAnchorTransform(anchorType) : nullptr;
	if(!camera || !place)
		return;
	camera->Owner().SetPosition(place->Position());
	camera->Owner().SetRotation(place->Rotation());
}

void UnitModelRenderer::Load(const std::string &assetName, const Ref<Object> &anchor, OnModel onModel)
{
	Assets().Instantiate(assetName, anchor, true,
	                     {Keep(this), [=, this, round = _round](const std::string &, const std::string &, Ref<Object> model) {
		                      if(!model)
			                      return;
		                      if(round != _round || !IsPresent())
			                      return Assets().Destroy(model);
		                      _assets.emplace_back(assetName, model);
		                      onModel(*model);
	                      }});
}

void UnitModelRenderer::SetAsset(const std::string &assetName, const std::string &layerName, const Ref<Object> &anchor,
                                 Vec3 position, Quat rotation)
{
	Load(assetName, anchor, [=](Object &model) {
		model.SetLocalPosition(position);
		model.SetLocalRotation(rotation);
		InitUnitModelResource(model, layerName);
	});
}

void UnitModelRenderer::SetAsset(const std::string &assetName, const std::string &layerName, const Ref<Object> &anchor,
                                 RenderCameraAnchorType anchorType)
{
	Load(assetName, anchor, [=, this](Object &model) { Frame(Camera, InitUnitModelResource(model, layerName), anchorType); });
}

void UnitModelRenderer::ClearAssets()
{
	++_round;
	for(const auto &[name, model] : std::exchange(_assets, {}))
		Assets().Destroy(model);
}

void UnitModelRenderer::SetCharacter(const std::string &characterName, GameData::ClassType classType, Vec3 position,
                                     Quat rotation)
{
	ClearAssets();
	AddCharacter(characterName, classType, position, rotation);
}

void UnitModelRenderer::AddCharacter(const std::string &characterName, GameData::ClassType classType, Vec3 position,
                                     Quat rotation)
{
	SetAsset(characterName, LayerName(), GetCharacterAnchor(classType), position, rotation);
}

void UnitModelRenderer::Hide(const std::string &assetName)
{
	for(const auto &[name, model] : _assets)
		if(model && name == assetName)
			model->SetActive(false);
}

void UnitModelRenderer::HideAllBut(const std::string &assetName)
{
	for(const auto &[name, model] : _assets)
		if(model)
			model->SetActive(name == assetName);
}

void UnitModelRenderer::ShowAll()
{
	for(const auto &[name, model] : _assets)
		if(model)
			model->SetActive(true);
}

uint64_t UnitModelRenderer::CullingMask() const
{
	uint64_t mask = 0;
	for(size_t layer = 0; Camera && layer < Object::LayerNames.size(); ++layer)
		if(Camera->Sees.empty() || std::ranges::count(Camera->Sees, Object::LayerNames[layer]))
			mask |= uint64_t{1} << layer;
	return mask;
}

void UnitModelRenderer::SetCullingMask(uint64_t mask)
{
	if(!Camera)
		return;
	Camera->Sees.clear();
	for(size_t layer = 0; layer < Object::LayerNames.size(); ++layer)
		if(mask >> layer & 1)
			Camera->Sees.push_back(Object::LayerNames[layer]);
	// An empty list would mean all layers.
	if(Camera->Sees.empty())
		Camera->Sees = {"Nothing"};
}

// ---- Bosses

/// With everything below it. A layer is made when it is first named.
static void PutOnLayer(Object &root, const std::string &layerName)
{
	if(Object::FindLayer(layerName) < 0)
		Object::LayerNames.push_back(layerName);
	const int layer = Object::FindLayer(layerName);
	for(const Ref<Object> &object : root.AllBelow<Object>(true))
		object->Layer = layer;
}

void MonsterModelRenderer::OnDestroy()
{
	UnitModelRenderer::OnDestroy();
	ClearBackground();
}

void MonsterModelRenderer::ClearBackground()
{
	++_backgroundRound;
	Assets().Destroy(std::exchange(_background, {}));
}

void MonsterModelRenderer::SetMonster(const std::string &monsterName, RenderCameraAnchorType anchorType)
{
	ClearAssets();
	SetAsset(monsterName, LayerName(), DefaultAnchor(), anchorType);
}

void MonsterModelRenderer::SetMonster(const std::string &monsterName, Vec3 position, Quat rotation)
{
	ClearAssets();
	AddMonster(monsterName, position, rotation);
}

void MonsterModelRenderer::AddMonster(const std::string &monsterName, Vec3 position, Quat rotation)
{
	AddCharacter(monsterName, {}, position, rotation);
}

void MonsterModelRenderer::SetBackground(const std::string &assetName)
{
	if(!BgAnchor)
		return;
	ClearBackground();
	Assets().Instantiate(
	    assetName, BgAnchor, false,
	    {Keep(this), [this, round = _backgroundRound](const std::string &, const std::string &, Ref<Object> place) {
		     if(round != _backgroundRound || !IsPresent())
			     return Assets().Destroy(place);
		     _background = place;
		     if(place)
			     PutOnLayer(*place, LayerName());
	     }});
}

const GameData::ArtAreaInfoSpec *MonsterModelRenderer::GetAdventureAreaInfo(uint64_t stageUid)
{
	return GetStageArea<GameData::AdventureDungeonInfoSpec>(stageUid);
}
const GameData::ArtAreaInfoSpec *MonsterModelRenderer::GetInstanceAreaInfo(uint64_t stageUid)
{
	return GetStageArea<GameData::InstanceDungeonInfoSpec>(stageUid);
}

} // namespace Tavro
