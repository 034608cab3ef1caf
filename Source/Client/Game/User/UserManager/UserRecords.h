#pragma once

#include "Client/Game/User/UserManager/UserManager.h"

#include <span>

namespace Tavro {

/// Applies the records in the game server's answers to the player's state. Most kinds just replace the record with the same id,
/// which takes one line in `Register`; the others have an operation of their own.
class UserRecords {
public:
	explicit UserRecords(UserManager &user) : _user(user) {}

	/// Registers the handlers of all record kinds. They last until the state is destroyed or another one registers.
	void Register() const;

	void OnPacketDbUpdateUser(const DBUser &record) const;
	void OnPacketDbUpdateCharacter(const DBCharacter &record, bool isCurrent = true) const;
	void OnPacketDbUpdateParty(const DBParty &record) const;

private:
	/// Records of an answer: a lone one, or a list, which may be empty.
	template <class T> struct Arrived : std::span<const T *const> {
		bool IsList;
	};
	template <class T> using Repeated = google::protobuf::RepeatedPtrField<T>;
	using After = void (*)(UserManager &);
	/// Flags for how the kinds of records differ.
	enum Rules { AnyCase = 0, ExactDelete = 1, NeedsId = 2 };

	/// Registers an operation for exactly what it takes: a record, a list or a whole answer.
	template <class T> void Receive(void (UserRecords::*operation)(const T &) const) const;
	/// Registers an operation for a single record and for a list.
	template <class T> void Receive(void (UserRecords::*operation)(const Arrived<T> &) const) const;
	template <class T, class F> void ReceiveBoth(F apply) const;
	template <class T> void One(Record<T> UserManager::*held, After after = nullptr) const;
	template <class T> void List(RecordList<T> UserManager::*held, After after = nullptr, int rules = AnyCase) const;
	template <class T> static void Merge(RecordList<T> &held, std::span<const T *const> records, int rules = AnyCase);

	void RegisterPossessions() const;
	void RegisterGoals() const;
	void RegisterSocial() const;
	void RegisterDungeons() const;

	void OnCharacterSelect(const Protocol::ResCharacterSelect &answer) const;
	void OnPacketDbUpdateCharacters(const Arrived<DBCharacter> &characters) const;
	void OnPacketDbUpdateResourceChanges(const Protocol::ResourceChanges &changes) const;
	void OnPacketDbUpdateTutorialProcess(const Repeated<Protocol::TutorialProcess> &processes) const;
	void OnPacketDbUpdateCharacterCombatPointChange(const Protocol::CharacterCombatPointChange &change) const;

	void OnPacketDbUpdateEquips(const Arrived<DBEquip> &equips) const;
	void OnPacketDbUpdateItems(const Arrived<DBItem> &items) const;
	void OnPacketDbUpdateAlmanacCollections(const Arrived<DBAlmanacCollection> &collections) const;
	void OnPacketDbUpdateSkills(const Arrived<DBSkill> &skills) const;
	void OnPacketDbUpdateSkillSlots(const Arrived<DBSkillSlot> &slots) const;
	void OnPacketDbUpdateRelics(const Arrived<DBRelic> &relics) const;
	void OnPacketDbUpdateCharacterPresets(const Arrived<DBCharacterPreset> &presets) const;
	/// For each kind of fight there is a setting record.
	template <class Setting> void OnPacketDbUpdateCharacterSettings(const Arrived<Setting> &settings) const;

	void OnPacketDbUpdateMemberInfo(const Repeated<Protocol::MemberInfo> &members) const;
	void OnPacketDbUpdatePartyProcess(const Repeated<Protocol::PartyProcessInfo> &counters) const;
	void OnPacketDbUpdateBlocks(const Arrived<DBBlock> &blocks) const;
	void OnPacketDbUpdateFriendInfos(const Arrived<Protocol::FriendInfo> &infos) const;
	void OnPacketDbUpdateFriends(const Arrived<DBFriend> &friends) const;
	void OnPacketDbUpdateSeason(const Repeated<DBSeason> &seasons) const;

	void OnPacketDbUpdateInstanceProcesses(const Arrived<DBInstanceProcess> &runs) const;
	void OnPacketDbUpdateInstanceRifts(const Arrived<DBInstanceRift> &rifts) const;
	void OnPacketDbUpdateExplorations(const Arrived<DBExploration> &explorations) const;
	void OnPacketDbUpdateArenaInfo(const Arrived<DBArenaInfo> &infos) const;

	UserManager &_user;
};

} // namespace Tavro
