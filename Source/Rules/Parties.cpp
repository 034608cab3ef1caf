/*
 * Answers questions about a party from its record: who belongs to it and in what role, what it is
 * called, how one gets in and how far its activities have come. The record has numbered fields for
 * four places instead of a list; GetSlots gathers them for code that loops. A free place has an
 * empty id, so a search for an empty id must not succeed. Only JoinedJustNow depends on the clock
 * as well.
 */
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
	// Without the first test, an empty id would match a free place.
	return !characterId.empty() && (party.Character0Id() == characterId || party.Character1Id() == characterId ||
	                                party.Character2Id() == characterId || party.Character3Id() == characterId);
}

int GetMemberCount(const DBParty &party)
{
	// Counts users, not characters; each comparison adds 0 or 1.
	return !party.User0Id().empty() + !party.User1Id().empty() + !party.User2Id().empty() + !party.User3Id().empty();
}

bool IsCaptain(const DBParty &party, std::string_view characterId)
{
	return !characterId.empty() && party.CaptainCharacterId() == characterId;
}

bool IsManager(const DBParty &party, std::string_view characterId)
{
	const auto &managers = party.ManagerIds();
	// The list ends at a free place.
	const auto end = std::find(managers.begin(), managers.end(), "");
	// Because the search stops at the free place, an empty id is never found, and entries behind
	// that place don't count.
	return std::find(managers.begin(), end, characterId) != end;
}

bool JoinedJustNow(const DBParty &party, std::string_view characterId)
{
	// The first slot with this character decides. An unknown join time gives false, and so do
	// exactly four hours.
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
	// Manual acceptance comes first: a private party that uses it takes requests and asks for no
	// password. Other values of both settings mean free entry.
	return party.AcceptType() == "PPAT_Manual"   ? PartyEntry::Request
	       : party.ExposeType() == "PET_Private" ? PartyEntry::Password
	                                             : PartyEntry::Free;
}

bool IsPassword(std::string_view text)
{
	// A character outside the basic plane, such as most emoji, takes two units, so two of them
	// already reach the minimum.
	const size_t length = ToUtf16(text).size();
	return length >= 4 && length <= 8;
}

int MultiByteStringLength(std::string_view text)
{
	int length = 0;
	// "abé" has the length 4. A character that needs two UTF-16 units counts as four.
	ForEachUtf16(text, [&length](char16_t unit) { length += unit > 127 ? 2 : 1; });
	return length;
}

ProcessLevel GetProcessLevel(PartyProcessType type, uint32_t count, bool isOfParty)
{
	static constexpr struct {
		PartyProcessType type;
		bool isOfParty;
		/// Where the levels from the second on begin.
		std::array<uint32_t, 4> steps;
		uint32_t full;
	} scales[] = {{PProcessT_Challenge, true, {9, 20, 28, 36}, 35},
	              {PProcessT_AutoHunting, true, {5, 9, 13, 17}, 17},
	              {PProcessT_Challenge, false, {3, 5, 7, 9}, 9},
	              {PProcessT_AutoHunting, false, {2, 3, 4, 5}, 5}};
	// A step counts once it is reached exactly. A party's challenge count of 20 has reached 9 and
	// 20, which gives level 3 and a share of 20 / 35. A count of 0 is level 1 with share 0, and
	// counts above the full value keep the share at 1.
	for(const auto &scale : scales)
		if(scale.type == type && scale.isOfParty == isOfParty)
			return {1 + int(std::upper_bound(scale.steps.begin(), scale.steps.end(), count) - scale.steps.begin()),
			        float(std::min(count, scale.full)) / float(scale.full)};
	return {};
}

TakenRoles GetTakenRoles(std::span<const ClassType> members)
{
	const auto count = [members](ClassType type) { return std::count(members.begin(), members.end(), type); };
	// One warrior or one druid fills a role, but the dealers' role takes two of rogue and mage
	// together, in any mix.
	return {count(CT_Warrior) > 0, count(CT_Rogue) + count(CT_Mage) > 1, count(CT_Druid) > 0};
}

} // namespace Tavro
