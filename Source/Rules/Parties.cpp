#include "Rules/Parties.h"

#include "GameDataManager/Tables/TextDataManager.h"
#include "Utils/TavroTime.h"
#include "Utils/Utf8.h"

namespace Tavro {

using namespace DBSchema;
using namespace GameData;
using namespace std::chrono_literals;

std::array<PartySlot, 4> GetSlots(const DBParty &party)
{
	return {{{party.User0Id(), party.Character0Id(), party.User0JoinTimestamp()},
	         {party.User1Id(), party.Character1Id(), party.User1JoinTimestamp()},
	         {party.User2Id(), party.Character2Id(), party.User2JoinTimestamp()},
	         {party.User3Id(), party.Character3Id(), party.User3JoinTimestamp()}}};
}

bool IsMember(const DBParty &party, std::string_view characterId)
{
	return !characterId.empty() && (party.Character0Id() == characterId || party.Character1Id() == characterId ||
	                                party.Character2Id() == characterId || party.Character3Id() == characterId);
}

int GetMemberCount(const DBParty &party)
{
	return !party.User0Id().empty() + !party.User1Id().empty() + !party.User2Id().empty() + !party.User3Id().empty();
}

bool IsCaptain(const DBParty &party, std::string_view characterId)
{
	return !characterId.empty() &&
	       (party.CaptainCharacterId() == characterId || (GetMemberCount(party) == 1 && IsMember(party, characterId)));
}

bool IsManager(const DBParty &party, std::string_view characterId)
{
	const auto &managers = party.ManagerIds();
	return std::find(managers.begin(), managers.end(), characterId) != managers.end();
}

bool JoinedJustNow(const DBParty &party, std::string_view characterId)
{
	for(const PartySlot &slot : GetSlots(party))
		if(slot.CharacterId == characterId)
			return slot.JoinTimestamp && std::chrono::milliseconds(ElapsedMs(TavroTime::UtcNowULong(), slot.JoinTimestamp)) < 4h;
	return false;
}

std::string GetName(const DBParty &party)
{
	return !party.Name().empty()
	           ? party.Name()
	           : TavroString::Format(TextDataManager::GetText("lang.party.partyname"), party.CaptainCharacterNickname());
}

std::string GetDesc(const DBParty &party)
{
	return !party.Desc().empty() ? party.Desc() : TextDataManager::GetText("lang.party.partydesc");
}

PartyEntry GetEntry(const DBParty &party)
{
	return party.AcceptType() == "PPAT_Manual"   ? PartyEntry::Request
	       : party.ExposeType() == "PET_Private" ? PartyEntry::Password
	                                             : PartyEntry::Free;
}

bool IsPassword(std::string_view text)
{
	const size_t length = ToUtf16(text).size();
	return length >= 4 && length <= 8;
}

TakenRoles GetTakenRoles(std::span<const ClassType> members)
{
	const auto count = [members](ClassType type) { return std::count(members.begin(), members.end(), type); };
	return {count(CT_Warrior) > 0, count(CT_Rogue) + count(CT_Mage) > 1, count(CT_Druid) > 0};
}

} // namespace Tavro
