#include "ArenaCombatViewManager.h"

#include "Client/Game/Combat/CameraRay.h"
#include "Client/Game/Combat/CombatModelView.h"
#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/Managers/SoundManager.h"
#include "Client/SceneManagement/TavroSceneManager.h"
#include "Client/Tools/DebugConsole.h"
#include "Client/UI/Arena/ArenaPartyView.h"
#include "Client/UI/Arena/ArenaRewardPopup.h"
#include "Client/UI/Combat/Alerts/SuddenDeathAlertView.h"
#include "Client/UI/Combat/Records/InstanceCombatRecordBar.h"
#include "Client/UI/Rankings/ArenaRankingElem.h"
#include "Client/UI/Screens/OwnRequest.h"
#include "Client/UI/Screens/Popups.h"
#include "Engine/Animation/TimelinePlayer.h"
#include "GameDataManager/Tables/GameDataManager.h"
#include "Utils/TavroLog.h"

#include <protocol.pb.h>

namespace Tavro {

DESCRIBE(ArenaCombatViewManager, SpecialCombatViewManager)

static std::shared_ptr<SharedArena> Arena()
{
	return std::dynamic_pointer_cast<SharedArena>(DungeonManager::Instance().Dungeon());
}

static int RankingPoints()
{
	const Record<DBArenaInfo> &info = UserManager::Instance()->MyArenaInfo;
	return info ? info->RankingPoint() : 0;
}

template <class Request> static Request AboutTheDuel()
{
	auto request = OwnRequest<Request>();
	request.SetDungeonKey(DungeonManager::Instance().CurDungeonKey());
	return request;
}

// ---- Setting up

void ArenaCombatViewManager::Init()
{
	DebugConsole::Instance()->Clear();
	SpecialCombatViewManager::Init();
	TavroSceneManager::Instance().SetProgressViewerCallback({this, [this] { PlayIntro(); }});
	CameraRay.If([](Tavro::CameraRay &camera) { camera.SetFov(16.5f, 22); });
}

bool ArenaCombatViewManager::InitUiView(Ref<Object> uiCanvasGo)
{
	if(!SpecialCombatViewManager::InitUiView(uiCanvasGo))
		return false;
	IntroPlayableDirector = uiCanvasGo->Below<TimelinePlayer>(true);
	ArenaPartyView = uiCanvasGo->Below<Tavro::ArenaPartyView>(true);
	ArenaCombatRecordBar = uiCanvasGo->Below<Tavro::ArenaCombatRecordBar>(true);
	SuddenDeathAlertView = uiCanvasGo->Below<Tavro::SuddenDeathAlertView>(true);
	ArenaPartyView.If([](Tavro::ArenaPartyView &view) { view.Init(); });
	SetActive(ArenaPartyView, false);
	SetActive(SuddenDeathAlertView, false);
	return true;
}

void ArenaCombatViewManager::PlayStageBgm(const GameData::ArtAreaInfoSpec *)
{
	SoundManager::Instance().PlayBgm("Snd_BGM_CrackFight");
}

bool ArenaCombatViewManager::InitCharacters()
{
	const bool hasCharacters = SpecialCombatViewManager::InitCharacters();
	ArenaPartyView.If([](Tavro::ArenaPartyView &view) { view.InitCharacterList(Dm().SharedCharList()); });
	return hasCharacters;
}

void ArenaCombatViewManager::InitMonsters()
{
	if(!Dm().Dungeon())
		return;
	if(!Arena())
		return TavroLog::LogError("SharedArena is null.");
	SpecialCombatViewManager::InitMonsters();
	ArenaPartyView.If([](Tavro::ArenaPartyView &view) { view.InitEnemyList(Dm().SharedMonsterList()); });
}

// ---- The opening

void ArenaCombatViewManager::PlayIntro()
{
	// After a long loading the duel may be under way.
	if(_isFighting || !IntroPlayableDirector)
		return;
	_introPlayTime = 0;
	SetActive(IntroPlayableDirector, true);
	IntroPlayableDirector->Play();
	// The opponent's card, and the player's.
	const UserManager &user = *UserManager::Instance();
	if(const auto cards = IntroPlayableDirector->Owner().AllBelow<ArenaRankingElem>(true);
	   cards.size() == 2 && user.MyArenaInfo) {
		cards[0]->Invalidate(user.MyArenaTarget);
		cards[1]->Invalidate(*user.MyArenaInfo, user.CurrentCharacter().get(), 0);
	}
}

void ArenaCombatViewManager::StopIntro()
{
	_isFighting = true;
	SetActive(IntroPlayableDirector, false);
	ShowHpCanvas(true);
	SetActive(ArenaPartyView, true);
}

CombatViewManager::Step ArenaCombatViewManager::UpdateDungeonState()
{
	if(IntroPlayableDirector && IntroPlayableDirector->IsPlaying()) {
		_introPlayTime = std::max(_introPlayTime, float(IntroPlayableDirector->Time));
		if(_introPlayTime > 0 && _introPlayTime < IntroTime)
			return nullptr;
	}
	return SpecialCombatViewManager::UpdateDungeonState();
}

// ---- The duel

void ArenaCombatViewManager::Exploration()
{
	ShowSuddenDeathAlertView(false, 0);
	StandReady();
	InitMonsters();
}

void ArenaCombatViewManager::EnterStage()
{
	SpecialCombatViewManager::EnterStage();
	EnterCombat();
}

void ArenaCombatViewManager::EnterCombat()
{
	InitMonsters();
	SpecialCombatViewManager::EnterCombat();
	StopIntro();
}

uint64_t ArenaCombatViewManager::ApplyDungeonStateResult(const Step &result)
{
	if(const auto arena = result ? Arena() : nullptr) {
		if(const int percent = GetSuddenDeathAdditionalDamagePercent(arena->CurCombatTick);
		   percent > _suddenDeathAdditionalDamagePercent)
			ShowSuddenDeathAlertView(true, _suddenDeathAdditionalDamagePercent = percent);
		ArenaPartyView.If([&](Tavro::ArenaPartyView &view) { view.SetTimeLabel(int(arena->CurCombatTick / 1000)); });
	}
	return SpecialCombatViewManager::ApplyDungeonStateResult(result);
}

int ArenaCombatViewManager::GetSuddenDeathAdditionalDamagePercent(uint64_t combatTick)
{
	const auto setting = [](const char *name, int otherwise) {
		return int64_t(GameDataManager::GetConfigNumber(std::string("config.arena.suddendeath.") + name, otherwise));
	};
	const int64_t overtime = int64_t(combatTick / 1000) - setting("start.time.sec", 30), step = setting("upgrade.time.sec", 10);
	if(overtime < 0)
		return 0;
	return int(setting("first.factor_percent", 100) + setting("factor_percent", 100) * (step > 0 ? overtime / step : 0));
}

void ArenaCombatViewManager::ShowSuddenDeathAlertView(bool visible, int additionalDamagePercent)
{
	ShowEnrageAlertView(visible);
	// Each step of it is announced anew.
	SetActive(SuddenDeathAlertView, false);
	SetActive(SuddenDeathAlertView, visible);
	if(visible)
		Fill(SuddenDeathAlertView, additionalDamagePercent);
}

// ---- Its end

void ArenaCombatViewManager::GetStageReward()
{
	CombatModelView.If([](Tavro::CombatModelView &view) { view.InvalidateMonstersState(); });
	const int before = RankingPoints();
	const auto show = [=, this](const Protocol::ResArenaFinishBattle &answer) {
		OnArenaFinish(answer, RankingPoints() - before);
	};
	const auto hasWon = [=](const Protocol::ResArenaFinishBattle &) { return RankingPoints() > before; };
	if(const auto reply = AwaitResult<Protocol::ResArenaFinishBattle>(show, hasWon, "Fail to ReqArenaFinishBattle"))
		NetworkManager::Instance().SendRequest(AboutTheDuel<Protocol::ReqArenaFinishBattle>(), *reply);
}

void ArenaCombatViewManager::OnArenaFinish(const Protocol::ResArenaFinishBattle &answer, int rpDelta)
{
	SetActive(SuddenDeathAlertView, false);
	const auto popup = PopUp<ArenaRewardPopup>(answer, CombatResult == DungeonState::Win, rpDelta);
	if(!popup)
		return;
	// The way out is on the popup as long as that is there.
	SetActive(ArenaCombatRecordBar, false);
	popup->SetCloseCallback({this, [this] { SetActive(ArenaCombatRecordBar, !HasLeft()); }});
}

void ArenaCombatViewManager::RequestStop()
{
	_stop.Send(AboutTheDuel<Protocol::ReqArenaStopBattle>(), [this](const auto &) { OnStopped(); });
}

void ArenaCombatViewManager::PutAway()
{
	SetActive(ArenaCombatRecordBar, false);
	UIManager::Instance()->GetModalOpened<ArenaRewardPopup>().If([](ArenaRewardPopup &popup) { popup.Close(); });
}

} // namespace Tavro
