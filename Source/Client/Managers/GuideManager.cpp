#include "GuideManager.h"

namespace Tavro {

bool GuideManager::DispatchGuideEvent(GuideEventType type, const std::vector<std::string> &arguments)
{
	OnGuideEvent(type, arguments);
	return false;
}

void GuideManager::UpdateGuideProcess(const google::protobuf::RepeatedPtrField<Protocol::TutorialProcess> &processes)
{
	for(const Protocol::TutorialProcess &process : processes)
		if(process.Done())
			_doneGuides.insert(process.Uid());
}

void GuideManager::Reset()
{
	_doneGuides.clear();
	_currentGuide = 0;
}

} // namespace Tavro
