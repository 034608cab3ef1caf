#include "GrowthRewardSection.h"

#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/UI/Packages/PurchaseFlow.h"
#include "Client/UI/Rewards/Gains.h"
#include "Client/UI/Screens/OwnRequest.h"
#include "Client/UI/Screens/Popups.h"
#include "Rules/Shops.h"
#include "Utils/Find.h"

#include <protocol.pb.h>

using namespace Tavro::GameData;

namespace Tavro {

DESCRIBE(GrowthRewardSection, RewardTrack, LevelCount)
DESCRIBE(LevelGrowthRewardElem, MissionRewardElem)

void GrowthRewardSection::OnEnable()
{
	UserManager::Instance()->OnCharacterUpdate.Add({WhileEnabled(), [this](const auto &) { FollowLevel(); }});
	FollowLevel();
}

/// The fight behind the shop goes on, while the player reads.
void GrowthRewardSection::FollowLevel()
{
	if(_growthSpecUid && UserManager::Instance()->CurrentCharacterLevel() > int64_t{Reached()})
		Draw(_growthSpecUid, std::nullopt);
}

void GrowthRewardSection::Draw(uint64_t packageUid, std::optional<int> lead)
{
	const auto *package = GameDataManager::GetData<ShopGrowthPackageInfoSpec>(packageUid);
	if(!package)
		return TavroLog::LogError("Invalid uid {0}", packageUid);
	_growthSpecUid = packageUid;
	const UserManager &user = *UserManager::Instance();
	const Record<DBPackageLevelGrowthInfo> taken = user.PackageLevelGrowthInfo;
	std::vector<TrackStep> steps;
	if(taken && user.CurrentCharacter())
		for(const ShopLevelGrowthPackageInfoSpec *row : GetRows(*package))
			steps.push_back({.Uid = row->Uid(),
			                 .Goal = row->Level(),
			                 .GeneralRewardUid = row->GeneralRewardItemUid(),
			                 .SpecialRewardUid = row->SpecialRewardItemUid(),
			                 .GeneralRewardReceived = Contains(taken->RewardUids(), row->Uid()),
			                 .SpecialRewardReceived = Contains(taken->SpecialRewardUids(), row->Uid())});
	const int level = std::max(user.CurrentCharacterLevel(), 0);
	ShowSteps(std::move(steps), uint32_t(level), user.HasPackage(package->Index()), lead);
	ShowOffer(taken ? PurchaseFlow::PriceText(*package) : std::nullopt);
	SetLang(LevelCount, "lang.expbar.level", level);
}

void GrowthRewardSection::Claim(const TrackStep &step, bool isSpecial)
{
	auto request = OwnRequest<Protocol::ReqCharacterLevelReward>();
	request.SetLevelRewardUid(step.Uid);
	request.SetIsSpecial(isSpecial);
	_claim.Send(request, [=, this](const Protocol::ResCharacterLevelReward &answer) {
		ShowClaimed(answer, !isSpecial, isSpecial);
		OnElemUpdated();
	});
}

void GrowthRewardSection::OnReceiveAll()
{
	auto request = OwnRequest<Protocol::ReqCharacterLevelReward>();
	request.SetRewardAll(true);
	request.SetRewardAllProductUid(_growthSpecUid);
	// Another package may be shown by the time of the answer.
	_claim.Send(request,
	            [this, general = _countReward, special = _countSpecialReward](const Protocol::ResCharacterLevelReward &answer) {
		            ShowClaimed(answer, general, special);
		            OnElemUpdated();
	            });
}

void GrowthRewardSection::OnPurchase()
{
	const auto *package = GameDataManager::GetData<ShopGrowthPackageInfoSpec>(_growthSpecUid);
	if(!package)
		return TavroLog::LogError("Fail to get spec for shop_growth_package.mission");
	PurchaseFlow::BuyGrowthPackage(*package, {this, [this] { OnElemUpdated(); }});
}

} // namespace Tavro
