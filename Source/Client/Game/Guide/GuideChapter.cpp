/*
 * Builds the steps of a guide from its data records and walks through them by `StepIndex`.
 * CurrentGuideStep also sets `IsFinished` once the index has passed the last step.
 */
#include "GuideChapter.h"

#include "Client/Managers/GuideEvents.h"
#include "Client/SceneManagement/TavroSceneManager.h"
#include "Utils/TavroString.h"

namespace Tavro {

bool GuideStep::IsQualified() const
{
	return TavroSceneManager::Instance().CurrentSceneType == SceneType;
}

GuideChapter::GuideChapter(uint64_t guideUid)
{
	SceneType scene = SceneType::None;
	for(const auto &records : GetGuideSteps(guideUid)) {
		const GameData::GuideStepInfoSpec &first = *records[0];
		// The first group sets the scene for the whole guide. A guide without steps keeps a
		// GuideUid of 0.
		if(_steps.empty()) {
			GuideUid = first.GuideUid();
			const auto *guide = GameDataManager::GetData<GameData::GuideInfoSpec>(GuideUid);
			scene = GetSceneType(guide ? guide->SceneType() : "");
		}
		auto step = std::make_shared<GuideStep>(GuideStep{first.GuideUid(), first.Step(), first.IsComplete(), scene, {}});
		// A record that Create refuses is left out, but its step remains.
		for(const auto *record : records)
			if(std::optional<GuideCommand> command = GuideCommand::Create(*record))
				step->Commands.push_back(std::move(*command));
		_steps.push_back(std::move(step));
	}
}

std::shared_ptr<const GuideStep> GuideChapter::CurrentGuideStep()
{
	// Without steps this holds at once, as 0 >= 0. `IsFinished` is not cleared here, so lowering
	// the index later still yields null.
	if(StepIndex >= StepCount())
		IsFinished = true;
	return StepIndex < 0 || IsFinished ? nullptr : _steps[size_t(StepIndex)];
}

std::shared_ptr<const GuideStep> GuideChapter::NextGuideStep()
{
	++StepIndex;
	return CurrentGuideStep();
}

std::string GuideChapter::ToString() const
{
	return TavroString::Format("uid : {0}. step : {1} / {2}", GameDataManager::GetStringByUid(GuideUid), StepIndex, StepCount());
}

} // namespace Tavro
