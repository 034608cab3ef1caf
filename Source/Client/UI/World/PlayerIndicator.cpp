#include "PlayerIndicator.h"

#include "Client/UI/Screens/Fill.h"
#include "Rules/Chains.h"

using namespace Tavro::GameData;

namespace Tavro {

DESCRIBE(PlayerIndicator, Component, DungeonName, StageProgress)

std::string GetChapterTitle(const ChapterInfoSpec &chapter)
{
	return TavroString::Format("{0}. {1}", GetPlace<ChapterInfoSpec>(chapter.Uid()), chapter.Name());
}

void PlayerIndicator::Invalidate(const ChapterInfoSpec *spec, int, int, int stage)
{
	if(spec)
		Owner().SetActive(true);
	const auto *road = spec ? GameDataManager::GetData<AdventureDungeonInfoSpec>(spec->AdventureDungeonUid()) : nullptr;
	SetText(DungeonName, spec ? GetChapterTitle(*spec) : "");
	SetText(StageProgress, road ? Lang("lang.adventure.chapter.num", stage, road->StageCount()) : "");
}

} // namespace Tavro
