#pragma once

#include "Client/Game/User/UserManager/UserManager.h"

#include <span>

namespace Tavro {

/// Applies the records in the game server's answers to the player's state. Most kinds just replace the record with the same id,
/// which takes one line in `Register`; the others have their own operation.
class UserRecords {
public:
	explicit UserRecords(UserManager &user) : _user(user) {}

	/// Registers the handlers of all record kinds. They last until the state is destroyed or another one registers.
	void Register() const;

	void OnPacketDbUpdateUser(const DBUser &record) const;
	void OnPacketDbUpdateCharacter(const DBCharacter &record) const;
	void OnPacketDbUpdateParty(const DBParty &record) const;

private:
	/// Records of an answer: a lone one, or a list, which may be empty.
	template <class T> struct Arrived : std::span<const T *const> {
		bool IsList;
	};
	using After = void (*)(UserManager &);
	/// Flags for how the kinds of records differ.
	enum Rules { AnyCase = 0, ExactDelete = 1, NeedsId = 2 };

	/// Registers `apply(user, records)` for a single record and for a list.
	template <class T, class F> void Receive(F apply) const;
	template <class T> void One(Record<T> UserManager::*held, After after = nullptr) const;
	template <class T> void List(RecordList<T> UserManager::*held, After after = nullptr, int rules = AnyCase) const;
	template <class T> static void Merge(RecordList<T> &held, std::span<const T *const> records, int rules = AnyCase);

	void RegisterLoadouts() const;
	void RegisterSocial() const;
	void RegisterDungeons() const;
	void OnPacketDbUpdateMemberInfo(const google::protobuf::RepeatedPtrField<Protocol::MemberInfo> &members) const;
	void OnPacketDbUpdateFriendInfo(const Protocol::FriendInfo &info) const;
	void OnPacketDbUpdateResourceChanges(const Protocol::ResourceChanges &changes) const;
	void OnPacketDbUpdateTutorialProcess(const google::protobuf::RepeatedPtrField<Protocol::TutorialProcess> &processes) const;
	void OnPacketDbUpdateCharacterCombatPointChange(const Protocol::CharacterCombatPointChange &change) const;

	UserManager &_user;
};

} // namespace Tavro
