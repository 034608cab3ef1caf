#pragma once

#include "Engine/Objects/Object.h"
#include "Utils/EnumNames.h"

namespace Tavro {

class RewardSlot;
class TavroImage;
class TavroText;

NAMED_ENUM(MileageType, None = 0, Equip = 1, Skill = 2, BindingStone = 3)

/// A namespace of its own, because Rules has a `Milestone` too.
namespace UI {

/// A mileage reward for a number of draws.
class Milestone : public Component {
public:
	void Describe(Description &d) override;
	void Invalidate(uint64_t rewardItemUid, uint32_t milestone, bool alreadyGet);

	Ref<Tavro::RewardSlot> RewardSlot;
	Ref<TavroImage> Check;
	Ref<TavroText> Mileage;
};

} // namespace UI

/// A bar that fills with every draw of one kind, and the rewards along it. A slider on its object is the bar.
class MileageProgress : public Component {
public:
	void Describe(Description &d) override;
	void Invalidate();

	Ref<Object> MilestoneRoot;
	/// More are made when the data has more.
	std::vector<Ref<UI::Milestone>> Milestones;
	Ref<TavroText> MileageText;
	Tavro::MileageType MileageType = Tavro::MileageType::None;
	std::string MilestonePath = "UI/Common/Milestone";

private:
	Ref<UI::Milestone> CreateMilestone(size_t index);
};

} // namespace Tavro
