#pragma once

#include "Engine/Objects/Object.h"

namespace Tavro {

/// A tagged group of background objects: the snow on all roofs, the lamps of a street.
class DungeonBGParts : public Component {
public:
	void Describe(Description &d) override;

	std::string PartTag;
	/// White means no tint of its own.
	Color PartColor{255, 255, 255};
	std::vector<Ref<Object>> PartObjects;

	bool IsVisible() const { return _visible; }
	void SetVisible(bool visible);
	void SetColor() { Paint(PartColor); }
	/// Mixes this colour with the part's own, half and half.
	void SetOverlayColor(Color overlayColor);
	void SetOverlayAlpha(float alpha);
	Ref<Object> GetFirstPartObject() const { return PartObjects.empty() ? nullptr : PartObjects[0]; }

private:
	void Paint(Color color);

	bool _visible = true;
};

/// Lets clips and events of a background show and hide its parts by their tags; blanks and case are ignored.
class DungeonBG : public Component {
public:
	void Describe(Description &d) override;

	std::string DungeonBgName;
	std::vector<Ref<Object>> CloseRangeViewObjects;
	std::vector<Ref<Tavro::DungeonBGParts>> DungeonBGParts;
	/// The tags of the parts that `OnFinish` fades out.
	std::vector<std::string> OnFinishPartsNames;

	void Init(const std::string &bgName, bool showCloseRangeViewObjects);
	void SetVisibleCloseRangeViewObjects(bool visible);
	/// Shows only these parts.
	void SetParts(const std::vector<std::string> &partNameList);
	void ShowAllParts(bool visible);
	void ShowParts(const std::string &partsTag, bool visible);
	void ShowPart(std::string partsTag) { ShowParts(partsTag, true); }
	void HidePart(std::string partsTag) { ShowParts(partsTag, false); }
	Ref<Tavro::DungeonBGParts> GetParts(const std::string &partsTag) const;
	Ref<Object> GetPartObject(const std::string &partsTag) const;
	void OnFinish();

private:
	void OnFinishUpdate(float alpha);
};

} // namespace Tavro
