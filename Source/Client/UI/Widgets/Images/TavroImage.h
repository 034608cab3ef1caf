#pragma once

#include "Client/UI/Widgets/Images/SpriteAtlasInfo.h"
#include "Engine/UI/Image.h"

namespace Tavro {

class ObjectId;
namespace GameData {
enum CurrencyType : int;
}

/// An image that screens fill by name. Without a picture it hides, and keeps its place.
class TavroImage : public Image {
public:
	void Describe(Description &d) override;

	void Show(bool show) { SetEnabled(show); }
	void Show() { Show(true); }
	void Hide() { Show(false); }
	void SetActiveObject(bool active) { Owner().SetActive(active); }

	void SetSprite(TavroSpriteAtlasType type, const std::string &name);
	/// The tint stays for the pictures that follow, until another one is given.
	void SetSprite(TavroSpriteAtlasType type, const std::string &name, Tavro::Color color);
	void SetSprite(const SpriteAtlasInfo &info) { SetSprite(info.AtlasType, info.SpriteName, info.Color); }
	void SetCommonSprite(const std::string &name) { SetSprite(TavroSpriteAtlasType::Common, name); }
	/// Finds the atlas by how the name begins.
	void SetIcon(const std::string &name);
	/// Only gold and gems have a picture of their own.
	void SetCurrency(GameData::CurrencyType currency);
	void SetPortrait(const std::string &name) { SetSprite(TavroSpriteAtlasType::Portrait, name); }

	/// False, and nothing changes, when the running fight has no such unit.
	bool SetPortraitWithUnitId(const ObjectId &unitId);

	/// The atlas of the sprite that arrived last.
	TavroSpriteAtlasType AtlasType = TavroSpriteAtlasType::Undefined;

private:
	void OnSetSprite(TavroSpriteAtlasType type, const std::string &name, const Tavro::Sprite &sprite);

	Tavro::Color _reservedColor{0, 0, 0, 0};
	/// Counts the requests: only the answer to the latest one is shown.
	unsigned _request = 0;
};

} // namespace Tavro
