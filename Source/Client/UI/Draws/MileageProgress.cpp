/*
 * Shows a character's mileage for one kind of draw as a slider, with its reward marks placed along
 * it. Invalidate looks MileageType up in a table that gives the source of the marks, the counter
 * on the character and the text key. It then fills one milestone per mark, and makes further ones
 * from the prefab through CreateMilestone when the list is too short.
 */
#include "MileageProgress.h"

#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/Managers/ResourceManager.h"
#include "Client/UI/Rewards/RewardSlot.h"
#include "Client/UI/Screens/Fill.h"
#include "Engine/UI/Slider.h"
#include "Rules/Rewards.h"
#include "Utils/TavroLog.h"

using namespace Tavro::GameData;

namespace Tavro {

namespace UI {

DESCRIBE(Milestone, Component, RewardSlot, Check, Mileage)

void Milestone::Invalidate(uint64_t rewardItemUid, uint32_t milestone, bool alreadyGet)
{
	Fill(RewardSlot, rewardItemUid);
	SetNumber(Mileage, milestone);
	SetActive(Check, alreadyGet);
}

} // namespace UI

DESCRIBE(MileageProgress, Component, MilestoneRoot, Milestones, MileageText, MileageType, MilestonePath)

void MileageProgress::Invalidate()
{
	static constexpr struct Kind {
		Tavro::MileageType type;
		std::vector<Milestone> (*marks)();
		int32_t (DBCharacter::*count)() const;
		Key text;
	} KINDS[] = {
	    {MileageType::Equip, GetMilestones<EquipMileageSpec>, &DBCharacter::MileageEquip, "lang.blacksmith.gacha.mileage"},
	    {MileageType::Skill, GetMilestones<SkillMileageSpec>, &DBCharacter::MileageSkill, "lang.tower.gacha.mileage"},
	    {MileageType::BindingStone, GetMilestones<BindingStoneMileageInfoSpec>, &DBCharacter::MileageBindingStone,
	     "lang.binding.gacha.mileage"}};
	// A new kind needs only a row in KINDS; a type without one, None included, is logged and draws
	// nothing.
	const Kind *kind = std::ranges::find(KINDS, MileageType, &Kind::type);
	if(kind == std::end(KINDS))
		return TavroLog::LogError("unsupported type : {0}", MileageType);
	const std::vector<Milestone> marks = kind->marks();
	if(marks.empty())
		return;
	const auto character = UserManager::Instance()->CurrentCharacter();
	const int64_t count = character ? (*character.*kind->count)() : 0;
	for(size_t i = 0; i < marks.size(); ++i)
		CreateMilestone(i).If([&](UI::Milestone &milestone) {
			milestone.Invalidate(marks[i].RewardItemUid, marks[i].Count, count >= marks[i].Count);
			milestone.Owner().At = Vec2{marks[i].Position, .5f};
		});
	Owner().Get<Slider>().If([&](Slider &bar) {
		// The last mark sets the full end of the bar, so the marks have to come in rising order.
		// With marks at 10 and 30 and a count of 12, the first is checked and the bar stands at 12
		// of 30.
		bar.SetRange(0, float(marks.back().Count));
		bar.SetValue(float(count));
	});
	SetLang(MileageText, kind->text, count);
}

Ref<UI::Milestone> MileageProgress::CreateMilestone(size_t index)
{
	while(Milestones.size() <= index) {
		const Ref<Object> made = ResourceManager::Instance()->Instantiate(MilestonePath, false, MilestoneRoot);
		// A failed instantiation still adds a null entry. Without it the list would not grow and
		// the loop would not end; the caller's If skips the null.
		Milestones.push_back(made ? made->Get<UI::Milestone>() : nullptr);
	}
	return Milestones[index];
}

} // namespace Tavro
