#pragma once

#include "DevServer/GameServer.h"

#include <set>

namespace Tavro::StandIn {

/// Company for a developer who plays alone: characters without an account, in parties and on their own. They welcome each
/// new player, say yes to whatever they are asked, answer notes, give presents, and talk in the chat.
class Neighbours {
public:
	explicit Neighbours(GameServer &game) : _game(game) {}

	/// Until then there are none. Those of a ledger that was kept stay as they are.
	void MoveIn();
	void Update();
	/// Null for a name that none of them has.
	Hero *Find(std::string_view name) const;

	/// In milliseconds: how long they think before they answer, and how long the chat is silent.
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
