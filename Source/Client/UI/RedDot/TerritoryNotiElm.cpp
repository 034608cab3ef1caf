/*
 * Holds a marker at the left or right edge of the screen while the facility it hangs under is out
 * of view. Each fixed step clamps the facility's position to the screen and shows the marker only
 * if that moved it.
 */
#include "TerritoryNotiElm.h"

#include "Client/UI/Territory/FacilityInfo.h"

namespace Tavro {

DESCRIBE(TerritoryNotiElm, Component, Emblem, Frame, RedDot, Lowest)

void TerritoryNotiElm::OnFixedStep()
{
	Ref<Object> facility = Owner().Parent();
	if(!facility)
		return;
	Vec3 at = facility->Position();
	// Half the marker's width keeps it wholly on screen. With a width of 100 and a screen of 1000
	// the range is 50 to 950, so a facility at -30 pins the marker at 50.
	const float half = Owner().Size().x / 2, pinned = std::clamp(at.x, half, Layout::Screen.w - half);
	// An exact comparison is enough, as clamp returns a value within the range unchanged.
	Show(pinned != at.x);
	if(pinned != at.x)
		Owner().SetPosition({pinned, std::max(at.y, Lowest), at.z});
}

void TerritoryNotiElm::SetIcon(const std::string &shortcut)
{
	// An unknown name leaves the present emblem as it is.
	if(const FacilityInfo *facility = FacilityInfo::Find(shortcut))
		Emblem.If([=](TavroImage &emblem) { emblem.SetIcon(facility->Emblem); });
}

void TerritoryNotiElm::Show(bool show)
{
	Emblem.If([=](TavroImage &image) { image.Show(show); });
	for(const Ref<Image> &image : {Frame, RedDot})
		image.If([=](Image &present) { present.SetEnabled(show); });
}

} // namespace Tavro
