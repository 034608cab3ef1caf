#include "MysteryBox.h"

#include "Client/UI/Screens/Fill.h"
#include "Client/UI/Screens/OwnRequest.h"
#include "Client/UI/ShortCut/TavroShortCut.h"
#include "Client/UI/Slots/RiftStoneSlot.h"
#include "Client/UI/Widgets/Buttons/TavroButton.h"
#include "Client/UI/Widgets/Text/GradeTag.h"
#include "GameDataManager/Tables/GameDataManager.h"

#include <protocol.pb.h>

using namespace Tavro::Protocol;

namespace Tavro {

DESCRIBE(MysteryBoxReward, Component, Icon, RiftSlot, Grade, Quantity)
DESCRIBE(MysteryBox, Component, TouchGuide, RewardPrefab, TouchButton, OnClick)

void MysteryBoxReward::Invalidate(const ResMysteryReward &reward)
{
	Ready();
	const int64_t amount = ShowFirst(reward);
	if(!amount)
		return Fadeout();
	SetText(Quantity, "+" + std::to_string(amount));
	InvokeAfter(&MysteryBoxReward::Fadeout, 1.2f);
}

void MysteryBoxReward::Ready()
{
	Owner().SetActive(true);
	SetActive(Icon, true);
	SetActive(Grade, false);
	SetActive(RiftSlot, false);
}

int64_t MysteryBoxReward::ShowFirst(const ResMysteryReward &reward)
{
	const ResourceChanges &money = reward.ResourceChange();
	const std::pair<const ValueChange &, const char *> amounts[] = {
	    {money.Gold(), "icon_rewardGold"},       {money.BlueGem(), "icon_rewardBlueGem"},
	    {money.RedGem(), "icon_rewardRedGem"},   {money.AncientCoin(), "icon_ancientCoin"},
	    {money.Mithril(), "icon_rewardMythril"}, {money.SoulStone(), "icon_rewardSoulstone"}};
	for(const auto &[change, icon] : amounts)
		if(change.Delta() > 0) {
			SetIcon(Icon, icon);
			return change.Delta();
		}
	for(const DBItem &item : reward.Items())
		if(const auto *spec = GameDataManager::GetData<GameData::ItemSpec>(item.Uid()); spec && item.CountDelta() > 0) {
			SetIcon(Icon, spec->IconName());
			return item.CountDelta();
		}
	for(const DBRiftStone &stone : reward.RiftStones())
		if(const auto *spec = GameDataManager::GetData<GameData::RiftStoneInfoSpec>(stone.Uid());
		   spec && stone.CountDelta() > 0) {
			SetActive(Icon, false);
			Fill(Grade, spec->riftgrade());
			SetActive(RiftSlot, true);
			Fill(RiftSlot, stone.Uid(), stone.Count());
			return stone.CountDelta();
		}
	return 0;
}

void MysteryBox::OnEnable()
{
	// The hint is for one visit to the map.
	SetActive(TouchGuide, false);
}

void MysteryBox::Invalidate(const Record<DBMysteryBox> &box)
{
	_mysteryBox = box;
	if(!box || !(ShortCut = Owner().Get<TavroShortCut>()))
		return;
	ShortCut->ShortcutTag = "mystery_box" + std::to_string(box->Index());
	ShortCut->Refresh();
}

void MysteryBox::ShowTouchGuide()
{
	SetActive(TouchGuide, true);
}

void MysteryBox::OnClick()
{
	if(!_mysteryBox)
		return;
	SetActive(TouchGuide, false);
	SetInteractable(TouchButton, false);
	auto request = OwnRequest<ReqMysteryReward>();
	request.SetMysteryBoxId(_mysteryBox->Dbid());
	_opening.Send(
	    request, [this](const ResMysteryReward &answer) { OnReward(answer); }, [this] { SetInteractable(TouchButton, true); });
}

void MysteryBox::OnReward(const ResMysteryReward &answer)
{
	// Beside the box, so that it outlives it.
	if(RewardPrefab)
		Clone(RewardPrefab, Owner().Parent().Get())->Invalidate(answer);
	Owner().SetActive(false);
}

} // namespace Tavro
