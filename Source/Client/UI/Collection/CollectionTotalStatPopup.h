#pragma once

#include "Client/UI/Popup/TavroPopup.h"

namespace Tavro {

class StatValueUI;

/// The summed bonuses of all collections of one type, per stat.
class CollectionTotalStatPopup : public TavroPopup {
public:
	void Describe(Description &d) override;

	using TavroPopup::Invalidate;
	void Invalidate(const std::string &collectionType);
	void OnHide(const TavroType::FunctionNoParam &callback) override;

	/// One row per stat, in the order of `StatType`.
	std::vector<Ref<StatValueUI>> CollectionStats;
};

} // namespace Tavro
