#pragma once

#include "Players/AutoPlayer.h"

#include <deque>
#include <random>

namespace Tavro {

class ModalPopup;

/// A monkey tester: taps, double-taps and long-presses controls (preferring untried ones), drags, types odd text, and presses the
/// back key, often while the last press is still at work. Meanwhile the server is at times slow, refuses, or drops an answer. The
/// same seed gives the same run.
class Restless {
public:
	Restless(AutoPlayer &player, unsigned seed);
	~Restless();

	void Play(int moves);
	/// Stops the server faults and navigates back to the adventure with both bars shown, by the means that a player has, from the
	/// launcher if need be. Throws `Stuck` when that is impossible.
	void FindBack();

	/// The most recent actions, for diagnosing a failure.
	std::string Trail() const;
	/// How often each control was tried: "Lobby/MailBoxButton/Button".
	std::map<std::string, int> Tried;
	/// Records that differ between the client and the server, and requests that nobody asked for: the first of each kind, with
	/// the actions that led there.
	std::map<std::string, std::string> Faults;

private:
	struct Control {
		Ref<Object> Body;
		std::string Name;
	};

	/// The controls that can be tapped now, as far as the player has noticed them.
	std::vector<Control> Controls() const;
	const Control &Choose(const std::vector<Control> &controls);
	void Move();
	/// Ends the game, the hero's visit or his line to the fight.
	void BreakOff(int way);
	void WaitForMidnight();
	void Use(const Control &control);
	void LosePatience();
	void ChangeMind();
	void UpsetServer(const std::string &path);
	bool TapAnyOf(std::initializer_list<const char *> names);
	void StepIn();
	void StepBack();
	void Note(std::string deed);
	void Blame(const std::string &kind, const std::string &text);
	/// While an answer of the server is on its way.
	bool IsWaiting() const;
	/// While what came of the last press may still be on its way.
	bool IsPressAtWork() const;
	void CompareRecords();

	// What the player has pressed, and what came of it.
	void WatchControls();
	void CountPresses();
	void WatchBackKey();
	/// Whether the control has been there for half a second, so that a press on it is meant.
	bool IsKnown(const Object &control) const;
	void BeforeAnswer(const std::string &path);
	void AfterAnswer(const std::string &path);
	/// The hero's money and possessions, and how much the other players were sent, by name.
	std::map<std::string, int64_t> CountPossessions() const;
	/// A random number below `count`. The standard distributions differ between libraries, so none is used.
	int Roll(size_t count) { return int(_chance() % count); }
	Vec2 Anywhere();
	void TapAnywhere();

	AutoPlayer &_player;
	std::mt19937 _chance;
	/// Every run plays over midnight.
	int _movesToMidnight;
	std::deque<std::string> _trail;
	std::string _last;
	bool _isServerMoody = false;
	/// An answer was lost: the game shows an error and starts anew.
	bool _isOutOfTouch = false;

	struct Sight {
		Ref<Object> Screen;
		/// The frames in which it appeared and was last seen.
		int Since = 0, Last = 0;
	};
	/// The controls that the player knows, by path.
	std::map<std::string, Sight> _inSight;
	/// The controls that are there now, and since which frame.
	std::map<const Object *, int> _since;
	/// In which frame each popup and scene was last seen.
	std::map<const Object *, int> _screens;
	int _frame = 0, _lastPress = 0;
	/// 0 while no back key is to come.
	int _framesToBackKey = 0;
	/// The presses on controls that the player has seen, without those that a request has used up.
	int _presses = 0;
	/// During a tap at random, which is meant for whatever it hits, even if that has only just appeared.
	bool _takesAnything = false;
	Ref<ModalPopup> _topPopup;
	bool _isTopPopupOpen = false;
	std::map<std::string, int64_t> _possessions;
};

} // namespace Tavro
