#pragma once

#include "Client/UI/Popup/TavroPopup.h"

namespace Tavro {

class StatValueUI;

/// What all collections of one type give, stat by stat.
class CollectionTotalStatPopup : public TavroPopup {
public:
	void Describe(Description &d) override;

	using TavroPopup::Invalidate;
	void Invalidate(const std::string &collectionType);
	void OnHide(const TavroType::FunctionNoParam &callback) override;

	/// In the order of the stats.
	std::vector<Ref<StatValueUI>> CollectionStats;
};

} // namespace Tavro
