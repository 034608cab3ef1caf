#pragma once

#include "Client/Game/User/Records.h"
#include "Engine/Objects/Component.h"
#include "GameLogic/ObjectId.h"
#include "Utils/Callback.h"
#include "Utils/EnumNames.h"

namespace Tavro {

class MessagePopup;

/// Why the client connects to the combat server.
NAMED_ENUM(ConnectState, None = 0, Connect = 1, AutoReconnect = 2, UserReconnect = 3, AutoReconnectExceptCombatScene = 4)

/// Where the connection to the combat server stands. UserManager takes it through three steps:
///   asking    `StartRequest` is under way at the game server, whose answer names the `Room`;
///   joining   the socket connects and joins that room, and `Joining` says why;
///   joined    `Joining` is None again.
/// A failure at any step, or the loss of a joined room, leads back to asking, and `Retries` says how: once without a question,
/// three times after asking the player, and then the game restarts.
struct CombatSession {
	enum class Retry { None, Automatic, FirstQuestion, SecondQuestion, LastQuestion, GivenUp };

	/// Counts the automatic retry. False when it, or a question, has been used since the last connection that stood.
	bool TakeAutomaticRetry();
	/// Counts a question to the player. False when the last one has been asked.
	bool TakeQuestion();

	/// The sequence number of the last request for a room.
	uint32_t StartRequest = 0;
	/// None until the game server has named one.
	Record<Protocol::CombatServerInfo> Room;
	ConnectState Joining = ConnectState::None;
	Retry Retries = Retry::None;
	/// The question about the connection, or the notice of its state, that was opened last.
	Ref<MessagePopup> Question;
	bool IsAsking() const;

	/// The paid fight that waits for the connection, if any, and for how many seconds it has done so.
	Callback<> JoinFight, OnFightFailure;
	float Waited = 0;
	/// The fight of the former connection. Who joins the same one again keeps his scene.
	ObjectId LeftDungeonId;
};

} // namespace Tavro
