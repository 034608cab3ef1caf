#pragma once

#include "Client/Game/User/Records.h"
#include "Client/UI/Screens/Errand.h"
#include "Client/UI/Widgets/Images/TavroImage.h"
#include "Client/UI/Widgets/Text/TavroText.h"

namespace Tavro {

namespace Protocol {
class ResMysteryReward;
}
class GradeTag;
class RiftStoneSlot;
class TavroButton;
class TavroShortCut;

/// What was in a box, for a moment above its place. Of several things it shows the first.
class MysteryBoxReward : public Component {
public:
	void Describe(Description &d) override;

	void Invalidate(const Protocol::ResMysteryReward &reward);
	void Ready();
	/// Destroys the reward's object.
	void Fadeout() { Owner().Destroy(); }

	Ref<TavroImage> Icon;
	Ref<RiftStoneSlot> RiftSlot;
	Ref<GradeTag> Grade;
	Ref<TavroText> Quantity;

private:
	/// Shows the first reward, and returns its amount; 0 when there is none.
	int64_t ShowFirst(const Protocol::ResMysteryReward &reward);
};

/// A box that lies on the map until the player picks it up.
class MysteryBox : public Component {
public:
	void Describe(Description &d) override;
	void OnEnable() override;

	void Invalidate(const Record<DBMysteryBox> &box);
	void ShowTouchGuide();
	void OnClick();
	const Record<DBMysteryBox> &Box() const { return _mysteryBox; }

	Ref<Object> TouchGuide;
	Ref<MysteryBoxReward> RewardPrefab;
	Ref<TavroButton> TouchButton;
	Ref<TavroShortCut> ShortCut;

private:
	void OnReward(const Protocol::ResMysteryReward &answer);

	Record<DBMysteryBox> _mysteryBox;
	Errand _opening;
};

} // namespace Tavro
