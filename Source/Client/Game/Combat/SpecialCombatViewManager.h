#pragma once

#include "Client/Game/Combat/CombatViewManager.h"
#include "Client/UI/Screens/Surroundings.h"

namespace Tavro {

class MessagePopup;

/// The base of the fights outside the adventure: dungeon, world boss, rift, arena. Each takes the whole screen, is fought once,
/// and ends on the world map, whether it was finished, given up, refused or disconnected.
class SpecialCombatViewManager : public CombatViewManager {
public:
	void Describe(Description &d) override;
	void OnFrame(float) override;

	bool UseCameraRotation() const override { return false; }
	void Init() override;
	/// Asks whether to leave the fight or the game.
	void ConnectToCombatServer() override;
	void OnDungeonStateChanged(DungeonState current, DungeonState previous) override;
	bool InitCharacters() override;
	/// A fight whose reward is paid needs no further request.
	void RewardComplete() override;
	void StopDungeon() override;
	void MoveToWorldmap() override;

	/// The server has sent the result.
	bool IsFinished() const { return _isFinished; }
	/// The fight is won or lost, and the result follows: in a few seconds, or when it is asked for again.
	bool AwaitsResult() const;
	/// The open question whether to leave the fight. It closes once the fight is decided.
	Ref<MessagePopup> LeaveQuestion;

protected:
	/// Tells the server that the player gives up; its answer leads to `OnStopped`.
	virtual void RequestStop() = 0;
	void OnStopped();
	/// The game server has refused the result. Leaving asks for it once more.
	void OnResultRefused(const char *mistake);
	/// Called before leaving the fight, to close what is shown over it.
	virtual void PutAway() {}
	/// The hero cheers, or complains.
	void PlayResultVoice() const;
	/// In place of `Exploration`, for a party that doesn't walk to its enemy.
	void StandReady();
	/// Called after `StandReady`, once the background is loaded.
	virtual void OnBattlefieldReady() {}

	bool _isFinished = false;

private:
	void AskToLeave(bool isRefused);
	Routine CrtPostExploration(bool hasCharacters);

	Surroundings _around;
	Ref<MessagePopup> _question;
	bool _isRefusalTold = false, _isRewardComplete = false, _isResultRefused = false, _hasLeft = false;
};

} // namespace Tavro
