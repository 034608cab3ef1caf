/*
 * Runs the world boss fight on top of the general instance fight, adding a running damage score
 * and its own start and finish. InitCharacters hides the fighters and the HP canvas, and
 * OnBattlefieldReady brings the canvas back and plays the summoning. While the fight runs, each
 * applied step refreshes the score from the recorder. At the end GetStageReward asks the server
 * for the result and hands the same total to the reward popup.
 */
#include "WorldBossCombatViewManager.h"

#include "Client/Game/Combat/CombatModelView.h"
#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/Managers/SoundManager.h"
#include "Client/SceneManagement/TavroSceneManager.h"
#include "Client/UI/Instances/InstanceRewardPopup.h"
#include "Client/UI/Instances/WorldBossScoreView.h"
#include "Client/UI/Screens/Fill.h"
#include "GameDataManager/Tables/GameDataManager.h"
#include "Utils/TavroLog.h"

#include <protocol.pb.h>

namespace Tavro {

DESCRIBE(WorldBossCombatViewManager, InstanceCombatViewManager)
DESCRIBE(WorldBossSceneRoot, CombatSceneRoot)

Ref<CombatViewManager> WorldBossSceneRoot::CreateCombatViewManager()
{
	auto &made = ViewManagerObject().Add<WorldBossCombatViewManager>();
	made.Init();
	return made;
}

void WorldBossCombatViewManager::Init()
{
	InstanceCombatViewManager::Init();
	TavroSceneManager::Instance().EndLoadingScreen();
}

bool WorldBossCombatViewManager::InitUiView(Ref<Object> uiCanvasGo)
{
	if(!InstanceCombatViewManager::InitUiView(uiCanvasGo))
		return false;
	ScoreView = uiCanvasGo->Below<WorldBossScoreView>(true);
	// Shows a score of zero until the first step is applied.
	Fill(ScoreView, uint64_t{0});
	return true;
}

// The count is the same for every boss; 100 applies when the setting is absent.
int WorldBossCombatViewManager::GetBossHpStackCount(uint64_t) const
{
	return GameDataManager::GetConfigNumber("config.worldboss.hp.bar.count", 100);
}

void WorldBossCombatViewManager::PlayStageBgm(const GameData::ArtAreaInfoSpec *)
{
	SoundManager::Instance().PlayBgm("Snd_BGM_WorldBoss");
}

uint64_t WorldBossCombatViewManager::ApplyDungeonStateResult(const Step &result)
{
	// Up to the step before: its blows have been seen.
	Fill(ScoreView, WorldBossScoreView::ScoreOf(CombatRecorder->TotalDamageScore));
	// This must follow the refresh above: the total could otherwise already include the blows of
	// this step before they are shown.
	return InstanceCombatViewManager::ApplyDungeonStateResult(result);
}

bool WorldBossCombatViewManager::InitCharacters()
{
	if(!InstanceCombatViewManager::InitCharacters())
		return false;
	// When the fight is already being entered or under way, nothing is hidden here.
	if(Dm().State() == DungeonState::EnterCombat || Dm().State() == DungeonState::InCombat)
		return true;
	CombatModelView.If([](Tavro::CombatModelView &view) { view.HideCharacterModelResource(true); });
	ShowHpCanvas(false);
	return true;
}

std::optional<uint64_t> WorldBossCombatViewManager::FindBoss() const
{
	// Without a process the result holds the value 0, which is not the same as an empty optional.
	const auto &process = UserManager::Instance()->TryingInstanceProcess;
	if(!process)
		return 0;
	if(process->DungeonType() != GameData::DCT_WorldBoss)
		return WrongCriteriaType(*process);
	return BossOf(GameDataManager::GetData<GameData::InstanceWorldBossSpec>(process->StageUid()));
}

void WorldBossCombatViewManager::OnBattlefieldReady()
{
	ShowHpCanvas(true);
	CombatModelView.If([](Tavro::CombatModelView &view) { view.ShowWorldBossSummonEffect(); });
}

void WorldBossCombatViewManager::EnterCombat()
{
	// The monsters are set up first, so that the base class enters combat with them in place.
	InitMonsters();
	InstanceCombatViewManager::EnterCombat();
}

void WorldBossCombatViewManager::GetStageReward()
{
	CombatModelView.If([](Tavro::CombatModelView &view) { view.InvalidateMonstersState(); });
	// Runs when the answer arrives. The popup is filled only if OnFinish provides one, but the
	// score view of the fight is hidden either way. Whether it was a win comes from the local
	// CombatResult, not from the answer.
	const auto show = [this](const Protocol::ResInstanceWorldBossFinish &answer) {
		OnFinish(answer.InstanceProcess(), answer.Skills()).If([&](InstanceRewardPopup &popup) {
			popup.Invalidate(answer, CombatResult == DungeonState::Win, CombatRecorder->TotalDamageScore);
			SetActive(popup.WorldBossScoreView, HasSeenEnd());
		});
		SetActive(ScoreView, false);
	};
	// Its run goes on to the next try, and is never complete.
	const auto hasWon = [](const auto &answer) { return answer.InstanceWorldBoss().Complete(); };
	UserManager &user = *UserManager::Instance();
	// The request is sent only if AwaitResult hands out a reply to receive the answer.
	if(const auto reply = AwaitResult<Protocol::ResInstanceWorldBossFinish>(show, hasWon, "Fail to OnInstanceWorldBossFinish"))
		user.InstanceWorldBossFinish(user.CharacterId, _instanceProcessId, *reply);
}

void WorldBossCombatViewManager::RequestStop()
{
	UserManager &user = *UserManager::Instance();
	// The content of the answer is not used; its arrival alone leads to OnStopped.
	if(const auto reply = _stop.Begin<Protocol::ResInstanceWorldBossStop>([this](const auto &) { OnStopped(); }))
		user.InstanceWorldBossStop(user.CharacterId, Dm().CurInstanceProcessId(), *reply);
}

} // namespace Tavro
