#pragma once

#include "Players/AutoPlayer.h"

#include <deque>
#include <random>

namespace Tavro {

/// Somebody who can't keep his fingers still: he taps what can be tapped, rather what he hasn't tried yet, also twice and
/// for long; he drags, presses the back key and writes odd things. Meanwhile the server is slow at times, refuses, or loses
/// an answer. The same seed gives the same evening.
class Restless {
public:
	Restless(AutoPlayer &player, unsigned seed);
	~Restless();

	void Play(int moves);
	/// The server is well again, and he leaves whatever he is in by the ways that a player has, from the launcher if need
	/// be, until he sees the fight on the road between both bars. Throws `Stuck` where there is no way.
	void FindBack();

	/// The last things that he did, for who has to find out what happened.
	std::string Trail() const;
	/// How often he has tried each control: "MailboxPopup/CloseButton".
	std::map<std::string, int> Tried;

private:
	struct Control {
		Ref<Object> Body;
		std::string Name;
	};

	/// What a finger can reach now.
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
	/// Below `count`. The distributions of the library are not the same everywhere.
	int Roll(size_t count) { return int(_chance() % count); }
	Vec2 Anywhere();

	AutoPlayer &_player;
	std::mt19937 _chance;
	std::deque<std::string> _trail;
	std::string _last;
	bool _isServerMoody = false;
};

} // namespace Tavro
