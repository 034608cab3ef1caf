/*
 * Shows, hides, tints and fades groups of background objects picked by tag. A tag is resolved by
 * `GetParts`, and the group it finds then acts on its own objects. Each group remembers whether it
 * was last shown or hidden, and the closing fade reads that flag to pass over hidden groups.
 */
#include "DungeonBG.h"

#include "Client/UI/Screens/Fill.h"
#include "Engine/Rendering/Bodies.h"
#include "Engine/Time/Tween.h"
#include "Utils/Text.h"

#include <algorithm>

namespace Tavro {

DESCRIBE(DungeonBGParts, Component, PartTag, PartColor, PartObjects)
DESCRIBE(DungeonBG, Component, DungeonBgName, CloseRangeViewObjects, DungeonBGParts, OnFinishPartsNames, ShowAllParts, ShowPart,
         HidePart, SetVisibleCloseRangeViewObjects, OnFinish)

static void Activate(const std::vector<Ref<Object>> &objects, bool active)
{
	for(const Ref<Object> &object : objects)
		SetActive(object, active);
}

template <class F> static void ForPictures(const std::vector<Ref<Object>> &objects, F paint)
{
	for(const Ref<Object> &object : objects)
		if(object)
			for(const Ref<PictureBody> &picture : object->AllBelow<PictureBody>(true))
				paint(picture->Color);
}

void DungeonBGParts::SetVisible(bool visible)
{
	_visible = visible;
	Activate(PartObjects, visible);
}

void DungeonBGParts::Paint(Color color)
{
	ForPictures(PartObjects, [=](Color &picture) { picture = color; });
}

void DungeonBGParts::SetOverlayColor(Color overlayColor)
{
	const Color white{255, 255, 255};
	// White on either side counts as no tint, so the other colour is used unmixed. Otherwise (200,
	// 100, 0) under an overlay of (100, 100, 100) gives about (150, 100, 50).
	Paint(PartColor == white ? overlayColor : overlayColor == white ? PartColor : overlayColor.Mix(PartColor, .5f));
}

void DungeonBGParts::SetOverlayAlpha(float alpha)
{
	// The clamp keeps the product within a byte; .5 gives 127, as the fraction is cut off.
	ForPictures(PartObjects, [=](Color &picture) { picture.a = uint8_t(255 * std::clamp(alpha, 0.f, 1.f)); });
}

void DungeonBG::Init(const std::string &bgName, bool showCloseRangeViewObjects)
{
	DungeonBgName = bgName;
	SetVisibleCloseRangeViewObjects(showCloseRangeViewObjects);
}

void DungeonBG::SetVisibleCloseRangeViewObjects(bool visible)
{
	Activate(CloseRangeViewObjects, visible);
}

void DungeonBG::SetParts(const std::vector<std::string> &partNameList)
{
	// Hiding comes first, or parts shown earlier would stay; an empty list leaves all hidden.
	ShowAllParts(false);
	for(const std::string &tag : partNameList)
		ShowParts(tag, true);
}

void DungeonBG::ShowAllParts(bool visible)
{
	for(const auto &part : DungeonBGParts)
		part.If([=](Tavro::DungeonBGParts &present) { present.SetVisible(visible); });
}

void DungeonBG::ShowParts(const std::string &partsTag, bool visible)
{
	GetParts(partsTag).If([=](Tavro::DungeonBGParts &part) { part.SetVisible(visible); });
}

Ref<DungeonBGParts> DungeonBG::GetParts(const std::string &partsTag) const
{
	// A blank tag finds nothing, not even a part whose own tag is blank. Where several parts
	// match, the first in the list wins.
	if(const std::string_view wanted = Trimmed(partsTag); !wanted.empty())
		for(const auto &part : DungeonBGParts)
			if(part && std::ranges::equal(Trimmed(part->PartTag), wanted, {}, ToUpper, ToUpper))
				return part;
	return {};
}

Ref<Object> DungeonBG::GetPartObject(const std::string &partsTag) const
{
	const auto part = GetParts(partsTag);
	return part ? part->GetFirstPartObject() : nullptr;
}

void DungeonBG::OnFinish()
{
	if(std::ranges::none_of(OnFinishPartsNames, [this](const std::string &tag) {
		   const auto part = GetParts(tag);
		   return part && part->IsVisible();
	   }))
		return;
	// A repeated call drops the fade under way and starts again from full alpha.
	Tween::Cancel(Owner());
	Tween::Value(Owner(), 1, 0, 1, [this](float alpha) { OnFinishUpdate(alpha); }).SetDelay(.2f);
}

void DungeonBG::OnFinishUpdate(float alpha)
{
	// Visibility is checked at each step, so a part hidden during the fade is left alone from then
	// on.
	for(const std::string &tag : OnFinishPartsNames)
		if(const auto part = GetParts(tag); part && part->IsVisible())
			part->SetOverlayAlpha(alpha);
}

} // namespace Tavro
