#pragma once

#include <string_view>

namespace Tavro {

/// A building of the territory, by the tag of its short-cut. The tags are older than the buildings: "skilllab" is the tower,
/// and "trainingcamp" the place where skills are worked on.
struct FacilityInfo {
	std::string_view Tag;
	const char *Emblem;
	/// The key of the message shown while it is locked.
	const char *BlockNotice;

	/// Null for an unknown tag.
	static const FacilityInfo *Find(std::string_view tag)
	{
		static constexpr FacilityInfo all[] = {
		    {"refinery", "icon_trrMenu01", "lang.refinery.desc.button.block"},
		    {"blacksmith", "icon_trrMenu02", "lang.blacksmith.desc.button.block"},
		    {"skilllab", "icon_trrMenu03", "lang.ancient.knowledge.tower.desc.button.block"},
		    {"trainingcamp", "icon_trrMenu04", "lang.skilllab.desc.button.block"},
		    {"shop", "icon_trrMenu05", "lang.shop.desc.button.block"},
		    {"inn", "icon_trrMenu06", "lang.adventure.union.desc.button.block"},
		    {"warehouse", "icon_trrMenu07", "lang.warehouse.desc.button.block"},
		    {"archeology", "icon_trrMenu08", "lang.archeologylab.desc.button.block"},
		    {"hallofbinding", "icon_trrMenu10", "lang.hallofbinding.desc.button.block"},
		};
		for(const FacilityInfo &facility : all)
			if(facility.Tag == tag)
				return &facility;
		return nullptr;
	}
};

} // namespace Tavro
