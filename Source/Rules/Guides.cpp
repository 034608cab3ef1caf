#include "Rules/Guides.h"

#include "Utils/PlatformLog.h"
#include "Utils/ReadNumber.h"
#include "Utils/Text.h"

#include <nlohmann/json.hpp>

#include <algorithm>

namespace Tavro {

using namespace GameData;
using nlohmann::json;

namespace {

std::string ToText(const json &value)
{
	return value.is_string() ? value.get<std::string>() : value.dump();
}

/// The first entry is the name, the others are its parameters.
template <class E> GuideTerm<E> ReadTerm(const json &list)
{
	GuideTerm<E> term{};
	if(!list.empty())
		term.Type = static_cast<E>(NamesOf<E>().Parse(ToText(list[0]), true).value_or(0));
	for(size_t i = 1; i < list.size(); ++i)
		term.Params.push_back(ToText(list[i]));
	return term;
}

GuideCondition ReadCondition(const json &list)
{
	return list.empty() ? GuideCondition{GuideConditionType::Disable, {}} : ReadTerm<GuideConditionType>(list);
}

/// Logs for the script's author: otherwise the guide would silently lose its trigger or conditions.
void ReportUnreadable(std::string_view field, std::string_view text)
{
	WritePlatformLog(LogChannel::Info, TavroString::Format("Cannot read the {0} of a guide: '{1}'", field, text));
}

/// Reads a list of lists, up to the first entry that is no list.
template <class T> std::vector<T> ReadEach(const json &lists, std::string_view field, T (*read)(const json &))
{
	std::vector<T> terms;
	for(const json &list : lists) {
		if(!list.is_array()) {
			ReportUnreadable(field, lists.dump());
			break;
		}
		terms.push_back(read(list));
	}
	return terms;
}

} // namespace

std::vector<GuideEvent> ReadGuideEvents(std::string_view text)
{
	std::vector<GuideEvent> events;
	const json list = json::parse(text, nullptr, false);
	if(!list.is_array())
		ReportUnreadable("event", text);
	else if(!list.empty() && !list[0].is_array())
		events.push_back(ReadTerm<GuideEventType>(list));
	else
		events = ReadEach(list, "event", ReadTerm<GuideEventType>);
	std::erase_if(events, [](const GuideEvent &event) { return event.Type == GuideEventType::Unknown; });
	return events;
}

std::vector<GuideCondition> ReadGuideConditions(std::string_view text)
{
	const json list = json::parse(text, nullptr, false);
	if(list.is_array())
		return ReadEach(list, "condition", ReadCondition);
	if(!text.empty())
		ReportUnreadable("condition", text);
	return {};
}

std::optional<GuideCondition> ReadLockCondition(std::string_view text)
{
	const json list = json::parse(text, nullptr, false);
	return list.is_array() ? std::optional(ReadCondition(list)) : std::nullopt;
}

std::vector<std::vector<const GuideStepInfoSpec *>> GetGuideSteps(uint64_t guideUid)
{
	std::vector<std::vector<const GuideStepInfoSpec *>> steps;
	// Authors leave gaps in the numbering for later insertions.
	for(const auto *command : GetChain<GuideStepInfoSpec>(GameDataManager::GetStrByUid(guideUid), 1, {11, true})) {
		const auto step = std::find_if(steps.begin(), steps.end(),
		                               [command](const auto &other) { return other[0]->Step() == command->Step(); });
		if(step == steps.end())
			steps.push_back({command});
		else
			step->push_back(command);
	}
	return steps;
}

std::vector<const TalkTextInfoSpec *> GetTalkLines(const TalkInfoSpec &talk)
{
	return GetChain<TalkTextInfoSpec>(talk.TalkTextPrefix(), 0, {.Misses = 3, .InARow = false, .Last = 99});
}

const GameLockInfoSpec *FindGameLock(std::string_view shortCutKey)
{
	for(const auto *lock : GameDataManager::GetDataList<GameLockInfoSpec>())
		if(lock->ShortCutKey() == shortCutKey)
			return lock;
	return nullptr;
}

std::optional<OpenCondition> ParseCondition(std::string_view text)
{
	std::vector<std::string_view> tokens;
	while(!text.empty()) {
		const size_t end = std::min(text.find_first_of("[],:="), text.size());
		if(const std::string_view token = Trimmed(text.substr(0, end)); !token.empty())
			tokens.push_back(token);
		text.remove_prefix(std::min(end + 1, text.size()));
	}
	uint64_t achievement = 0;
	for(size_t i = 0; i + 1 < tokens.size(); i += 2) {
		std::string key(tokens[i]);
		std::transform(key.begin(), key.end(), key.begin(), ToLower);
		const std::string_view value = tokens[i + 1];
		if(key == "achievement")
			achievement = UidOf(value);
		if(key == "stage") {
			const size_t dash = value.find('-');
			const auto chapter = ReadNumber<int>(value.substr(0, dash));
			const auto stage = dash == value.npos ? std::nullopt : ReadNumber<int>(value.substr(dash + 1));
			if(chapter && stage)
				return OpenCondition{OpenConditionType::Stage, *chapter, *stage};
		}
		const auto number = ReadNumber<int>(value);
		if(!number)
			continue;
		if(key == "level")
			return OpenCondition{OpenConditionType::Level, *number};
		if(key == "chapter")
			return OpenCondition{OpenConditionType::Chapter, *number};
		if(key == "league")
			return OpenCondition{OpenConditionType::League, *number};
		if(key == "index" && achievement)
			return OpenCondition{OpenConditionType::Achievement, *number, 0, achievement};
	}
	return std::nullopt;
}

} // namespace Tavro
