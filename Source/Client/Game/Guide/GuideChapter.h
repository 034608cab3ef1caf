#pragma once

#include "Client/Game/Guide/GuideCommand.h"
#include "Client/SceneManagement/SceneType.h"

#include <memory>
#include <vector>

namespace Tavro {

/// One step of a guide. All its commands run at once; then the step stays until the player, or one of its commands, asks for
/// the next one.
struct GuideStep {
	uint64_t GuideUid = 0;
	uint32_t Step = 0;
	/// Reaching this step completes the guide.
	bool IsComplete = false;
	/// The only scene in which it can be shown.
	Tavro::SceneType SceneType = Tavro::SceneType::None;
	std::vector<GuideCommand> Commands;

	bool IsQualified() const;
};

/// A guide while it is played: its steps, and how far it is.
class GuideChapter {
public:
	/// Without steps when the data has none for this guide.
	explicit GuideChapter(uint64_t guideUid);

	uint64_t GuideUid = 0;
	int StepIndex = 0;
	/// Whether the last step is over.
	bool IsFinished = false;

	int StepCount() const { return int(_steps.size()); }
	/// Null after the last step.
	std::shared_ptr<const GuideStep> CurrentGuideStep();
	std::shared_ptr<const GuideStep> NextGuideStep();
	std::string ToString() const;

private:
	std::vector<std::shared_ptr<const GuideStep>> _steps;
};

} // namespace Tavro
