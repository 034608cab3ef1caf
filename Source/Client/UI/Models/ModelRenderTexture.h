#pragma once

#include "Client/UI/Models/UnitModelRenderer.h"

namespace Tavro {

/// The boss of a dungeon, for a screen that turns its pages quickly: only the one on which the player stays is loaded.
class ModelRenderTexture : public MonsterModelRenderer {
public:
	void Describe(Description &d) override;
	void OnEnable() override { ShowAnchor(true); }
	void OnDisable() override { ShowAnchor(false); }

	std::string LayerName() const override { return ModelLayerName.empty() ? "OutlineMonsterRenderer2" : ModelLayerName; }
	/// `isDead`: a world boss that was beaten lies there.
	void SetModel(const std::string &assetName, RenderCameraAnchorType anchorType, bool isDead = false);
	void LoadPendedModel();
	/// With its background.
	void Dispose();

private:
	static constexpr float Delay = .2f;

	void ShowAnchor(bool show);

	std::string _pendedAssetName;
	RenderCameraAnchorType _anchorType = RenderCameraAnchorType::None;
	bool _isDead = false;
};

} // namespace Tavro
