#pragma once

#include "DevServer/Gifts.h"

#include <deque>
#include <functional>
#include <memory>
#include <optional>

namespace Tavro::StandIn {

class CombatServer;
class GameServer;

/// Thrown by a handler to refuse a request. The hero is rolled back, so throw it before changing anything else.
struct Refusal {
	Protocol::ResponseInfo::ErrorCode Code;
};

/// The context of one request: the account that sent it, and the character that it is about.
struct Context {
	GameServer &Server;
	StandIn::Ledger &Ledger;
	StandIn::Account *Account = nullptr;
	StandIn::Hero *Hero = nullptr;

	Protocol::ResCharacterSelect &State() const { return Hero->State; }
	DBSchema::DBCharacter &Character() const { return *Hero->State.MutableCharacter(); }
};

/// The stand-in game server. Each request has a small handler, which only changes the character's stored state; the records in
/// the answer are found by comparing that state before and after:
///
///     server.On<ReqCharacterSaveSettingItem>([](Context &context, const auto &request, auto &) {
///         Put(*context.State().MutableSettingItems(), request.SettingItem());
///     });
///
/// Fields that the handler fills itself stay as they are. Paths without a handler get an answer without content, which
/// leaves the client's records alone.
class GameServer {
public:
	GameServer();

	/// Handles one serialized request and returns the serialized answer. `path` is like "/user/signin". A request that comes
	/// again, because its answer was lost on the way, gets its first answer and changes nothing.
	std::string Answer(std::string_view path, std::string_view text);

	enum class Asker { Character, Account, Anybody };
	/// Registers a request's handler. By default the request must name one of the player's characters.
	template <class Request, class F> void On(F handler, Asker asker = Asker::Character)
	{
		Add(Request::default_instance(), Request::Answer::default_instance(), asker,
		    [handler](Context &context, const google::protobuf::Message &request, google::protobuf::Message &answer) {
			    handler(context, static_cast<const Request &>(request), static_cast<typename Request::Answer &>(answer));
		    });
	}
	/// Registers a read-only request, which needs no handler.
	template <class... Request> void Show()
	{
		(On<Request>([](Context &, const auto &, auto &) {}), ...);
	}

	StandIn::Ledger Ledger;
	StandIn::Gifts Gifts{Ledger};
	/// The revisions of the content server's files.
	Protocol::ResRevisionInfo Revisions;
	/// New characters may choose the league that is running.
	bool HasLeagues = false;
	/// The combat server; null when there is none.
	CombatServer *Combat = nullptr;
	std::string CombatHost = "127.0.0.1";
	int CombatPort = 0;
	/// Dirty flag: the ledger has changes to save.
	bool HasChanged = false;

	/// Copies the party's state from this hero to all its members.
	void ShareParty(Hero &hero);
	/// The member info that the rest of the party sees of this hero.
	Protocol::MemberInfo Describe(const Hero &hero);
	/// Recomputes the character's combat points.
	void Weigh(Hero &hero);

private:
	using Handler = std::function<void(Context &, const google::protobuf::Message &, google::protobuf::Message &)>;
	struct Entry {
		const google::protobuf::Message &Request, &Answer;
		Asker WhoAsks;
		Handler Handle;
	};

	void Add(const google::protobuf::Message &request, const google::protobuf::Message &answer, Asker asker, Handler handler);
	std::string Work(std::string_view path, const std::optional<std::string> &bytes);
	void Handle(const Entry &entry, const std::string &bytes, Protocol::ResMultiItems &envelope);

	std::map<std::string, Entry, std::less<>> _entries;
	struct Answered {
		std::string Transaction, Answer;
	};
	/// The last answers, the newest at the end.
	std::deque<Answered> _answered;
};

} // namespace Tavro::StandIn
