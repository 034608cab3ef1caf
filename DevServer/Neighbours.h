#pragma once

#include "DevServer/GameServer.h"

#include <set>

namespace Tavro::StandIn {

/// Bots for a developer who plays alone: characters without an account, in parties and on their own. They welcome each new
/// player, accept every request, answer notes, give presents, and talk in the chat.
class Neighbours {
public:
	explicit Neighbours(GameServer &game) : _game(game) {}

	/// Creates the bots. Those already in a loaded ledger are left unchanged.
	void MoveIn();
	void Update();
	/// Null when no bot has this name.
	Hero *Find(std::string_view name) const;

	/// In milliseconds: the delay before a bot answers, and the pause between chat messages.
	static constexpr uint64_t Hesitation = 4000, Silence = 25'000;

private:
	struct Person;
	struct Band;
	static const Person People[];
	static const Band Bands[];

	void Add(const Person &person);
	void Form(const Band &band);
	bool IsNeighbour(const Hero *hero) const;
	void Welcome(Hero &player);
	void AnswerParties(Hero &hero);
	void AnswerFriends(Hero &player);
	void AnswerNotes(Hero &player);

	GameServer &_game;
	bool _hasMovedIn = false;
	std::set<std::string> _welcomed;
	uint64_t _lastLook = 0, _lastTalk = 0;
	size_t _talks = 0;
};

} // namespace Tavro::StandIn
