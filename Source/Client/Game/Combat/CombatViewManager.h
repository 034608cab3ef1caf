#pragma once

#include "Client/Game/Combat/CombatRecorder.h"
#include "Client/Game/Dungeon/DungeonManager.h"
#include "Engine/UI/Canvas.h"

namespace Tavro {

namespace GameData {
class ArtAreaInfoSpec;
}
namespace Protocol {
class MemberInfo;
}
class CameraRay;
class CameraRotator;
class CombatBanner;
class CombatBgSceneRoot;
class CombatHpView;
class CombatInteractionView;
class CombatModelView;
class CombatProgressInfoView;
class DungeonBackground;
class EnrageAlertView;
class PartyView;

NAMED_ENUM(CombatViewType, Undefined = 0, Adventure = 1, Instance = 2, Tutorial = 3, StaffRoll = 4, WorldBoss = 5, Arena = 6)

/// Shows a running fight: takes its steps one by one, applies each to the models, HP bars, background and camera, and waits until
/// the next is due. It keeps running while the player is in other scenes. Each kind of fight has a subclass. Widgets that the
/// templates lack are skipped.
class CombatViewManager : public Component {
public:
	using Step = DungeonManager::Step;
	using MemberInfoList = std::vector<std::shared_ptr<Protocol::MemberInfo>>;
	void Describe(Description &d) override;

	/// The manager that was set up last.
	static inline Ref<CombatViewManager> Instance;

	Ref<Tavro::CombatModelView> CombatModelView;
	Ref<Canvas> RootCanvas;
	Ref<Tavro::CombatBanner> CombatBanner;
	Ref<Tavro::CombatInteractionView> CombatInteractionView;
	Ref<Tavro::CombatHpView> CombatHpView;
	Ref<Tavro::CombatProgressInfoView> CombatProgressInfoView;
	Ref<Tavro::PartyView> PartyView;
	Ref<Tavro::EnrageAlertView> EnrageAlertView;
	Ref<Tavro::CameraRay> CameraRay;
	const std::shared_ptr<Tavro::CombatRecorder> CombatRecorder = std::make_shared<Tavro::CombatRecorder>();
	bool IsRunning = false;
	/// How the present stage ended, as far as it was shown.
	DungeonState CombatResult = DungeonState::None;
	SceneType BgSceneType = SceneType::None;

	// Overridden by each kind of fight

	virtual Tavro::CombatViewType CombatViewType() const { return Tavro::CombatViewType::Undefined; }
	/// The kind of fight whose steps it takes from the dungeon manager.
	virtual DungeonType FightKind() const = 0;
	virtual std::string UiViewKey() const { return "UI/Combat/AdventureUiCanvas"; }
	virtual std::string ModelViewKey() const { return "UI/Combat/CombatModelView"; }
	virtual bool UseCameraRotation() const { return true; }
	virtual uint64_t CurrentStageUid();
	virtual void Init();
	virtual void HideUi();
	virtual void ShowUi();
	virtual int GetBossHpStackCount(uint64_t /*bossUid*/) const { return 1; }
	virtual bool InitUiView(Ref<Object> uiCanvasGo);
	virtual void UpdatePartyView(const MemberInfoList &newMemberInfos);
	virtual SceneType GetBgSceneType(const GameData::ArtAreaInfoSpec *areaInfoSpec) const;
	virtual const GameData::ArtAreaInfoSpec *GetAreaInfo() const { return nullptr; }
	virtual void PlayStageBgm(const GameData::ArtAreaInfoSpec * /*spec*/) {}
	virtual void OnLoadDungeonBgScene(Ref<CombatBgSceneRoot> dungeonBgSceneRoot);
	virtual void ConnectToCombatServer() {}
	virtual bool IsDmConnected() const { return Dm().IsConnected(); }
	/// The next step to show; null when none is due.
	virtual Step UpdateDungeonState() { return Dm().UpdateState(FightKind()); }
	/// Whether a step belongs to the same fight as the last one.
	virtual bool IsValidDungeonLogNode(const Step &currentLog, const Step &lastLog) const;
	virtual void CheckStartingInCombat() {}
	virtual void OnResumeWithConnection();
	virtual void OnDungeonStateChanged(DungeonState current, DungeonState previous);
	/// Shows a step and says how long it lasts, in milliseconds.
	virtual uint64_t ApplyDungeonStateResult(const Step &result);
	virtual void InitStage();
	virtual void EnterStage();
	virtual void EnterCombat();
	virtual void OnPartyUnitUpdate(const std::string & /*joinUnitObjectId*/, const std::string & /*leaveUnitObjectId*/) {}
	virtual void Exploration();
	/// False while the fight has nobody to show.
	virtual bool InitCharacters();
	virtual void InitMonsters();
	virtual void RewardComplete();
	virtual void GetStageReward() {}
	virtual void StopDungeon() {}
	virtual void MoveToWorldmap() {}
	virtual void OpenCombatRecordPopup();

	// For screens and effects

	/// Begins to show the fight.
	void Run();
	/// Called when the player enters the fight, and when he leaves it for another scene.
	void Enable();
	void Disable();
	void ApplicationResume();
	void ResetCombatViewManager();
	void ReleaseCharacters();
	void ReleaseMonsters();
	void SummonMinions(const std::vector<ObjectId> &minionIds, bool isCharacterMinions);
	void SetCameraRotator(Ref<CameraRotator> cameraRotator);
	void SetAllowedCameraAngles(const std::vector<Vec2> &allowedAngles, const std::vector<Vec2> &blockedAngles);
	void ShowHpCanvas(bool show);
	void ShowEnrageAlertView(bool visible);
	/// Gives the screen over to a boss's entrance, or restores it.
	void SetBossAppearance(bool set);
	static uint64_t GetBossUid(uint64_t stageUid);
	void CheckHideBossAppearance();
	void UpdateCombatStatus();
	void PlaySctGoldAndExp(int goldDelta, int expDelta, int levelDelta);
	void ShowExitButton();
	void OpenCombatLogViewerPopup();
	/// Keeps the connection alive, every ten seconds or when forced to.
	void CheckDmConnection(bool force);
	/// Skips the steps of a former fight or stage.
	void PreExecute();

	// Switches for developers

	void TestShowUiGo(bool visible);
	void TestShowDungeonBg(bool visible);
	void TestShowDungeonBgShadows(bool visible);
	void TestShowVolume(bool visible);
	/// 0 and 2: off; 1: the narrowest bloom; 3: the widest.
	void TestBloom(int bloomQuality);

	static DungeonManager &Dm() { return DungeonManager::Instance(); }
	bool IsAllViewsReady() const { return _isUiViewReady && _isModelViewReady; }
	bool IsLoadingComplete() const;
	DungeonState PreviousDungeonState() const { return _prevResult ? _prevResult->DungeonState : DungeonState::None; }
	std::string CurrentStageName();
	uint64_t DungeonUid();
	Ref<DungeonBackground> DungeonBg() const { return _dungeonBg; }
	bool IsDungeonBgReady() const { return bool(_dungeonBg); }

	void OnDestroy() override;

protected:
	void LoadDungeonBgScene(bool showLoading);
	/// The party goes on; what is left of the monsters falls or fades.
	void StageCompleted();
	void Win();
	void Lose();

	std::string StateLog;

private:
	void InitModelView(Ref<Object> modelViewGo);
	void LookAtBattlefield();
	void InvalidatePointLights();
	Routine Execute();
	Routine Explore(bool hasCharacters);
	Routine CrtStageCompleted(bool hasWon);
	uint64_t ExecuteDungeonLogNode();

	Step _prevResult;
	Ref<CombatBgSceneRoot> _combatBgSceneRoot;
	Ref<DungeonBackground> _dungeonBg;
	Ref<CameraRotator> _cameraRotator;
	RoutineHandle _executeCoroutine;
	bool _isUiViewReady = false, _isModelViewReady = false, _bossAppearance = false, _stageCompleteLocked = false;
	uint64_t _stageUid = 0, _dungeonUid = 0, _dmConnectionTimestamp = 0;
	Event<const MemberInfoList &, const MemberInfoList &>::Token _onMembers = 0;
	Event<const std::string &, const std::string &>::Token _onUnit = 0;
};

} // namespace Tavro
