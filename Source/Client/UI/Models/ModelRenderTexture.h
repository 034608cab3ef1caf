#pragma once

#include "Client/UI/Models/UnitModelRenderer.h"
#include "Rules/Instances.h"

namespace Tavro {

/// Renders a dungeon's boss, for a screen that pages quickly: only the model that the player stops on is loaded.
class ModelRenderTexture : public MonsterModelRenderer {
public:
	void Describe(Description &d) override;
	void OnEnable() override { ShowAnchor(true); }
	void OnDisable() override { ShowAnchor(false); }

	std::string LayerName() const override { return ModelLayerName.empty() ? "OutlineMonsterRenderer2" : ModelLayerName; }
	/// A dead world boss is shown lying, without its outline.
	void SetModel(const std::string &assetName, RenderCameraAnchorType anchorType,
	              WorldBossState worldBossState = WorldBossState::None);
	void LoadPendedModel();
	/// With its background.
	void Dispose();

	/// The framing point of the model that is asked for.
	RenderCameraAnchorType AnchorType = RenderCameraAnchorType::None;

private:
	static constexpr float Delay = .2f;

	void ShowAnchor(bool show);

	std::string _pendedAssetName;
	bool _isDead = false;
};

} // namespace Tavro
