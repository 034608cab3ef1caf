#pragma once

#include "Client/Game/Combat/CombatViewManager.h"
#include "Client/UI/Screens/Errand.h"
#include "Client/UI/Screens/Surroundings.h"

namespace Tavro {

class MessagePopup;

/// The base of the fights outside the adventure: dungeon, world boss, rift, arena. Each takes the whole screen, is fought once,
/// and ends on the world map, whether it was finished, given up, refused or disconnected.
class SpecialCombatViewManager : public CombatViewManager {
public:
	void OnFrame(float) override;

	bool UseCameraRotation() const override { return false; }
	void Init() override;
	/// Asks whether to leave the fight or the game.
	void ConnectToCombatServer() override;
	/// Passes over most of what happened while the game was in the background.
	Step UpdateDungeonState() override;
	void OnDungeonStateChanged(DungeonState current, DungeonState previous) override;
	bool InitCharacters() override;
	void OnResumeWithConnection() override;
	void RewardComplete() override;
	/// Leaves the fight, after a question if that loses it.
	void AskToLeave();
	void StopDungeon() override;
	void MoveToWorldmap() override;

protected:
	/// Tells the server that the player gives up; its answer leads to `OnStopped`.
	virtual void RequestStop() = 0;
	void OnStopped();
	/// For `GetStageReward`: `show` gets the game server's answer, and `mistake` is logged if there is none. `hasWon` reads from
	/// it how a fight ended that the player gave up after the connection was lost. Empty while another request is pending.
	template <class Answer>
	auto AwaitResult(std::function<void(const Answer &)> show, std::function<bool(const Answer &)> hasWon, const char *mistake)
	{
		const auto onAnswer = [=, this](const Answer &answer) {
			if(IsGivenUp())
				CombatResult = hasWon(answer) ? DungeonState::Win : DungeonState::Lose;
			OnResult();
			show(answer);
		};
		return _finish.Begin<Answer>(onAnswer, [=, this] { OnResultRefused(mistake); });
	}
	/// False when the connection was lost before the end: then the client knows only a part of the damage.
	bool HasSeenEnd() const { return PreviousDungeonState() >= DungeonState::Win; }
	/// The result has been shown, or there is none.
	bool IsOver() const { return _course >= Course::Over; }
	bool HasLeft() const { return _course == Course::Left; }
	/// Called before leaving the fight, to close what is shown over it.
	virtual void PutAway() {}
	/// In place of `Exploration`, for a party that doesn't walk to its enemy.
	void StandReady();
	/// Called after `StandReady`, once the background is loaded.
	virtual void OnBattlefieldReady() {}

	Errand _stop;

private:
	/// How far the fight has come. What a lost connection means, and what leaving does, follows from it.
	enum class Course {
		/// On the way there, too, and while the hero cheers.
		Fighting,
		/// The game server has been asked for the result.
		Asked,
		/// It has refused the result, and will be asked once more.
		Refused,
		Over,
		Left
	};

	bool IsUndecided() const;
	/// The server has sent nothing for longer than any pause of a fight, though the connection stands.
	bool IsSilent() const;
	/// The player has left the fight to its fate after the connection was lost or went silent.
	bool IsGivenUp() const { return _course >= Course::Asked && CombatResult == DungeonState::None; }
	void OfferWayOut();
	void GiveUp();
	void OnResult();
	void OnResultRefused(const char *mistake);
	Routine CrtPostExploration(bool hasCharacters);

	Course _course = Course::Fighting;
	Errand _finish;
	Surroundings _around;
	Ref<MessagePopup> _leaveQuestion;
};

} // namespace Tavro
