#include "TerritoryNotiElm.h"

namespace Tavro {

DESCRIBE(TerritoryNotiElm, Component, Emblem, Frame, RedDot)

void TerritoryNotiElm::OnFixedStep()
{
	Ref<Object> facility = Owner().Parent();
	if(!facility)
		return;
	Vec3 at = facility->Position();
	const float half = Owner().Size().x / 2, pinned = std::clamp(at.x, half, Layout::Screen.w - half);
	Show(pinned != at.x);
	if(pinned != at.x)
		Owner().SetPosition({pinned, at.y, at.z});
}

void TerritoryNotiElm::SetIcon(const std::string &shortcut)
{
	constexpr std::pair<std::string_view, const char *> icons[] = {{"refinery", "icon_trrMenu01"}, {"blacksmith", "icon_trrMenu02"},
	    {"skilllab", "icon_trrMenu03"}, {"trainingcamp", "icon_trrMenu04"}, {"shop", "icon_trrMenu05"}, {"inn", "icon_trrMenu06"},
	    {"warehouse", "icon_trrMenu07"}, {"archeology", "icon_trrMenu08"}, {"hallofbinding", "icon_trrMenu10"}};
	for(const auto &[name, icon] : icons)
		if(name == shortcut)
			Emblem.If([icon = icon](TavroImage &emblem) { emblem.SetIcon(icon); });
}

void TerritoryNotiElm::Show(bool show)
{
	Emblem.If([=](TavroImage &image) { image.Show(show); });
	for(const Ref<Image> &image : {Frame, RedDot})
		image.If([=](Image &present) { present.SetEnabled(show); });
}

} // namespace Tavro
