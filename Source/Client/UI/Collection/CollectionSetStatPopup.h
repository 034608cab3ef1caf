#pragma once

#include "Client/UI/Popup/TavroPopup.h"

namespace Tavro {

class GradeTag;
class StatValueUI;
struct CollectionGroup;

/// The stat bonuses of one group: the sum of its members' bonuses, and that of the whole set.
class CollectionSetStatPopup : public TavroPopup {
public:
	void Describe(Description &d) override;

	using TavroPopup::Invalidate;
	void Invalidate(const CollectionGroup &group);
	void OnHide(const TavroType::FunctionNoParam &callback) override;

	Ref<StatValueUI> PartsStat, CollectionStat;
	Ref<GradeTag> CollectionGradeTag;
	Ref<TavroText> GuideText;
};

} // namespace Tavro
