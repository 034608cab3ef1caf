#include "MissionRewardSection.h"

#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/UI/Packages/PurchaseFlow.h"
#include "Client/UI/Rewards/Gains.h"
#include "Client/UI/Screens/OwnRequest.h"
#include "Client/UI/Screens/Popups.h"
#include "HttpConnection/AppVersionInfo.h"
#include "Rules/Missions.h"
#include "Utils/Find.h"

#include <protocol.pb.h>

using namespace Tavro::GameData;

namespace Tavro {

DESCRIBE(MissionRewardSection, RewardTrack, MedalCount, ExpireInformation)

static const ShopGrowthPackageInfoSpec *Pass()
{
	return GameDataManager::GetData<ShopGrowthPackageInfoSpec>("shop_growth_package.mission");
}

static std::string GetSeasonText(const DBMissionReward &season)
{
	const uint64_t now = TavroTime::UtcNowULong();
	if(now < season.StartTimestamp())
		return Lang("lang.mission.not_yet");
	if(now > season.EndTimestamp())
		return Lang("lang.mission.end");
	return Lang("lang.mission.desc.refresh.time", TextDataManager::SimpleLeftTime(season.EndTimestamp()));
}

void MissionRewardSection::OnEnable()
{
	UserManager::Instance()->OnMissionUpdate.Add({WhileEnabled(), [this](const auto &) { OnMissionUpdate(); }});
	OnMissionUpdate();
}

/// A new season may begin while the track is open.
void MissionRewardSection::OnMissionUpdate()
{
	const Record<DBMissionReward> season = UserManager::Instance()->MissionReward;
	if(_callback && season && season->Dbid() != _season)
		OnElemUpdated();
}

void MissionRewardSection::Invalidate(Callback<> callback)
{
	_callback = std::move(callback);
	Draw();
}

void MissionRewardSection::Draw()
{
	UserManager &user = *UserManager::Instance();
	const Record<DBMissionReward> season = user.MissionReward;
	const uint32_t medals = season ? season->MedalCount() : 0;
	_season = season ? season->Dbid() : "";
	std::vector<TrackStep> steps;
	if(const auto *schedule = season ? GameDataManager::GetData<MissionScheduleInfoSpec>(season->ScheduleUid()) : nullptr)
		for(const MissionRewardInfoSpec *step : GetMedalTrack(*schedule))
			steps.push_back({.Uid = step->Uid(),
			                 .Goal = step->RequireMedalCount(),
			                 .GeneralRewardUid = step->GeneralRewardItemUid(),
			                 .SpecialRewardUid = step->SpecialRewardItemUid(),
			                 .GeneralRewardReceived = Contains(season->RewardUids(), step->Uid()),
			                 .SpecialRewardReceived = Contains(season->RewardSpecialUids(), step->Uid())});
	ShowSteps(std::move(steps), medals, user.UpdateSpecialMissionAvailable(), 1);
	// Unlike a growth package, the pass is offered also when its price is unknown.
	const std::string price = Pass() ? PurchaseFlow::PriceText(*Pass()).value_or("") : "";
	ShowOffer(AppVersionInfo::GetMode() != ServerMode::Xarn ? std::optional(price) : std::nullopt);
	SetText(MedalCount, medals ? TavroString::NumberFormat(medals) : "0");
	SetText(ExpireInformation, season ? GetSeasonText(*season) : "");
}

void MissionRewardSection::OnElemUpdated()
{
	Draw();
	_callback();
}

void MissionRewardSection::Claim(const TrackStep &step, bool isSpecial)
{
	const auto *reward = GameDataManager::GetData<RewardItemInfoSpec>(isSpecial ? step.SpecialRewardUid : step.GeneralRewardUid);
	const bool isMithril = reward && reward->RewardType() == Reward_Mithril && reward->RewardValue();
	auto request = OwnRequest<Protocol::ReqMissionMedalReward>();
	request.SetMedalRewardUid(step.Uid);
	request.SetIsSpecial(isSpecial);
	_claim.Send(request, [=, this, season = _season](const Protocol::ResMissionMedalReward &answer) {
		OnClaimed(season, answer, !isSpecial, isSpecial);
		if(isMithril)
			UserManager::Instance()->SendAnalyticEvent(AnalyticEvent::MithrilComplete);
	});
}

void MissionRewardSection::OnReceiveAll()
{
	auto request = OwnRequest<Protocol::ReqMissionMedalReward>();
	request.SetRewardAll(true);
	_claim.Send(request, [this, season = _season](const Protocol::ResMissionMedalReward &answer) {
		OnClaimed(season, answer, _countReward, _countSpecialReward);
	});
}

void MissionRewardSection::OnClaimed(const std::string &season, const Gains &gains, bool hasGeneral, bool hasSpecial)
{
	// A season that was over when the claim arrived gives nothing.
	if(const auto current = UserManager::Instance()->MissionReward; current && current->Dbid() == season)
		ShowClaimed(gains, hasGeneral, hasSpecial);
	OnElemUpdated();
}

void MissionRewardSection::OnPurchase()
{
	if(!Pass())
		return TavroLog::LogError("Fail to get spec for shop_growth_package.mission");
	PurchaseFlow::BuyMissionPass(*Pass(), {this, [this] { OnElemUpdated(); }});
}

} // namespace Tavro
