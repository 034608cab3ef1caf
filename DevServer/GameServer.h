#pragma once

#include "DevServer/Gifts.h"

#include <functional>
#include <memory>

namespace Tavro::StandIn {

class CombatServer;
class GameServer;

/// Thrown by a handler that refuses a request. Nothing that it has changed by then remains.
struct Refusal {
	Protocol::ResponseInfo::ErrorCode Code;
};

/// One request on its way: who asks, and for which character.
struct Visit {
	GameServer &Server;
	StandIn::Ledger &Ledger;
	StandIn::Account *Account = nullptr;
	StandIn::Hero *Hero = nullptr;

	Protocol::ResCharacterSelect &State() const { return Hero->State; }
	DBSchema::DBCharacter &Character() const { return *Hero->State.MutableCharacter(); }
};

/// Answers the requests of the game. Each has a small handler, which only changes what the server remembers of the
/// character; what the answer says of it is found out by comparing before and after:
///
///     server.On<ReqCharacterSaveSettingItem>([](Visit &visit, const auto &request, auto &) {
///         Put(*visit.State().MutableSettingItems(), request.SettingItem());
///     });
///
/// Fields that the handler fills itself stay as they are. Paths without a handler get an answer without content, which
/// leaves the client's records alone.
class GameServer {
public:
	GameServer();

	/// The text of an answer to the text of a request: "/user/signin".
	std::string Answer(std::string_view path, std::string_view text);

	enum class Asker { Character, Account, Anybody };
	/// For requests about one of the player's characters, unless they say otherwise.
	template <class Request, class F> void On(F handler, Asker asker = Asker::Character)
	{
		Add(Request::default_instance(), Request::Answer::default_instance(), asker,
		    [handler](Visit &visit, const google::protobuf::Message &request, google::protobuf::Message &answer) {
			    handler(visit, static_cast<const Request &>(request), static_cast<typename Request::Answer &>(answer));
		    });
	}
	/// For requests that only want to know how things stand.
	template <class... Request> void Show()
	{
		(On<Request>([](Visit &, const auto &, auto &) {}), ...);
	}

	StandIn::Ledger Ledger;
	StandIn::Gifts Gifts{Ledger};
	/// What the content server has.
	Protocol::ResRevisionInfo Revisions;
	/// New characters may choose the league that is running.
	bool HasLeagues = false;
	/// Where fights take place; none when nobody runs them.
	CombatServer *Combat = nullptr;
	std::string CombatHost = "127.0.0.1";
	int CombatPort = 0;
	/// Something that is worth keeping has changed since this was last cleared.
	bool HasChanged = false;

	/// How the members of a party, or their fights, came to be: brings it to all of them.
	void ShareParty(Hero &hero);
	/// What the members of a party know of each other.
	Protocol::MemberInfo Describe(const Hero &hero);
	/// Whatever the character has gained or lost since shows in its combat points.
	void Weigh(Hero &hero);

private:
	using Handler = std::function<void(Visit &, const google::protobuf::Message &, google::protobuf::Message &)>;
	struct Entry {
		const google::protobuf::Message &Request, &Answer;
		Asker WhoAsks;
		Handler Handle;
	};

	void Add(const google::protobuf::Message &request, const google::protobuf::Message &answer, Asker asker, Handler handler);
	void Handle(const Entry &entry, const std::string &bytes, Protocol::ResMultiItems &envelope);

	std::map<std::string, Entry, std::less<>> _entries;
};

} // namespace Tavro::StandIn
