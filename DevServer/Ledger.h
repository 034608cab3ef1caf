#pragma once

#include <protocol.pb.h>

#include <deque>
#include <filesystem>
#include <map>
#include <optional>
#include <string>

namespace Tavro::StandIn {

/// A character with all it has. It is kept as the very answer that its player gets when he chooses it, so whatever the
/// protocol can tell of a character has its place here already.
struct Hero {
	Protocol::ResCharacterSelect State;

	/// What isn't told with it: the goods of the shops, letters.
	Protocol::ResShopItemList Shops;
	Protocol::ResMailList Mail;
	/// Its place in the arena, and its fights there, the latest first.
	Protocol::ResArenaInfo Arena;

	/// Parties that have asked for the character, and those that it has asked. They last as long as the program.
	std::vector<DBSchema::DBPartyInvite> Invites;
	std::vector<DBSchema::DBPartyRequest> Applications;

	const std::string &Id() const { return State.Character().Dbid(); }
	const std::string &PartyId() const { return State.Party().Dbid(); }

	/// A fight that the combat server has reported, and whose reward nobody has asked for yet.
	struct Result {
		uint64_t StageUid = 0;
		bool IsWin = false;
		int64_t Damage = 0;
	};
	std::deque<Result> Results;
	/// The same for the last fight off the road.
	std::optional<Result> SideResult;
};

/// A player: the account, its settings and, while the player is there, its token.
struct Account {
	Protocol::ResUserSignIn State;

	const std::string &Id() const { return State.User().Dbid(); }
};

/// Everything that the server remembers. It lives in memory, and in a file when somebody wants it kept.
class Ledger {
public:
	std::map<std::string, Account> Accounts;
	std::map<std::string, Hero> Heroes;

	/// "C7": no other record has it.
	std::string NewId(const char *kind) { return kind + std::to_string(++_lastId); }
	Account *FindAccount(const std::function<bool(const DBSchema::DBUser &)> &isWanted);
	Hero *FindHero(const std::string &id);
	std::vector<Hero *> HeroesOf(const Account &account);
	/// The members of the hero's party, in its order.
	std::vector<Hero *> PartyOf(const Hero &hero);

	/// False when the file is there and can't be read.
	bool Load(const std::filesystem::path &file);
	bool Save(const std::filesystem::path &file) const;

private:
	uint64_t _lastId = 0;
};

} // namespace Tavro::StandIn
