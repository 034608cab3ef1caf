#include "Client/Game/User/UserManager.h"

#include "Client/Game/Dungeon/DungeonManager.h"
#include "Client/Game/Dungeon/DungeonProxyServer.h"
#include "Client/Game/User/Settings/SettingManager.h"
#include "Client/Managers/QornSDKManager.h"
#include "Client/Managers/UIManager.h"
#include "Client/SceneManagement/Scenes/ConnectSceneRoot.h"
#include "Client/SceneManagement/Scenes/GnbSceneRoot.h"
#include "Client/SceneManagement/TavroSceneManager.h"
#include "Client/Tools/DebugProfiler.h"
#include "Client/UI/Popup/MessagePopup.h"
#include "Client/UI/Popup/ToastPopup.h"
#include "Engine/Device/Device.h"
#include "Engine/Rendering/Letters.h"
#include "GameDataManager/Tables/GameDataManager.h"
#include "HttpConnection/NetworkManager.h"
#include "Utils/TavroLog.h"

#include <protocol.pb.h>

namespace Tavro {

// The combat server closes rooms, moves parties and goes down, and phones lose their network. What follows decides who
// gets a fresh connection by itself, who is asked, and when the game gives up and starts over:
//   the first failure    one try by itself,
//   the next three       the player is asked each time,
//   the one after that   the game restarts.

static constexpr int FirstQuestion = 10, LastQuestion = 12;
/// The game server tells its own combat servers apart by this.
static constexpr uint32_t ServerIndex = 100;

// Connecting

/// After these the game starts over, as the player is told.
static bool LeadsToRestart(ErrorCode code)
{
	using Protocol::ResponseInfo;
	return code == ResponseInfo::ER_SERVER_ERROR || code == ResponseInfo::ER_NETWORK_ERROR || code == ResponseInfo::ER_NO_AUTH ||
	       code == ResponseInfo::ER_AUTH_NOT_MATCH;
}

void UserManager::AdventureStart(std::string_view characterId, Callback<const Protocol::ResAdventureStart &, bool> callback,
                                 ConnectState state, Callback<bool> ended)
{
	Protocol::ReqAdventureStart request;
	request.SetCharacterId(std::string(characterId));
	request.SetServerIndex(ServerIndex);
	const auto hasPlace = std::make_shared<bool>(false);
	const auto take = [this, id = std::string(characterId), callback, state](const Protocol::ResAdventureStart &answer,
	                                                                         bool isUsable) {
		CharacterId = id;
		callback(answer, isUsable);
		if(isUsable)
			ConnectToCombatServer(answer.JoinExistRoom(), state);
		else
			TryUserReconnect(ConnectState::UserReconnect);
	};
	_adventureStart =
	    NetworkManager::Instance().SendRequest(request,
	                                           {this,
	                                            [this, hasPlace, take, state](const Protocol::ResAdventureStart &answer) {
		                                            *hasPlace = true;
		                                            take(answer, OnResAdventureStart(answer, state));
	                                            }},
	                                           {.OnError = {this,
	                                                        [this, state](ErrorCode code) {
		                                                        // Without this a fight that lost its connection would stand still
		                                                        // for good.
		                                                        if(state >= ConnectState::AutoReconnect && !LeadsToRestart(code))
			                                                        TryUserReconnect(ConnectState::UserReconnect);
	                                                        }},
	                                            .OnEnded = {this, [hasPlace, take, ended](bool isAnswered) {
		                                                        if(isAnswered && !*hasPlace) {
			                                                        TavroLog::LogError("Fail to AdventureStart");
			                                                        take({}, false);
		                                                        }
		                                                        ended(isAnswered);
	                                                        }}});
}

bool UserManager::OnResAdventureStart(const Protocol::ResAdventureStart &answer, ConnectState)
{
	const char *mistake = nullptr;
	if(!answer.HasCombatServerInfo())
		mistake = "Invalid Combat Server Info";
	else if(answer.CombatServerInfo().RoomId().empty())
		mistake = "Fail to AdventureStart";
	else if(answer.MemberInfo().empty() || answer.MemberInfo()[0].User().Dbid().empty())
		mistake = "Fail to CharacterStart";
	if(mistake) {
		TavroLog::LogError(mistake);
		return false;
	}
	_combatServerInitialized = true;
	_combatServerInfo = std::make_shared<Protocol::CombatServerInfo>(answer.CombatServerInfo());
	return true;
}

void UserManager::OnPacketDbUpdateCombatServerInfo(const Protocol::CombatServerInfo &info)
{
	if(!_combatServerInitialized || !_combatServerInfo || info.RoomId().empty() || info.RoomId() == _combatServerInfo->RoomId())
		return;
	_combatServerInfo = std::make_shared<Protocol::CombatServerInfo>(info);
	ConnectToCombatServer(true, ConnectState::Connect);
}

const std::string &UserManager::RoomId() const
{
	static const std::string none;
	return _combatServerInitialized && _combatServerInfo ? _combatServerInfo->RoomId() : none;
}

void UserManager::ConnectToCombatServer(bool joinExistRoom, ConnectState state)
{
	_connectState = state;
	Reset24Push();
	ConnectSceneRoot::Instance.If([](ConnectSceneRoot &overlay) { overlay.Show(); });
	DungeonManager &dungeons = DungeonManager::Instance();
	if(const auto left = dungeons.Dungeon())
		_leftDungeonId = left->objectId;
	dungeons.ExitAdventure();
	dungeons.SetProxy(std::make_shared<DungeonProxyServer>(_combatServerInfo->Host(), _combatServerInfo->Port()));
	dungeons.JoinAdventure(RoomId(), CharacterId, joinExistRoom);
}

void UserManager::Reset24Push()
{
	QornSDKManager::Unregister24LocalPush();
	UserSetting *settings = SettingManager::Instance().UserData();
	const auto *notice = GameDataManager::GetPushMessageSpec("push_message.game.connect");
	if(settings && settings->GameSetting.PushConnect && notice)
		QornSDKManager::Register24LocalPush(notice->Title(), notice->Message());
}

static void HideConnectOverlay()
{
	ConnectSceneRoot::Instance.If([](ConnectSceneRoot &overlay) { overlay.Hide(); });
}

void UserManager::OnCombatServerConnected(bool connected)
{
	if(connected) {
		UIManager::Instance()->ShowWaitIndicator(false);
		_combatServerRetryCount = 0;
		return;
	}
	HideConnectOverlay();
	OnJoinAdventureFailed();
	CheckCombatServerConnection();
}

// Joining

void UserManager::OnJoinAdventure(const SharedDungeon *adventureDungeon)
{
	if(!adventureDungeon)
		return OnJoinAdventureError();
	TavroSceneManager &scenes = TavroSceneManager::Instance();
	scenes.GetCurrentSceneRoot().If([](SceneRoot &scene) { scene.OnCombatServerConnected(); });
	_combatServerRetryCount = 0;

	const ConnectState state = std::exchange(_connectState, ConnectState::None);
	if(state >= ConnectState::AutoReconnect)
		UIManager::Instance()->ShowToastPopupWithLangKey("lang.network.server.success");
	// Who is in the lobby stays there; the fight below catches up.
	if(state == ConnectState::AutoReconnectExceptCombatScene)
		return;

	const Ref<SceneRoot> combat = scenes.GetSceneRoot(SceneType::Combat);
	const DungeonManager &dungeons = DungeonManager::Instance();
	const bool isSameFight =
	    combat && _leftDungeonId == adventureDungeon->objectId && !IsPartyChanged() &&
	    (dungeons.CurDungeonType() == DungeonType::Adventure || dungeons.CurDungeonType() == DungeonType::Tutorial) &&
	    state == ConnectState::AutoReconnect;
	if(combat && !isSameFight)
		scenes.ResetPrimarySceneRoot();
	scenes.LoadScene(SceneType::Gnb, Scene::Additive);
	if(combat)
		GnbSceneRoot::Instance.If([](GnbSceneRoot &bar) { bar.Reset(); });
	scenes.LoadScene(SceneType::Combat, Scene::Single, !isSameFight);
	if(isSameFight)
		combat->ApplicationResume();
}

void UserManager::OnJoinAdventureError()
{
	HideConnectOverlay();
	_connectState = ConnectState::None;
	// There is nothing to wait for on this connection.
	if(const auto proxy = DungeonManager::Instance().Proxy())
		proxy->ExitAdventure();
	// Who listens asks the player himself.
	if(OnJoinAdventureFailed.IsEmpty())
		TryUserReconnect(ConnectState::UserReconnect);
	else
		OnJoinAdventureFailed();
}

bool UserManager::IsPartyChanged() const
{
	return TavroSceneManager::Instance().GetSceneRoot(SceneType::Combat) && !ViewPartyId.empty() && !IsMyParty(ViewPartyId);
}

// When it fails

/// One that is under way would be closed by the next, whose end would bring us here again.
static bool IsConnectedOrConnecting()
{
	const DungeonManager &dungeons = DungeonManager::Instance();
	const auto *proxy = dynamic_cast<const DungeonProxyServer *>(dungeons.Proxy().get());
	return dungeons.IsConnected() || (proxy && proxy->IsConnecting());
}

void UserManager::OnCombatServerClosed()
{
	// A server that goes instead of answering would otherwise be asked again and again.
	if(_connectState != ConnectState::None && !IsConnectedOrConnecting())
		return OnJoinAdventureError();
	CheckCombatServerConnection();
}

void UserManager::CheckCombatServerConnection()
{
	if(IsConnectedOrConnecting() || NetworkManager::Instance().IsUnderWay(_adventureStart))
		return;
	if(Device::Get().IsNetworkReachable)
		return TavroSceneManager::Instance().GetCurrentSceneRoot().If([](SceneRoot &scene) { scene.ConnectToCombatServer(); });
	if(_question)
		return;
	_question = UIManager::Instance()->OpenPopup<MessagePopup>(UILayer::TopModalLayer);
	_question.If([this](MessagePopup &box) {
		box.InvalidateSingle(TextDataManager::GetText("lang.network.fail"), "",
		                     TextDataManager::GetText("lang.desc.network.reconnect.fail"),
		                     {this,
		                      [this](MessagePopupResult) {
			                      _question = nullptr;
			                      CheckCombatServerConnection();
		                      }},
		                     true);
	});
}

void UserManager::TryAutoReconnect(ConnectState state)
{
	if(state != ConnectState::AutoReconnect && state != ConnectState::AutoReconnectExceptCombatScene)
		return TavroLog::LogError("A wrong connect state in TryAutoReconnect() : {0}", state);
	if(_combatServerRetryCount > 0)
		return TryUserReconnect(state);
	++_combatServerRetryCount;
	AdventureStart(CharacterId, {}, state);
}

void UserManager::TryUserReconnect(ConnectState state)
{
	if(DungeonManager::Instance().IsConnected())
		return;
	HideConnectOverlay();
	// A look at another program is no further failure.
	if(_question)
		return;
	_combatServerRetryCount = std::max(_combatServerRetryCount + 1, FirstQuestion);
	if(_combatServerRetryCount > LastQuestion)
		return SettingManager::RestartGame();
	_question = UIManager::Instance()->ShowMessageBoxWithLangKey("lang.network.fail", "lang.desc.network.fail",
	                                                             {this,
	                                                              [this, state](MessagePopupResult answer) {
		                                                              _question = nullptr;
		                                                              if(DungeonManager::Instance().IsConnected())
			                                                              return;
		                                                              if(answer == MessagePopupResult::Yes)
			                                                              AdventureStart(CharacterId, {}, state);
		                                                              else
			                                                              SettingManager::RestartGame();
	                                                              }},
	                                                             true);
	_question.If([](MessagePopup &box) {
		box.SetDualButtonLabelKey(0, "lang.common.cancel");
		box.SetDualButtonLabelKey(1, "lang.common.check");
	});
}

void UserManager::OnPause(bool isPaused)
{
	if(isPaused == std::exchange(IsApplicationPaused, isPaused))
		return;
	if(isPaused)
		return DebugProfiler::Instance.If([](DebugProfiler &profiler) { profiler.ClearErrorLog(); });
	TavroSceneManager::Instance().GetCurrentSceneRoot().If([](SceneRoot &scene) { scene.ApplicationResume(); });
	CheckCombatServerConnection();
}

// The party

void UserManager::OnLoadPartyStatus(const Tavro::PartyStatus &status)
{
	_partyStatus.MemberStatusList = status.MemberStatusList;
	for(const PartyMemberStatus &member : status.MemberStatusList)
		OnPartyMemberStatusUpdate(member);
}

void UserManager::OnUpdatePartyMemberStatus(const PartyMemberStatus &status)
{
	auto &members = _partyStatus.MemberStatusList;
	const auto known = std::ranges::find(members, status.CharacterId, &PartyMemberStatus::CharacterId);
	if(known == members.end())
		members.push_back(status);
	else if(status.Connected)
		*known = status;
	else
		members.erase(known);
	OnPartyMemberStatusUpdate(status);
}

const PartyMemberStatus *UserManager::GetPartyMemberStatus(std::string_view characterId) const
{
	const auto &members = _partyStatus.MemberStatusList;
	const auto known = std::ranges::find(members, characterId, &PartyMemberStatus::CharacterId);
	return known == members.end() ? nullptr : &*known;
}

void UserManager::UpdatePartyMemberStatus(UserAction action)
{
	DungeonManager::Instance().UpdatePartyMemberStatus(CharacterId, action);
}

void UserManager::OnLoadPartyLog(const PartyLog &log)
{
	_partyLogs = log.PartyLogList;
}

void UserManager::OnUpdatePartyLog(const PartyLogMessage &message)
{
	_partyLogs.push_back(message);
	OnPartyLogUpdate(message);
}

void UserManager::OnUpdatePartyMember()
{
	Protocol::ReqPartyMemberInfo request;
	request.SetCharacterId(CharacterId);
	NetworkManager::Instance().SendRequest(request, OnUpdateDBDataDelegate(), {.WithoutBlock = true});
}

void UserManager::OnUpdatePartyUnit(const SharedCharacter *joinUnit, const std::string &leaveUnitObjectId)
{
	OnPartyUnitUpdate(joinUnit ? joinUnit->objectId.Text() : std::string(), leaveUnitObjectId);
}

void UserManager::OnAutoHuntingStart(std::string_view, std::string_view characterId, uint64_t buffEndTimestamp)
{
	const Record<MemberInfo> member = GetMember(characterId);
	if(!member)
		return;
	const std::string &nickname = member->Character().Nickname();
	AutoHuntingBuff.Timestamp = buffEndTimestamp;
	OnPartyBuffChanged(AutoHuntingBuff);
	UIManager::Instance()->ShowRibbonToastPopup(
	    TextDataManager::GetFormattedText("lang.autohunting.desc.use", nickname.empty() ? "unknown" : Letters::Plain(nickname)),
	    RibbonToastPopupType::AutoHunting);
}

} // namespace Tavro
