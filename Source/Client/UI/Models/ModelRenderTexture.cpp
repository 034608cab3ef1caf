#include "ModelRenderTexture.h"

#include "Client/UI/Screens/Fill.h"

namespace Tavro {

DESCRIBE(ModelRenderTexture, MonsterModelRenderer)

void ModelRenderTexture::SetModel(const std::string &assetName, RenderCameraAnchorType anchorType, WorldBossState worldBossState)
{
	ClearAssets();
	_isDead = worldBossState == WorldBossState::Dead;
	_pendedAssetName = assetName + (_isDead && !assetName.empty() ? ".dead" : "");
	AnchorType = _isDead && anchorType == RenderCameraAnchorType::Instance ? RenderCameraAnchorType::InstanceDead : anchorType;
	CancelInvoke(&ModelRenderTexture::LoadPendedModel);
	InvokeAfter(&ModelRenderTexture::LoadPendedModel, Delay);
}

void ModelRenderTexture::LoadPendedModel()
{
	if(_pendedAssetName.empty())
		return;
	Load(std::exchange(_pendedAssetName, {}), DefaultAnchor(), [this](Object &model) {
		const Ref<UnitModelResource> resource = InitUnitModelResource(model, _isDead ? "_obsolete0" : LayerName());
		resource.If(
		    [this](UnitModelResource &boss) { boss.InitUnitAnimation(_isDead ? ActionType::DeadComplete : ActionType::Idle); });
		Frame(Camera, resource, AnchorType);
	});
}

void ModelRenderTexture::Dispose()
{
	_pendedAssetName.clear();
	ClearAssets();
	ClearBackground();
}

void ModelRenderTexture::ShowAnchor(bool show)
{
	if(!Anchors.empty())
		SetActive(Anchors[0], show);
}

} // namespace Tavro
