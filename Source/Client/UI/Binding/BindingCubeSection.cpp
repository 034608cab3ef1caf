#include "BindingCubeSection.h"

#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/UI/Binding/BindingStoneDetailPopup.h"
#include "Client/UI/Binding/BindingStoneTotalStatPopup.h"
#include "Client/UI/Currency/CurrencyButton.h"
#include "Client/UI/Grids/BindingStoneGridView.h"
#include "Client/UI/Rewards/ItemAcquirementPopup.h"
#include "Client/UI/Rewards/RewardSlot.h"
#include "Client/UI/Screens/OwnRequest.h"
#include "Client/UI/Screens/Popups.h"
#include "Client/UI/TopBar/GlobalTopInfoBar.h"
#include "Engine/Animation/ClipPlayer.h"
#include "Engine/UI/CanvasGroup.h"
#include "Engine/UI/Slider.h"

#include <protocol.pb.h>

namespace Tavro {

DESCRIBE(BindingCubeSection, Component, DominationValue, DominationProgress, DominationMileage, DominationReward,
         DominationRewardEffect, WarningMessage, GridView, UpgradeAll, LevelUpAnimation, OnInfo, OnAllEffects)

void BindingCubeSection::OnEnable()
{
	_around.ShowCurrency(GnbCurrencyType::HallOfBindingBox);
}

void BindingCubeSection::OnDisable()
{
	_around.Restore();
	for(const Entry &entry : _list)
		entry->DeleteNew();
}

void BindingCubeSection::Invalidate()
{
	RecordList<DBBindingStone> stones = UserManager::Instance()->BindingStones;
	std::ranges::stable_sort(stones, [](const auto &a, const auto &b) { return ComesBefore(*a, *b); });
	const BindingStoneData::OnPick onPick{this, [this](const Entry &data) { OnClickItem(data); }};
	_list.clear();
	for(const Record<DBBindingStone> &stone : stones)
		_list.push_back(std::make_shared<BindingStoneData>(int(_list.size()), stone, onPick));
	GridView.If([this](BindingStoneGridView &grid) {
		grid.ClearSelection();
		grid.UpdateContents(_list);
		grid.ScrollToTop();
	});
	SetActive(WarningMessage, _list.empty());
	InvalidateTotals();
}

void BindingCubeSection::InvalidateTotals()
{
	const int64_t former = std::exchange(_dominationValue, 0);
	int64_t gold = 0;
	for(const Entry &entry : _list) {
		_dominationValue += entry->Domination();
		gold += entry->Upgradable ? entry->GoldCount() : 0;
	}
	if(LevelUpAnimation && former > 0 && _dominationValue > former)
		LevelUpAnimation->Play();
	SetNumber(DominationValue, _dominationValue);
	SetActive(UpgradeAll, std::ranges::any_of(_list, &BindingStoneData::Upgradable));
	UpgradeAll.If([&](CurrencyButton &button) {
		button.SetGold(Lang("lang.binding.levelup.all"), gold);
		button.SetCallback({this, [this](bool yes) { OnLevelUpAll(yes); }});
	});
	InvalidateDomination();
}

void BindingCubeSection::InvalidateDomination()
{
	const UserManager &user = *UserManager::Instance();
	if(!user.CurrentCharacter())
		return;
	const Domination domination = GetDomination(user.BindingStones, *user.CurrentCharacter());
	DominationMileage.If(
	    [&](Slider &bar) { bar.SetValue(domination.Needed > 0 ? float(domination.Progress) / float(domination.Needed) : 0); });
	SetText(DominationProgress, TavroString::Format("{0}/{1}", domination.Progress, domination.Needed));

	const uint64_t rewardUid = GameDataManager::GetConfigUid("config.binding_stone.domination.rewardUid", 0);
	SetActive(DominationReward, rewardUid);
	SetActive(DominationRewardEffect, rewardUid && domination.HasReward());
	if(!rewardUid || !DominationReward)
		return;
	DominationReward->Invalidate(rewardUid);
	DominationReward->ShowRedDot(domination.HasReward());
	DominationReward->SetCallback(domination.HasReward() ? Callback<>(this, [this] { OnDominationReward(); }) : nullptr);
}

void BindingCubeSection::OnDominationReward()
{
	_errand.Send(OwnRequest<Protocol::ReqBindingstoneReward>(), [this](const Protocol::ResBindingstoneReward &answer) {
		PopUp<ItemAcquirementPopup>(Gains(answer));
		if(answer.BindingStones().empty())
			InvalidateTotals();
		else
			Invalidate();
	});
}

void BindingCubeSection::OnLevelUpAll(bool yes)
{
	if(!yes)
		return;
	auto request = OwnRequest<Protocol::ReqBindingstonePromote>();
	for(const Entry &entry : _list)
		if(entry->Upgradable)
			request.AddBindingStoneUids(entry->Uid());
	_errand.Send(request, [this](const auto &) {
		Toast("lang.toast.bindingstone.levelup.all");
		Invalidate();
		// "All effects" widens over the place of the button.
		UpgradeAll.If([](CurrencyButton &button) { button.Owner().Parent().If(CanvasGroup::AwaitSight); });
	});
}

void BindingCubeSection::OnClickItem(const Entry &data)
{
	PopUp<BindingStoneDetailPopup>(data,
	                               BindingStoneData::OnPick(this, [this](const Entry &raised) { DetailPopupCallback(raised); }));
}

void BindingCubeSection::DetailPopupCallback(const Entry &data)
{
	data->UpdateData(UserManager::Instance()->GetBindingStone(data->DbId));
	GridView.If([](BindingStoneGridView &grid) { grid.Refresh(); });
	InvalidateTotals();
}

void BindingCubeSection::OnInfo()
{
	ShowHelp("lang.binding_cube.desc.info");
}

void BindingCubeSection::OnAllEffects()
{
	PopUp<BindingStoneTotalStatPopup>();
}

} // namespace Tavro
