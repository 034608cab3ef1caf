#include "Client/Game/User/UserManager/UserManager.h"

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
#include "Engine/Time/GameTime.h"
#include "GameDataManager/Tables/GameDataManager.h"
#include "HttpConnection/NetworkManager.h"
#include "Utils/TavroLog.h"

#include <protocol.pb.h>

namespace Tavro {

// The combat server closes rooms, moves parties and goes down, and phones lose their network. CombatSession.h shows the steps
// by which the client gets into a room, and back into it.

/// The game server tells its own combat servers apart by this.
static constexpr uint32_t ServerIndex = 100;

bool CombatSession::TakeAutomaticRetry()
{
	if(Retries != Retry::None)
		return false;
	Retries = Retry::Automatic;
	return true;
}

bool CombatSession::TakeQuestion()
{
	Retries = std::clamp(Retry(int(Retries) + 1), Retry::FirstQuestion, Retry::GivenUp);
	return Retries != Retry::GivenUp;
}

bool CombatSession::IsAsking() const
{
	// One that lies in a scene which was left can't be seen.
	return Question && Question->IsActiveAndEnabled();
}

static void HideConnectOverlay()
{
	ConnectSceneRoot::Instance.If([](ConnectSceneRoot &overlay) { overlay.Hide(); });
}

/// Null when fights run on the device.
static std::shared_ptr<DungeonProxyServer> Server()
{
	return std::dynamic_pointer_cast<DungeonProxyServer>(DungeonManager::Instance().Proxy());
}

// Asking for a room

static bool IsReconnect(ConnectState state)
{
	return state != ConnectState::None && state != ConnectState::Connect;
}

/// These errors restart the game, after a message.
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
	const auto goOn = [=, this, id = std::string(characterId)](const Protocol::ResAdventureStart &answer, bool hasRoom) {
		CharacterId = id;
		callback(answer, hasRoom);
		if(hasRoom)
			ConnectToCombatServer(answer.JoinExistRoom(), state);
		else
			TryUserReconnect(ConnectState::UserReconnect);
	};

	const auto hasAnswer = std::make_shared<bool>(false);
	const auto onAnswer = [=, this](const Protocol::ResAdventureStart &answer) {
		*hasAnswer = true;
		goOn(answer, OnResAdventureStart(answer, state));
	};
	// A fight that has lost its connection would stand still for good after a refusal.
	const auto onRefused = [=, this](ErrorCode code) {
		if(IsReconnect(state) && !LeadsToRestart(code))
			TryUserReconnect(ConnectState::UserReconnect);
	};
	// A response envelope may lack the answer.
	const auto onEnded = [=](bool hasEnvelope) {
		if(hasEnvelope && !*hasAnswer) {
			TavroLog::LogError("Fail to AdventureStart");
			goOn({}, false);
		}
		ended(hasEnvelope);
	};
	_session.StartRequest = NetworkManager::Instance().SendRequest(request, {this, onAnswer},
	                                                               {.OnError = {this, onRefused}, .OnEnded = {this, onEnded}});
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
	_session.Room = std::make_shared<Protocol::CombatServerInfo>(answer.CombatServerInfo());
	return true;
}

void UserManager::OnPacketDbUpdateCombatServerInfo(const Protocol::CombatServerInfo &info)
{
	if(!_session.Room || info.RoomId().empty() || info.RoomId() == _session.Room->RoomId())
		return;
	_session.Room = std::make_shared<Protocol::CombatServerInfo>(info);
	ConnectToCombatServer(true, ConnectState::Connect);
}

const std::string &UserManager::RoomId() const
{
	static const std::string none;
	return _session.Room ? _session.Room->RoomId() : none;
}

// Joining

void UserManager::ConnectToCombatServer(bool joinExistRoom, ConnectState state)
{
	_session.Joining = state;
	Reset24Push();
	ConnectSceneRoot::Instance.If([](ConnectSceneRoot &overlay) { overlay.Show(); });
	DungeonManager &dungeons = DungeonManager::Instance();
	if(const auto left = dungeons.Dungeon())
		_session.LeftDungeonId = left->objectId;
	dungeons.ExitAdventure();
	dungeons.SetProxy(std::make_shared<DungeonProxyServer>(_session.Room->Host(), _session.Room->Port()));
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

void UserManager::OnCombatServerConnected(bool connected)
{
	if(connected) {
		UIManager::Instance()->ShowWaitIndicator(false);
		_session.Retries = CombatSession::Retry::None;
		return;
	}
	HideConnectOverlay();
	OnJoinAdventureFailed();
	CheckCombatServerConnection();
}

void UserManager::OnJoinAdventure(const SharedDungeon *adventureDungeon)
{
	if(!adventureDungeon)
		return OnJoinAdventureError();
	TavroSceneManager &scenes = TavroSceneManager::Instance();
	scenes.GetCurrentSceneRoot().If([](SceneRoot &scene) { scene.OnCombatServerConnected(); });
	_session.Retries = CombatSession::Retry::None;

	const ConnectState state = std::exchange(_session.Joining, ConnectState::None);
	if(IsReconnect(state))
		UIManager::Instance()->ShowToastPopupWithLangKey("lang.network.server.success");
	// A player in the lobby stays there; the fight behind it catches up.
	if(state == ConnectState::AutoReconnectExceptCombatScene)
		return;

	const Ref<SceneRoot> combat = scenes.GetSceneRoot(SceneType::Combat);
	const DungeonManager &dungeons = DungeonManager::Instance();
	const bool isSameFight =
	    combat && _session.LeftDungeonId == adventureDungeon->objectId && !IsPartyChanged() &&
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
	_session.Joining = ConnectState::None;
	// There is nothing to wait for on this connection.
	if(const auto proxy = DungeonManager::Instance().Proxy())
		proxy->ExitAdventure();
	// A listener asks the player in its own way.
	if(OnJoinAdventureFailed.IsEmpty())
		TryUserReconnect(ConnectState::UserReconnect);
	else
		OnJoinAdventureFailed();
}

bool UserManager::IsPartyChanged() const
{
	return TavroSceneManager::Instance().GetSceneRoot(SceneType::Combat) && !ViewPartyId.empty() && !IsMyParty(ViewPartyId);
}

// Retrying

/// A connection under way counts: a second one would close it, and that close would start a third.
static bool IsConnectedOrConnecting()
{
	const auto server = Server();
	return DungeonManager::Instance().IsConnected() || (server && server->IsConnecting());
}

void UserManager::OnCombatServerClosed()
{
	// A close before the join was answered is a failed join; a plain reconnect could go on without end.
	if(_session.Joining != ConnectState::None && !IsConnectedOrConnecting())
		return OnJoinAdventureError();
	CheckCombatServerConnection();
}

void UserManager::CheckCombatServerConnection()
{
	if(IsConnectedOrConnecting() || NetworkManager::Instance().IsUnderWay(_session.StartRequest))
		return;
	// The scene that is being left must not lead back to the road: the fight looks for its connection once it is entered.
	if(TavroSceneManager::Instance().IsLoadingFight())
		return;
	if(Device::Get().IsNetworkReachable)
		TavroSceneManager::Instance().GetCurrentSceneRoot().If([](SceneRoot &scene) { scene.ConnectToCombatServer(); });
	else
		AskAboutConnection("lang.desc.network.reconnect.fail");
}

void UserManager::TryAutoReconnect(ConnectState state)
{
	if(state != ConnectState::AutoReconnect && state != ConnectState::AutoReconnectExceptCombatScene)
		return TavroLog::LogError("A wrong connect state in TryAutoReconnect() : {0}", state);
	if(_session.TakeAutomaticRetry())
		AdventureStart(CharacterId, {}, state);
	else
		TryUserReconnect(state);
}

void UserManager::TryUserReconnect(ConnectState state)
{
	if(DungeonManager::Instance().IsConnected())
		return;
	// Coming back from the background while the question is open is no further failure. And a restart would lose the fight that
	// the player has paid for.
	if(!_session.IsAsking() && !_session.TakeQuestion() && !_session.JoinFight)
		return SettingManager::RestartGame();
	const auto onAnswer = [this, state](MessagePopupResult answer) {
		if(DungeonManager::Instance().IsConnected())
			return;
		if(answer == MessagePopupResult::Yes)
			AdventureStart(CharacterId, {}, state);
		else
			SettingManager::RestartGame();
	};
	AskToTryAgain("lang.desc.network.fail", {this, onAnswer});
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

// Questions

Ref<MessagePopup> UserManager::AskAboutConnection(Key question, MessagePopupCallback onAnswer)
{
	HideConnectOverlay();
	if(_session.IsAsking())
		return {};
	// It may still wait for a fight that will not come.
	TavroSceneManager::Instance().EndLoadingScreen();
	_session.Question.If([](MessagePopup &unseen) { unseen.Owner().Destroy(); });
	_session.Question = UIManager::Instance()->OpenPopup<MessagePopup>(UILayer::TopModalLayer);
	_session.Question.If([&](MessagePopup &box) {
		const std::string title = TextDataManager::GetText("lang.network.fail"), text = TextDataManager::GetText(question);
		const auto answered = [this, onAnswer](MessagePopupResult answer) {
			_session.Question = nullptr;
			if(onAnswer)
				onAnswer(answer);
			else if(Device::Get().IsNetworkReachable)
				CheckCombatServerConnection();
			else
				AskAboutConnection("lang.desc.network.reconnect.fail");
		};
		if(onAnswer)
			box.InvalidateDual(title, "", text, {this, answered}, true);
		else
			box.InvalidateSingle(title, "", text, {this, answered}, true);
	});
	return _session.Question;
}

void UserManager::AskToTryAgain(Key question, MessagePopupCallback onAnswer)
{
	AskAboutConnection(question, std::move(onAnswer)).If([](MessagePopup &box) {
		box.SetDualButtonLabelKey(0, "lang.common.cancel");
		box.SetDualButtonLabelKey(1, "lang.common.check");
	});
}

// A fight that waits for the connection

void UserManager::BeginPaidFight(Callback<> join, Callback<> onFailure)
{
	_session.JoinFight = std::move(join);
	_session.OnFightFailure = std::move(onFailure);
	_session.Waited = 0;
	// A connection may have broken unnoticed, and would swallow the join.
	if(DungeonManager &dungeons = DungeonManager::Instance(); dungeons.IsConnected())
		dungeons.CheckConnection();
	TryPaidFight();
}

void UserManager::TryPaidFight()
{
	static constexpr float limit = 30;
	UIManager &screens = *UIManager::Instance();
	const DungeonManager &dungeons = DungeonManager::Instance();
	const auto server = Server();
	const bool isInRoom = dungeons.IsConnected() && !(server && server->IsCheckPending()) &&
	                      dungeons.Proxy()->Feed(DungeonType::Adventure)->Snapshot;
	// Some ways back into the room lead over the road, whose scene must not take the place of this fight's.
	if(isInRoom && !TavroSceneManager::Instance().IsLoadingFight()) {
		screens.ShowWaitIndicator(false);
		return std::exchange(_session.JoinFight, {})();
	}
	// Connecting has a screen of its own, and the indicator would cover a question about the connection.
	screens.ShowWaitIndicator(dungeons.IsConnected() && !isInRoom);
	// The player may take his time to answer that question, and may have left the game for a while.
	if(!_session.IsAsking())
		_session.Waited += std::min(GameTime::RealStep, 1.f);
	if(_session.Waited < limit)
		return;
	_session.JoinFight = {};
	screens.ShowWaitIndicator(false);
	AskAboutConnection("lang.desc.network.fight.fail");
	_session.OnFightFailure();
}

void UserManager::OnFrame(float)
{
	// After a long pause a new connection leads to the road's present. Any other fight would end with the old one.
	const bool isOnRoad = DungeonManager::Instance().CurDungeonType() == DungeonType::Adventure;
	const float passed = isOnRoad ? GameTime::RealStep : std::min(GameTime::RealStep, 1.f);
	// A connection that is given up may lead to a new proxy.
	if(const auto server = Server())
		server->WatchConnection(passed, bool(_session.JoinFight));
	if(_session.JoinFight)
		TryPaidFight();
}

// The party

void UserManager::OnLoadPartyStatus(const Tavro::PartyStatus &status)
{
	_partyStatus.MemberStatusList = status.MemberStatusList;
	for(PartyMemberStatus member : status.MemberStatusList) {
		// What a companion did earlier is no news.
		member.UserAction = {};
		OnPartyMemberStatusUpdate(member);
	}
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
	// The party's room lets go of the player, even in the middle of a dungeon. He is told when the next fight is shown.
	IsExiled |=
	    message.LogType == PartyLogType::PartyExile && CurrentCharacter() && message.UserName == CurrentCharacter()->Nickname();
}

void UserManager::OnUpdatePartyMember()
{
	Protocol::ReqPartyMemberInfo request;
	request.SetCharacterId(CharacterId);
	NetworkManager::Instance().SendRequest(request, Reply<Protocol::ResPartyMemberInfo>(), {.WithoutBlock = true});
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
