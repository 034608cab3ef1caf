#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/Managers/UIManager.h"
#include "Client/SceneManagement/TavroSceneManager.h"
#include "HttpConnection/NetworkManager.h"

// What screens ask the game server for. The records of an answer are applied before its callback comes.

using namespace Tavro::Protocol;

namespace Tavro {

namespace {

using Text = std::string_view;
template <class T> using OnAnswer = Reply<T>;

/// Sends a request for a character, with what `fill` puts into it.
template <class Request, class F>
void Ask(Text characterId, OnAnswer<typename Request::Answer> callback, F fill, RequestOptions options = {})
{
	Request request;
	request.SetCharacterId(characterId);
	fill(request);
	NetworkManager::Instance().SendRequest(request, std::move(callback), std::move(options));
}

/// Passes the answer on, then shows a toast.
template <class T> OnAnswer<T> ThenSay(Text toastKey, OnAnswer<T> callback)
{
	const auto kept = std::make_shared<OnAnswer<T>>(std::move(callback));
	const auto say = [kept = kept.get(), toastKey](const T &answer) {
		(*kept)(answer);
		UIManager::Instance()->ShowToastPopupWithLangKey(toastKey);
	};
	return {Callback<const T &>(kept, say), kept->OnEnded};
}

} // namespace

void UserManager::AdventureStageFinish(Text characterId, uint64_t stageUid, OnAnswer<ResAdventureStageFinish> callback)
{
	// It comes while the player is anywhere, and no screen waits for it.
	Ask<ReqAdventureStageFinish>(characterId, std::move(callback), [=](auto &request) { request.SetStageUid(stageUid); },
	                             {.WithoutBlock = true});
}

void UserManager::AdventureChallengeStart(Text characterId, uint64_t stageUid, OnAnswer<ResAdventureChallengeStart> callback,
                                          Callback<bool> ended)
{
	Ask<ReqAdventureChallengeStart>(characterId, std::move(callback), [=](auto &request) { request.SetStageUid(stageUid); },
	                                {.OnEnded = std::move(ended)});
}

void UserManager::AdventureChallengeFinish(Text characterId, uint64_t stageUid, OnAnswer<ResAdventureChallengeFinish> callback)
{
	// Who watches the fight waits for its result; a member who is elsewhere must not lose the button that he is holding.
	const bool isWatching = TavroSceneManager::Instance().CurrentSceneType == SceneType::Combat;
	Ask<ReqAdventureChallengeFinish>(characterId, std::move(callback), [=](auto &request) { request.SetStageUid(stageUid); },
	                                 {.WithoutBlock = !isWatching});
}

void UserManager::InstanceFinish(Text characterId, Text instanceProcessId, OnAnswer<ResInstanceFinish> callback)
{
	Ask<ReqInstanceFinish>(characterId, std::move(callback),
	                       [=](auto &request) { request.SetInstanceProcessId(instanceProcessId); });
}

void UserManager::InstanceStop(Text characterId, Text instanceProcessId, OnAnswer<ResInstanceStop> callback)
{
	Ask<ReqInstanceStop>(characterId, std::move(callback),
	                     [=](auto &request) { request.SetInstanceProcessId(instanceProcessId); });
}

void UserManager::InstanceWorldBossStart(Text characterId, Text instanceSettingId, OnAnswer<ResInstanceWorldBossStart> callback,
                                         OnError errorCallback)
{
	Ask<ReqInstanceWorldBossStart>(characterId, std::move(callback),
	                               [=](auto &request) { request.SetInstanceSettingId(instanceSettingId); },
	                               {.OnError = std::move(errorCallback)});
}

void UserManager::InstanceWorldBossFinish(Text characterId, Text instanceProcessId, OnAnswer<ResInstanceWorldBossFinish> callback)
{
	Ask<ReqInstanceWorldBossFinish>(characterId, std::move(callback),
	                                [=](auto &request) { request.SetInstanceProcessId(instanceProcessId); });
}

void UserManager::InstanceWorldBossStop(Text characterId, Text instanceProcessId, OnAnswer<ResInstanceWorldBossStop> callback)
{
	Ask<ReqInstanceWorldBossStop>(characterId, std::move(callback),
	                              [=](auto &request) { request.SetInstanceProcessId(instanceProcessId); });
}

void UserManager::InstanceRiftStart(Text characterId, Text instanceSettingId, OnAnswer<ResInstanceRiftStart> callback,
                                    OnError errorCallback)
{
	Ask<ReqInstanceRiftStart>(characterId, std::move(callback),
	                          [=](auto &request) { request.SetInstanceSettingId(instanceSettingId); },
	                          {.OnError = std::move(errorCallback)});
}

void UserManager::InstanceRiftFinish(Text characterId, Text instanceProcessId, OnAnswer<ResInstanceRiftFinish> callback)
{
	Ask<ReqInstanceRiftFinish>(characterId, std::move(callback),
	                           [=](auto &request) { request.SetInstanceProcessId(instanceProcessId); });
}

void UserManager::InstanceRiftStop(Text characterId, Text instanceProcessId, Text dungeonKey,
                                   OnAnswer<ResInstanceRiftStop> callback)
{
	Ask<ReqInstanceRiftStop>(characterId, std::move(callback), [=](auto &request) {
		request.SetInstanceProcessId(instanceProcessId);
		request.SetDungeonKey(dungeonKey);
	});
}

void UserManager::AutoHuntingStart(Text characterId, bool serialBoss, OnAnswer<ResAdventureAutoHuntingStart> callback,
                                   Callback<bool> ended)
{
	Ask<ReqAdventureAutoHuntingStart>(characterId, std::move(callback), [=](auto &request) { request.SetSerialBoss(serialBoss); },
	                                  {.OnEnded = std::move(ended)});
}

void UserManager::SkillEnhance(Text characterId, Text skillId, uint32_t targetLevel, bool isTutorialFirstAction,
                               OnAnswer<ResSkillEnhance> callback)
{
	Ask<ReqSkillEnhance>(characterId, std::move(callback), [=](auto &request) {
		request.SetSkillId(skillId);
		request.SetTargetLevel(targetLevel);
		request.SetFirstAction(isTutorialFirstAction);
	});
}

void UserManager::SkillCompose(Text characterId, const ComposeSkill &composeSkill, bool isTutorialFirstAction,
                               OnAnswer<ResSkillCompose> callback)
{
	Ask<ReqSkillCompose>(characterId, std::move(callback), [&](auto &request) {
		*request.AddComposeSkills() = composeSkill;
		request.SetFirstAction(isTutorialFirstAction);
	});
}

void UserManager::SkillAutoCompose(Text characterId, const std::vector<ComposeSkill> &composeSkills,
                                   OnAnswer<ResSkillCompose> callback)
{
	Ask<ReqSkillCompose>(characterId, std::move(callback), [&](auto &request) {
		request.MutableComposeSkills()->Assign(composeSkills.begin(), composeSkills.end());
	});
}

void UserManager::SkillReset(Text characterId, Text skillId, OnAnswer<ResSkillReset> callback)
{
	Ask<ReqSkillReset>(characterId, std::move(callback), [=](auto &request) { request.SetSkillId(skillId); });
}

void UserManager::SkillSuccession(Text characterId, Text skillId, Text materialId, OnAnswer<ResSkillAccession> callback)
{
	Ask<ReqSkillAccession>(characterId, std::move(callback), [=](auto &request) {
		request.SetSourceSkillId(materialId);
		request.SetTargetSkillId(skillId);
	});
}

void UserManager::SkillGacha(Text characterId, bool serial, bool useItem, OnAnswer<ResSkillGacha> callback)
{
	Ask<ReqSkillGacha>(characterId, std::move(callback), [=](auto &request) {
		request.SetSerial(serial);
		request.SetUseItem(useItem);
	});
}

void UserManager::ReqPartyInfo(OnAnswer<ResPartyInfo> callback)
{
	if(!Party)
		return callback.OnEnded(false);
	Ask<Protocol::ReqPartyInfo>(CharacterId, std::move(callback), [this](auto &request) { request.SetPartyId(Party->Dbid()); });
}

void UserManager::CharacterGetSetting(OnAnswer<ResCharacterGetSetting> callback)
{
	Ask<ReqCharacterGetSetting>(CharacterId, std::move(callback), [](auto &) {});
}

void UserManager::RequestItemList(Text characterId, OnAnswer<ResItemList> callback)
{
	Ask<ReqItemList>(characterId, std::move(callback), [](auto &) {});
}

void UserManager::RequestItemUse(Text characterId, uint64_t uid, bool useAll, uint64_t equipSetUid,
                                 GameData::SkillAttributeType skillAttributeType, GameData::EquipType equipType,
                                 OnAnswer<ResItemUse> callback)
{
	Ask<ReqItemUse>(characterId, std::move(callback), [=](auto &request) {
		request.SetItemUid(uid);
		request.SetUseAll(useAll);
		request.SetEquipSetUid(equipSetUid);
		request.SetSkillAttributeType(skillAttributeType);
		request.SetEquipType(equipType);
	});
}

void UserManager::BlockCharacter(Text blockCharacterId, OnAnswer<ResFriendBlock> callback)
{
	Ask<ReqFriendBlock>(CharacterId, ThenSay("lang.toast.chat.blacklist", std::move(callback)),
	                    [=](auto &request) { request.SetBlockCharacterId(blockCharacterId); });
}

void UserManager::UnblockCharacter(Text blockCharacterId, OnAnswer<ResFriendUnblock> callback)
{
	Ask<ReqFriendUnblock>(CharacterId, ThenSay("lang.toast.chat.blacklist.delete", std::move(callback)),
	                      [=](auto &request) { request.SetUnblockCharacterId(blockCharacterId); });
}

void UserManager::ReportCharacter(Text reportCharacterId, Text reportContent, OnAnswer<ResFriendReport> callback)
{
	if(reportCharacterId.empty() || reportContent.empty())
		return callback.OnEnded(false);
	Ask<ReqFriendReport>(CharacterId, ThenSay("lang.toast.chat.report.success", std::move(callback)), [=](auto &request) {
		request.SetReportCharacterId(reportCharacterId);
		request.SetReportContent(reportContent);
	});
	ReportedCharacterId.emplace(reportCharacterId);
}

void UserManager::RequestFriendList(OnAnswer<ResFriendList> callback)
{
	Ask<ReqFriendList>(CharacterId, std::move(callback), [](auto &) {});
}

void UserManager::RequestFriendPresent(OnAnswer<ResFriendPresent> callback)
{
	Ask<ReqFriendPresent>(CharacterId, ThenSay("lang.toast.friend.gift.complete", std::move(callback)), [](auto &) {});
}

void UserManager::RequestCharacterInfo(Text targetCharacterId, OnAnswer<ResCharacterInfo> callback)
{
	const auto show = [this, callback](const ResCharacterInfo &answer) {
		CachedUserCharacterInfo = std::make_shared<UserCharacterInfo>(answer.UserCharacterInfo());
		UIManager::Instance()->OpenCharacterInfoPopup(CachedUserCharacterInfo);
		callback(answer);
	};
	Ask<ReqCharacterInfo>(CharacterId, {Callback<const ResCharacterInfo &>(this, show), callback.OnEnded},
	                      [=](auto &request) { request.SetTargetCharacterId(targetCharacterId); });
}

void UserManager::RequestFriendSearch(Text searchText, OnAnswer<ResFriendSearch> callback)
{
	Ask<ReqFriendSearch>(CharacterId, std::move(callback), [=](auto &request) { request.SetQuery(searchText); });
}

void UserManager::RequestFriendSuggest(OnAnswer<ResFriendSuggest> callback)
{
	Ask<ReqFriendSuggest>(CharacterId, std::move(callback), [](auto &) {});
}

void UserManager::RequestFriendRequest(Text requestCharacterId, OnAnswer<ResFriendRequest> callback)
{
	Ask<ReqFriendRequest>(CharacterId, ThenSay("lang.toast.friend.request", std::move(callback)),
	                      [=](auto &request) { request.SetRequestCharacterId(requestCharacterId); });
}

void UserManager::RequestFriendDelete(Text requestCharacterId, OnAnswer<ResFriendDelete> callback)
{
	Ask<ReqFriendDelete>(CharacterId, ThenSay("lang.toast.friend.delete", std::move(callback)),
	                     [=](auto &request) { request.SetDeleteCharacterId(requestCharacterId); });
}

void UserManager::RequestFriendAccept(const std::vector<std::string> &characterIds, OnAnswer<ResFriendAccept> callback)
{
	Ask<ReqFriendAccept>(CharacterId, std::move(callback), [&](auto &request) {
		request.MutableAcceptCharacterIds()->Assign(characterIds.begin(), characterIds.end());
	});
}

void UserManager::RequestFriendDeny(const std::vector<std::string> &characterIds, OnAnswer<ResFriendDeny> callback)
{
	Ask<ReqFriendDeny>(CharacterId, std::move(callback), [&](auto &request) {
		request.MutableDenyCharacterIds()->Assign(characterIds.begin(), characterIds.end());
	});
}

void UserManager::AttendanceInfo(OnAnswer<ResAttendanceInfo> callback)
{
	Ask<ReqAttendanceInfo>(CharacterId, KeepOffer(std::move(callback)), [](auto &) {});
}

void UserManager::AttendanceStart(uint64_t rewardItemUid, OnAnswer<ResAttendanceStart> callback)
{
	Ask<ReqAttendanceStart>(CharacterId, std::move(callback), [=](auto &request) { request.SetRewardItemUid(rewardItemUid); });
}

void UserManager::AttendanceGiveUp(OnAnswer<ResAttendanceGiveUp> callback)
{
	Ask<ReqAttendanceGiveUp>(CharacterId, KeepOffer(std::move(callback)), [](auto &) {});
}

/// The reward that the next run offers comes with the answer.
template <class T> Reply<T> UserManager::KeepOffer(OnAnswer<T> callback)
{
	const auto keep = [this, callback](const T &answer) {
		AttendanceSelectRewardInfoUid = answer.AttendanceSelectRewardInfoUid();
		callback(answer);
	};
	return {Callback<const T &>(this, keep), callback.OnEnded};
}

void UserManager::AlmanacInfo(OnAnswer<ResAlmanacInfo> callback)
{
	Ask<ReqAlmanacInfo>(CharacterId, std::move(callback), [](auto &) {}, {.WithoutBlock = true});
}

} // namespace Tavro
