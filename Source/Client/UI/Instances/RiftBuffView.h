#pragma once

#include "Client/UI/Combat/UnitContinuousGroup.h"
#include "Client/UI/Widgets/TavroView.h"

namespace Tavro {

/// The party buffs of the members who have entered the rift.
class RiftBuffView : public TavroView {
public:
	void Describe(Description &d) override;

	/// Empties it.
	void Invalidate() override;
	/// What is shown once stays.
	void SetBuffList(const std::vector<uint64_t> &buffs);
	void OnClickContinuous(int index);

	std::vector<Ref<UnitContinuous>> RiftBuffs;

private:
	std::vector<uint64_t> _currentBuffList;
};

} // namespace Tavro
