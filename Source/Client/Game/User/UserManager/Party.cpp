#include "Client/Game/User/Loadouts/CombatSettingManager.h"
#include "Client/Game/User/UserManager/UserManager.h"
#include "Rules/Parties.h"
#include "Rules/Social.h"
#include "Utils/Find.h"

// The party, friends and notes.

namespace Tavro {

using google::protobuf::RepeatedPtrField;

void UserManager::UpdatePartyInfo()
{
	if(!Party)
		return;
	AdventureChapterUid = Party->ChapterUid();
	AdventureDungeonUid = Party->DungeonUid();
	AdventureStageUid = Party->StageUid();
	IsSoloParty = MemberInfos.size() == 1;
	IsPartyLeader = IsSoloParty || CheckPartyLeader(CharacterId, Party.get());
	IsPartyManager = !IsSoloParty && CheckPartyManager(CharacterId, Party.get());

	constexpr AnalyticEvent completed[] = {AnalyticEvent::Ch1Complete, AnalyticEvent::Ch2Complete, AnalyticEvent::Ch3Complete,
	                                       AnalyticEvent::Ch4Complete};
	const uint32_t chapter = AdventureChapterIndex(AdventureChapterUid);
	if(chapter >= 2 && chapter - 2 < std::size(completed))
		SendAnalyticEvent(completed[chapter - 2]);
}

Record<Protocol::MemberInfo> UserManager::CurrentMemberInfo() const
{
	return CharacterId.empty() ? nullptr : GetMember(CharacterId);
}

Record<Protocol::MemberInfo> UserManager::GetMember(int index) const
{
	return index >= 0 && size_t(index) < MemberInfos.size() ? MemberInfos[index] : nullptr;
}

Record<Protocol::MemberInfo> UserManager::GetMember(std::string_view characterId) const
{
	// Of two entries with one id the later counts.
	const auto found = std::find_if(MemberInfos.rbegin(), MemberInfos.rend(), [characterId](const auto &member) {
		return member->HasCharacter() && member->Character().Dbid() == characterId;
	});
	return found == MemberInfos.rend() ? nullptr : *found;
}

static Record<DBCharacter> CharacterOf(const std::shared_ptr<Managers::PartyMemberInfo> &member)
{
	return member ? member->Character : nullptr;
}

Record<DBCharacter> UserManager::GetPartyCharacter(std::string_view characterId) const
{
	return CharacterOf(CombatSettingManager::Instance().GetPartyInfo(characterId));
}

Record<DBCharacter> UserManager::GetPartyCharacter(int index) const
{
	return CharacterOf(CombatSettingManager::Instance().GetPartyInfo(index));
}

bool UserManager::IsMyPartyMember(std::string_view characterId) const
{
	return Party && IsMember(*Party, characterId);
}

bool UserManager::CheckIfMyParty(const DBParty &party) const
{
	return !party.Dbid().empty() && IsMember(party, CharacterId);
}

bool UserManager::CheckPartyLeader(std::string_view characterId, const DBParty *party)
{
	return party && IsCaptain(*party, characterId);
}

bool UserManager::CheckPartyManager(std::string_view characterId, const DBParty *party)
{
	return party && IsManager(*party, characterId);
}

const UserManager::ProcessCounts *UserManager::GetPartyProcess(std::string_view characterId) const
{
	return FindIn(_partyProcess, characterId);
}

void UserManager::SetCharacterParties(const RepeatedPtrField<DBParty> &parties)
{
	CharacterParties.clear();
	for(const DBParty &party : parties)
		CharacterParties.push_back(std::make_shared<DBParty>(party));
}

Record<DBParty> UserManager::GetCharacterParty(std::string_view characterId) const
{
	for(const auto &party : CharacterParties)
		if(IsMember(*party, characterId))
			return party;
	return nullptr;
}

RecordList<Protocol::FriendInfo> UserManager::FriendList() const
{
	return FriendsOfState(Tavro::IsFriend);
}

RecordList<Protocol::FriendInfo> UserManager::FriendRequestList() const
{
	return FriendsOfState(IsRequest);
}

RecordList<Protocol::FriendInfo> UserManager::FriendsOfState(bool (*isInState)(const DBFriend &)) const
{
	RecordList<FriendInfo> friends;
	for(const auto &[dbid, info] : FriendDict)
		if(isInState(info->Friend()))
			friends.push_back(info);
	return friends;
}

bool UserManager::IsFriend(std::string_view characterId) const
{
	return !characterId.empty() && std::any_of(FriendDict.begin(), FriendDict.end(), [characterId](const auto &entry) {
		return Tavro::IsFriend(entry.second->Friend()) && entry.second->Character().Dbid() == characterId;
	});
}

void UserManager::AddFriendInfo(const Record<FriendInfo> &info)
{
	if(const std::string &dbid = info->Friend().Dbid(); !dbid.empty())
		FriendDict[dbid] = info;
}

void UserManager::UpdateFriendInfo(const DBFriend &record)
{
	if(auto *held = FriendDict.Find(record.Dbid())) {
		auto info = std::make_shared<FriendInfo>(**held);
		*info->MutableFriend() = record;
		*held = std::move(info);
	}
}

void UserManager::UpdateNotes()
{
	NoteMap.Clear();
	for(const auto &note : Notes) {
		auto &conversation = NoteMap[GetPartner(*note, CharacterId).CharacterId];
		if(!conversation)
			conversation = std::make_shared<NoteFriend>(GetPartner(*note, CharacterId));
		conversation->Add(note);
	}
	OnNoteUpdate(Notes);
}

void NoteFriend::Add(const Record<DBNote> &note)
{
	if(note->Delete())
		return;
	UnreadCount += IsNew(*note);
	LastMessage = note->Message();
	LastTimestamp = note->SendTimestamp();
	Notes.push_back(note);
}

} // namespace Tavro
