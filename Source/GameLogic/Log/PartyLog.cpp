/*
 * Keeps a party's log of what its members did, and which members are connected. PartyLog holds the
 * messages in order of arrival: adding one merges alike neighbours, drops the oldest to make room,
 * appends, and merges again. A message stores only a type, ids and counts; its text is built on
 * demand from localized formats and game data looked up through the bridge, then Korean particles
 * are chosen and names highlighted. In a packet each message starts with its category, because the
 * reader must create the message from it before reading the fields.
 */
#include "GameLogic/Log/PartyLog.h"

#include "GameLogic/GameDataBridge.h"
#include "Utils/TavroCombatLog.h"
#include "Utils/TavroException.h"
#include "Utils/TavroTime.h"

#include <algorithm>

namespace Tavro {

namespace {

constexpr std::string_view HighlightOpen = "<b><color=#ffffffff>", HighlightClose = "</color></b>";

std::string Highlighted(std::string_view text)
{
	return std::string(HighlightOpen) + std::string(text) + std::string(HighlightClose);
}

/// Highlights every occurrence of a value, but none within a tag or in what is highlighted already: a player may be called
/// "b" or "color".
void Highlight(std::string &text, std::string_view value)
{
	// An empty value would match at each position without advancing, and the loop would never end.
	if(value.empty())
		return;
	std::string result;
	for(size_t at = 0; at < text.size();) {
		const std::string_view rest = std::string_view(text).substr(at);
		size_t length = 1;
		// Skips to the end of the highlighted part. Without a closing tag, find gives npos, and
		// the minimum makes the length that of the whole rest. The subtraction cannot wrap, as the
		// opening tags are longer than the closing ones.
		if(rest.starts_with(HighlightOpen))
			length = std::min(rest.find(HighlightClose), rest.size() - HighlightClose.size()) + HighlightClose.size();
		else if(rest[0] == '<' && rest.find('>') != rest.npos)
			length = rest.find('>') + 1;
		else if(rest.starts_with(value)) {
			result += Highlighted(value);
			at += value.size();
			continue;
		}
		result += rest.substr(0, length);
		at += length;
	}
	text = std::move(result);
}

void Replace(std::string &text, std::string_view from, std::string_view to)
{
	// Continues behind the inserted text, so a replacement that contains the searched text is not
	// replaced again. The searched text must not be empty.
	for(size_t at = 0; (at = text.find(from, at)) != text.npos; at += to.size())
		text.replace(at, from.size(), to);
}

/// Whether a word ends in a consonant when it is spoken in Korean.
bool EndsInConsonant(std::string_view word)
{
	char32_t last = 0;
	for(bool inTag = false; !word.empty();) {
		const char32_t character = NextCharacter(word);
		// Tags and spaces don't count as part of the word: "<b>Kim</b>" ends in "m".
		inTag = character == '<' || (inTag && character != '>');
		if(!inTag && character != '>' && character != ' ')
			last = character;
	}
	// Hangul syllables stand in groups of 28 that differ only in the final consonant, the first of
	// each having none. U+AC15 is 21 behind the start, so it has one; U+AC00 has none.
	if(last >= 0xAC00 && last <= 0xD7A3)
		return (last - 0xAC00) % 28 != 0;
	// Digits and letters by their names: yeong, il, i, sam ...
	return std::u32string_view(U"013678lmnrLMNR").find(last) != std::u32string_view::npos;
}

/// Korean particles depend on the word before them. Texts have both forms in brackets, the one after a consonant first:
/// "[을를]".
std::string WithParticles(std::string_view text)
{
	std::string result;
	while(!text.empty()) {
		std::string_view rest = text;
		const char32_t open = NextCharacter(rest);
		std::string_view first = rest;
		const char32_t a = open == '[' && !rest.empty() ? NextCharacter(rest) : 0;
		std::string_view second = rest;
		const char32_t b = a && !rest.empty() ? NextCharacter(rest) : 0;
		const auto isHangul = [](char32_t c) { return c >= 0xAC00 && c <= 0xD7A3; };
		if(isHangul(a) && isHangul(b) && rest.starts_with(']')) {
			// The word before the particle is what has been written so far. A Hangul syllable
			// takes three bytes in UTF-8.
			result += (EndsInConsonant(result) ? first : second).substr(0, 3);
			text = rest.substr(1);
		}
		else {
			result += text[0];
			text.remove_prefix(1);
		}
	}
	return result;
}

PartyLogCategory CategoryOf(PartyLogType type)
{
	// The tens of a type's value decide its category, so a new type must be numbered within its
	// category's range: 23 is Acquire.
	const int value = int(type);
	return value >= 40   ? PartyLogCategory::Rift
	       : value >= 30 ? PartyLogCategory::Party
	       : value >= 20 ? PartyLogCategory::Acquire
	       : value >= 10 ? PartyLogCategory::Battle
	                     : PartyLogCategory::User;
}

/// The name of a record; empty when there is none.
template <class Spec> std::string NameOf(const IGameDataBridge &bridge, auto uidOrKey)
{
	// A record with an empty name gives the same result as a missing one; callers that must tell
	// them apart look up the record as well.
	const Spec *spec = bridge.GetSpec<Spec>(uidOrKey);
	return spec ? spec->name() : std::string();
}

} // namespace

// The result points into MemberStatusList and may dangle once a member is added or removed.
PartyMemberStatus *PartyStatus::GetPartyMemberStatus(std::string_view characterId)
{
	for(PartyMemberStatus &status : MemberStatusList)
		if(status.CharacterId == characterId)
			return &status;
	return nullptr;
}

PartyMemberStatus &PartyStatus::OnConnected(std::string_view characterId)
{
	PartyMemberStatus *status = GetPartyMemberStatus(characterId);
	// A member who connects again keeps the existing entry, so an id is listed once.
	if(!status)
		status = &MemberStatusList.emplace_back(PartyMemberStatus{{}, std::string(characterId)});
	status->Connected = true;
	return *status;
}

std::optional<PartyMemberStatus> PartyStatus::OnClosed(std::string_view characterId)
{
	PartyMemberStatus *status = GetPartyMemberStatus(characterId);
	if(!status)
		return std::nullopt;
	// The status is moved out before its entry is erased, since the pointer refers to that entry.
	PartyMemberStatus closed = std::move(*status);
	MemberStatusList.erase(MemberStatusList.begin() + (status - MemberStatusList.data()));
	closed.Connected = false;
	return closed;
}

PartyLogMessage::PartyLogMessage(PartyLogType type, std::string userName, uint64_t uid, uint32_t grade)
    : Category(CategoryOf(type)), Timestamp(TavroTime::UtcNowULong()), LogType(type), UserName(std::move(userName)), Uid(uid),
      Grade(grade)
{
	if(Category != PartyLogCategory::User && Category != PartyLogCategory::Party)
		Count = 1;
}

std::optional<PartyLogMessage> PartyLogMessage::Create(PartyLogCategory category)
{
	if(category < PartyLogCategory::User || category > PartyLogCategory::Rift)
		return std::nullopt;
	PartyLogMessage message;
	message.Category = category;
	message.Count = category == PartyLogCategory::Acquire;
	return message;
}

bool PartyLogMessage::Aggregate(const PartyLogMessage &later)
{
	// Party messages never merge, so each chapter change stays a line of its own.
	if(Category != later.Category || !IsSame(later) || Category == PartyLogCategory::Party)
		return false;
	if(Category == PartyLogCategory::Rift) {
		if(LogType != PartyLogType::RiftJoin || Uid != later.Uid || Grade != later.Grade)
			return false;
		// Joins of the same rift and grade add up: counts of 2 and 3 give 5.
		Count += later.Count;
	}
	else if(Category != PartyLogCategory::User)
		++Count;
	// The merged message takes the place of the earlier one but shows the time and the item or
	// stage of the later.
	Timestamp = later.Timestamp;
	Uid = later.Uid;
	return true;
}

std::optional<std::string> PartyLogMessage::GetLogStr(const IGameDataBridge &bridge) const
{
	using namespace GameData;
	// LogType selects the text and Category how it is filled in, so a pair that disagrees gives no
	// text.
	if(Category != CategoryOf(LogType))
		return std::nullopt;
	const std::string count = Highlighted(std::to_string(Count));
	std::string key, name;
	switch(LogType) {
	case PartyLogType::Connect:
		key = "connect";
		break;
	case PartyLogType::PartyJoin:
		key = "party_join";
		break;
	case PartyLogType::PartyLeave:
		key = "party_leave";
		break;
	case PartyLogType::PartyExile:
		key = "party_exile";
		break;
	case PartyLogType::BattleAutoHunting:
		key = "battle.auto_hunting";
		break;
	case PartyLogType::BattleChallenge:
		key = "battle.challenge";
		name = NameOf<AdventureStageInfoSpec>(bridge, Uid);
		if(!bridge.GetSpec<AdventureStageInfoSpec>(Uid))
			return std::nullopt;
		break;
	case PartyLogType::BattleInstance:
		key = "battle.instance";
		name = NameOf<InstanceChapterInfoSpec>(bridge, Uid);
		if(!bridge.GetSpec<InstanceChapterInfoSpec>(Uid))
			return std::nullopt;
		break;
	case PartyLogType::BattleStageLose:
		key = "battle.stage_drop";
		break;
	case PartyLogType::AcquireEquip:
		key = Count == 1 ? "acquire.equip" : "acquire.equip.etc";
		// An unknown item gives an empty text here, whereas an unknown stage gives none at all.
		if(!bridge.GetSpec<EquipSpec>(Uid))
			return "";
		name = NameOf<EquipSpec>(bridge, Uid);
		break;
	case PartyLogType::AcquireSkill: {
		key = Count == 1 ? "acquire.skill" : "acquire.skill.etc";
		// Uid is that of the item; the name comes from the skill it refers to.
		const SkillItemSpec *item = bridge.GetSpec<SkillItemSpec>(Uid);
		if(!item || !bridge.GetSpec<SkillInfoSpec>(item->SkillUid()))
			return "";
		name = NameOf<SkillInfoSpec>(bridge, item->SkillUid());
		break;
	}
	case PartyLogType::PartyChapterRise:
	case PartyLogType::PartyChapterDrop: {
		key = LogType == PartyLogType::PartyChapterRise ? "party.chapter_rise" : "party.chapter_drop";
		const AdventureStageInfoSpec *stage = bridge.GetSpec<AdventureStageInfoSpec>(Uid);
		const std::string chapter = stage ? "chapter." + std::to_string(stage->ChapterIndex()) : std::string();
		if(!stage || !bridge.GetSpec<ChapterInfoSpec>(std::string_view(chapter)))
			return std::nullopt;
		name = NameOf<ChapterInfoSpec>(bridge, std::string_view(chapter));
		break;
	}
	case PartyLogType::RiftOpen:
	case PartyLogType::RiftJoin: {
		key = LogType == PartyLogType::RiftOpen ? "rift.open" : "rift.join";
		const InstanceRiftInfoSpec *rift = bridge.GetSpec<InstanceRiftInfoSpec>(Uid);
		// The rift is named after its first boss. Without one the name stays empty, and the check
		// after the switch returns no text.
		if(rift && rift->bossuids_size())
			name = NameOf<MonsterInfoSpec>(bridge, uint64_t(rift->bossuids(0)));
		break;
	}
	default:
		return std::nullopt;
	}

	std::string format = bridge.GetString("lang.party.log." + key);
	const bool isNameNeeded = Category == PartyLogCategory::Acquire || Category == PartyLogCategory::Rift;
	if(format.empty() || (isNameNeeded && name.empty()))
		return std::nullopt;
	// Brings the written-out form into the bracket form that WithParticles understands. This must
	// come before the next replacement, which then also removes the space in front of it, as the
	// particle is joined to its word.
	if(isNameNeeded)
		Replace(format, "을(를)", "[을를]");
	if(Category != PartyLogCategory::User)
		Replace(format, " [을를]", "[을를]");

	std::string text, grade;
	switch(Category) {
	case PartyLogCategory::Battle:
		text = LogType == PartyLogType::BattleStageLose ? TavroString::Format(format, count)
		       : LogType == PartyLogType::BattleAutoHunting
		           ? TavroString::Format(format, UserName, count, Highlighted(std::to_string(Count * 2)))
		           : TavroString::Format(format, UserName, count, name);
		break;
	case PartyLogCategory::Party:
		text = TavroString::Format(format, name);
		break;
	case PartyLogCategory::Rift:
		if(LogType == PartyLogType::RiftJoin) {
			// Only this argument is highlighted, and UserName is left out further down, so the
			// same letters elsewhere in the text stay plain.
			text = TavroString::Format(format, Highlighted(UserName), name, count);
			break;
		}
		// Guards the array index below: grades run from 1 to 5, and 3 selects "epic".
		if(Grade < 1 || Grade > 5)
			return std::nullopt;
		grade = bridge.GetString("lang.equip.grade." +
		                         std::string(std::array{"uncommon", "rare", "epic", "legendary", "transcendence"}[Grade - 1]));
		text = TavroString::Format(format, UserName, grade + " " + name);
		break;
	default:
		text = TavroString::Format(format, UserName, name, Count);
	}
	// Particles are settled before the names are highlighted, since a player's name that matches a
	// syllable in the brackets would put tags inside them.
	text = WithParticles(text);
	if(LogType != PartyLogType::RiftJoin)
		Highlight(text, UserName);
	// Empty except for an opened rift, in which case Highlight does nothing.
	Highlight(text, grade);
	Highlight(text, name);
	return text;
}

void PartyLogMessage::Serialize(PacketWriter &out) const
{
	out.WriteEnum(Category);
	Tavro::Serialize(*this, out);
}

std::optional<PartyLogMessage> PartyLogMessage::DeSerialize(PacketReader &in)
{
	PartyLogCategory category = PartyLogCategory::None;
	in.ReadEnum(category);
	auto message = Create(category);
	if(!message) {
		// Nothing behind it can be read either.
		in.Fail();
		throw TavroException("invalid Party Log : {0}", int32_t(category));
	}
	if(!Tavro::DeSerialize(*message, in))
		return std::nullopt;
	return message;
}

void PartyLog::AddLog(PartyLogMessage message)
{
	AggregateLast();
	MakeRoom();
	// Keeps the message as it was added, before any merging, and must copy it before the move
	// below.
	_lastPartyLog = message;
	PartyLogList.push_back(std::move(message));
	AggregateLast();
}

// Goes from the newest message to the oldest, so a run of alike messages collapses into its first
// entry, which ends up with the newest time.
void PartyLog::AggregateLast()
{
	// Merged messages are marked and erased in one pass, since a peer may send very many.
	for(size_t i = PartyLogList.size(); i-- > 1;)
		if(PartyLogList[i - 1].Aggregate(PartyLogList[i]))
			PartyLogList[i].Category = PartyLogCategory::None;
	std::erase_if(PartyLogList, [](const PartyLogMessage &message) { return message.Category == PartyLogCategory::None; });
}

void PartyLog::MakeRoom()
{
	// Leaves one place free for the next message: with a maximum of 100, a list of 130 would lose
	// its oldest 31 and keep 99.
	if(PartyLogList.size() >= PARTY_LOG_MAX_COUNT)
		PartyLogList.erase(PartyLogList.begin(), PartyLogList.end() - (PARTY_LOG_MAX_COUNT - 1));
}

void PartyLog::Serialize(PacketWriter &out) const
{
	out.Write(int32_t(PartyLogList.size()));
	for(const PartyLogMessage &message : PartyLogList)
		message.Serialize(out);
}

void PartyLog::DeSerialize(PacketReader &in)
{
	try {
		int32_t count = 0;
		// Messages are appended to those already in the list. A count of zero or less reads none,
		// and a message whose fields can't be read is left out.
		for(in.Read(count); count > 0; --count)
			if(auto message = PartyLogMessage::DeSerialize(in))
				PartyLogList.push_back(std::move(*message));
		// Merging first lets alike messages take one place before the oldest are dropped.
		AggregateLast();
		MakeRoom();
	}
	catch(const std::exception &error) {
		// Whatever follows in this frame fails as well.
		in.Fail();
		// One invalid category discards the whole list, including messages from before this call.
		PartyLogList.clear();
		TavroCombatLog::LogError(CombatLogCategory::Party, "{0}", error.what());
	}
}

} // namespace Tavro
