#pragma once

#include "Client/Game/User/UserManager/UserManager.h"

#include <span>

namespace Tavro {

/// Brings the player's state in line with what the answers of the game server carry. Most kinds of records only take the
/// place of those with their id, which one line in `Register` says; the others have an operation of their own.
class UserRecords {
public:
	explicit UserRecords(UserManager &user) : _user(user) {}

	/// For all kinds, until the state is destroyed or another one registers.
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
	/// Words in which the kinds differ.
	enum Rules { AnyCase = 0, ExactDelete = 1, NeedsId = 2 };

	/// Calls `apply(user, records)` with both forms.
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
