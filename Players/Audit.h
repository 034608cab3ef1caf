#pragma once

#include <string>
#include <vector>

namespace Tavro {

namespace StandIn {
struct Account;
struct Hero;
} // namespace StandIn

/// A value that the client shows otherwise than the server has it.
struct Difference {
	/// The kind of record and its field: "DBItem.count".
	std::string Place;
	/// With the record's id and both values.
	std::string Text;
};

/// Compares the client's records of every kind with what the server has told the player.
std::vector<Difference> CompareRecords(const StandIn::Hero &hero, const StandIn::Account &account);

} // namespace Tavro
