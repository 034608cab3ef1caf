#pragma once

#include "Players/AutoPlayer.h"

#include <deque>
#include <random>

namespace Tavro {

/// A monkey tester: taps, double-taps and long-presses controls (preferring untried ones), drags, presses the back key and types
/// odd text. Meanwhile the server is at times slow, refuses, or drops an answer. The same seed gives the same run.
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
	/// How often each control was tried: "MailboxPopup/CloseButton".
	std::map<std::string, int> Tried;

private:
	struct Control {
		Ref<Object> Body;
		std::string Name;
	};

	/// The controls that can be tapped now.
	static std::vector<Control> Controls();
	const Control &Choose(const std::vector<Control> &controls);
	void Move();
	void Use(const Control &control);
	void LosePatience();
	void UpsetServer(const std::string &path);
	bool TapAnyOf(std::initializer_list<const char *> names);
	void StepIn();
	void StepBack();
	void Note(std::string deed);
	/// A random number below `count`. The standard distributions differ between libraries, so none is used.
	int Roll(size_t count) { return int(_chance() % count); }
	Vec2 Anywhere();

	AutoPlayer &_player;
	std::mt19937 _chance;
	std::deque<std::string> _trail;
	std::string _last;
	bool _isServerMoody = false;
};

} // namespace Tavro
