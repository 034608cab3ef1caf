#pragma once

#include "Client/Game/Combat/UnitModelResource.h"
#include "Engine/Rendering/StageCamera.h"
#include "GameLogic/GameDataTypes.h"

namespace Tavro {

/// Places models in front of a camera whose picture a popup shows. Models load asynchronously; those that are no longer wanted on
/// arrival are released.
class UnitModelRenderer : public Component {
public:
	void Describe(Description &d) override;
	void OnDestroy() override { ClearAssets(); }

	/// `Set` replaces all models, `Add` keeps them.
	void SetCharacter(const std::string &characterName, GameData::ClassType classType, Vec3 position = {}, Quat rotation = {});
	void AddCharacter(const std::string &characterName, GameData::ClassType classType, Vec3 position = {}, Quat rotation = {});
	/// Beside all others: at a place under the anchor, or with the camera at one of the model's framing points.
	void SetAsset(const std::string &assetName, const std::string &layerName, const Ref<Object> &anchor, Vec3 position,
	              Quat rotation);
	void SetAsset(const std::string &assetName, const std::string &layerName, const Ref<Object> &anchor,
	              RenderCameraAnchorType anchorType);
	void ClearAssets();
	void Hide(const std::string &assetName);
	void HideAllBut(const std::string &assetName);
	void ShowAll();
	// The layers that the camera sees, a bit for each.
	void SetCullingMask(uint64_t mask);
	void AddCullingMask(uint64_t mask) { SetCullingMask(CullingMask() | mask); }
	void RemoveCullingMask(uint64_t mask) { SetCullingMask(CullingMask() & ~mask); }

	virtual std::string LayerName() const { return ModelLayerName.empty() ? "OutlineCharacterRenderer" : ModelLayerName; }
	Ref<Object> DefaultAnchor() const;
	Ref<Object> GetCharacterAnchor(GameData::ClassType classType) const;
	/// Prepares a loaded model and puts it on a layer. Absent for an object that is no unit.
	static Ref<UnitModelResource> InitUnitModelResource(const Ref<Object> &model, const std::string &layerName);
	/// Moves the camera to one of the model's framing points. Does nothing for a model without that point.
	static void Frame(const Ref<StageCamera> &camera, const Ref<UnitModelResource> &model, RenderCameraAnchorType anchorType);

	Ref<StageCamera> Camera;
	std::string ModelLayerName;
	/// One for each `ClassType`, beginning with `CT_None`.
	std::vector<Ref<Object>> Anchors;

protected:
	using OnModel = std::function<void(Object &)>;
	void Load(const std::string &assetName, const Ref<Object> &anchor, OnModel onModel);

private:
	uint64_t CullingMask() const;

	std::vector<std::pair<std::string, Ref<Object>>> _assets;
	/// Incremented on each clear, so that stale loads are ignored.
	int _round = 0;
};

/// A boss before the scenery of its place.
class MonsterModelRenderer : public UnitModelRenderer {
public:
	void Describe(Description &d) override;
	void OnDestroy() override;

	void SetMonster(const std::string &monsterName, RenderCameraAnchorType anchorType);
	void SetMonster(const std::string &monsterName, Vec3 position, Quat rotation);
	void AddMonster(const std::string &monsterName, Vec3 position, Quat rotation);
	void SetBackground(const std::string &assetName);
	void ClearBackground();
	std::string LayerName() const override { return ModelLayerName.empty() ? "OutlineMonsterRenderer" : ModelLayerName; }

	// The area of a stage; null when it has none.
	static const GameData::ArtAreaInfoSpec *GetAdventureAreaInfo(uint64_t stageUid);
	static const GameData::ArtAreaInfoSpec *GetInstanceAreaInfo(uint64_t stageUid);

	Ref<Object> BgAnchor;

private:
	Ref<Object> _background;
	int _backgroundRound = 0;
};

} // namespace Tavro
