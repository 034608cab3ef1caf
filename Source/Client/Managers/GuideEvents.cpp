#include "GuideEvents.h"

#include "Client/Game/Combat/CombatViewManager.h"
#include "Utils/TavroEnum.h"
#include "Utils/TavroLog.h"

#include <algorithm>

namespace Tavro {

namespace {

/// The type of the first parameter. `OnlyText` allows no further parameters.
enum class Subject { None, Text, OnlyText, Uid, Scene, View };

struct EventKind {
	GuideEventType Type;
	const char *Name;
	Tavro::Subject Subject;
};
using On = GuideEventType;
constexpr EventKind EventKinds[] = {
    {On::Click, "GuideEventClick", Subject::Text},
    // GuideEventUiOpen, under another name in the log.
    {On::UiOpen, "GuideEventUIOpen", Subject::OnlyText},
    {On::UiClose, "GuideEventUiClose", Subject::OnlyText},
    {On::SceneChange, "GuideEventSceneChange", Subject::Scene},
    {On::GetCombatReward, "GuideEventGetCombatReward", Subject::None},
    {On::EnterStage, "GuideEventEnterStage", Subject::Uid},
    {On::HaveNewMail, "GuideEventHaveNewMail", Subject::None},
    // GuideEventUiInvalidate, under another name in the log.
    {On::UiInvalidate, "GuideEventUIUpdate", Subject::OnlyText},
    {On::GuideFinished, "GuideEventGuideFinished", Subject::Uid},
    {On::ChallengeFinished, "GuideEventChallengeFinished", Subject::None},
    {On::GameLockUnlocking, "GuideEventGameLockUnlocking", Subject::Uid},
    {On::CombatViewReady, "GuideEventCombatViewReady", Subject::View},
};

} // namespace

std::optional<std::string> SubjectOf(const GuideEvent &event)
{
	const EventKind *kind = std::ranges::find(EventKinds, event.Type, &EventKind::Type);
	if(kind == std::end(EventKinds)) {
		TavroLog::LogError("An Error is occured in GuideEventFactory.Create() : {0}",
		                   NamesOf<GuideEventType>().NameOf(int(event.Type)));
		return std::nullopt;
	}
	if(kind->Subject == Subject::None)
		return "";
	if(event.Params.empty() || (kind->Subject == Subject::OnlyText && event.Params.size() > 1)) {
		TavroLog::LogError("{0}'s Parse() is failed", kind->Name);
		return std::nullopt;
	}
	const std::string &text = event.Params[0];
	switch(kind->Subject) {
	case Subject::Uid:
		return std::to_string(ReadUid(text));
	case Subject::Scene:
		return std::to_string(int(GetSceneType(text)));
	case Subject::View:
		return std::to_string(int(TavroEnum::ParseEnum<CombatViewType>(text)));
	default:
		return text;
	}
}

SceneType GetSceneType(std::string_view text)
{
	constexpr std::pair<std::string_view, SceneType> names[] = {
	    {"None", SceneType::None},      {"Lobby", SceneType::Lobby},    {"Character", SceneType::Character},
	    {"WorldMap", SceneType::World}, {"Worldmap", SceneType::World}, {"Adventure", SceneType::Combat}};
	for(const auto &[name, type] : names)
		if(text == "Scene_" + std::string(name) || text == "Scene" + std::string(name))
			return type;
	return TavroEnum::ParseEnum<SceneType>(text);
}

} // namespace Tavro
