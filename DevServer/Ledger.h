#pragma once

#include <protocol.pb.h>

#include <deque>
#include <filesystem>
#include <functional>
#include <map>
#include <set>
#include <string>

namespace Tavro::StandIn {

/// A character with all its data. It is stored as the answer to selecting the character, so every field that the protocol has for
/// a character exists here already.
struct Hero {
	Protocol::ResCharacterSelect State;
	/// The state at the last answer to the player, who has yet to hear what the time and the party have changed since. Not saved.
	Protocol::ResCharacterSelect Told;
	/// The party's loadouts for bosses that others have replaced since the player last opened or saved them. His screen may still
	/// show any of them. Not saved.
	std::vector<DBSchema::DBCharacterCoPartySetting> ReplacedLoadouts;

	/// Data that is not part of that answer: shop goods and mail.
	Protocol::ResShopItemList Shops;
	Protocol::ResMailList Mail;
	/// Arena rank and match history, the latest match first.
	Protocol::ResArenaInfo Arena;

	/// Party invitations received and join requests sent.
	std::vector<DBSchema::DBPartyInvite> Invites;
	std::vector<DBSchema::DBPartyRequest> Applications;

	const std::string &Id() const { return State.Character().Dbid(); }
	const std::string &PartyId() const { return State.Party().Dbid(); }

	/// A fight result from the combat server whose reward has not been claimed yet.
	struct Result {
		uint64_t StageUid = 0;
		bool IsWin = false;
		bool IsChallenge = false, HasNewChapter = false;
	};
	std::deque<Result> Results;

	/// A fight outside the adventure, from its start until the player has its result.
	struct Try {
		enum { Paid, Joined, GivenBack, Lost, Won } State = Paid;
		/// Undoes what the start has cost.
		std::function<void(Hero &)> GiveBack;
	};
	/// By the id of the dungeon's setting, or a duel's key. They are not saved: the server settles them before it ends.
	std::map<std::string, Try> Tries;
};

/// A player: the account, its settings and, while signed in, its token.
struct Account {
	Protocol::ResUserSignIn State;

	const std::string &Id() const { return State.User().Dbid(); }
};

/// The server's database: in memory, and optionally saved to a file.
class Ledger {
public:
	std::map<std::string, Account> Accounts;
	std::map<std::string, Hero> Heroes;
	/// The receipts of all purchases, with the product's uid. Each pays once.
	std::set<std::pair<uint64_t, std::string>> Receipts;

	/// A new unique record id, such as "C7".
	std::string NewId(const char *kind) { return kind + std::to_string(++_lastId); }
	Account *FindAccount(const std::function<bool(const DBSchema::DBUser &)> &isWanted);
	Hero *FindHero(const std::string &id);
	std::vector<Hero *> HeroesOf(const Account &account);
	/// The members of the hero's party, in its order.
	std::vector<Hero *> PartyOf(const Hero &hero);
	/// The language of the account's last sign-in; empty before the first one, and for bots.
	std::string LanguageOf(const Hero &hero) const;

	/// False when the file exists but is unreadable.
	bool Load(const std::filesystem::path &file);
	bool Save(const std::filesystem::path &file) const;

private:
	uint64_t _lastId = 0;
};

} // namespace Tavro::StandIn
