#include "AdventureAdvanceRewardPopup.h"

#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/Managers/SoundManager.h"
#include "Client/UI/Screens/Fill.h"
#include "GameDataManager/Tables/GameDataManager.h"

using namespace Tavro::GameData;

namespace Tavro {

DESCRIBE(AdventureAdvanceRewardPopup, TavroPopup, CharacterSilhouettes, AreaBgs, CurrentStage, CurrentStageNumber, NextStage,
         NextStageNumber, Guide, ExpGuide, GoldGuide)

template <class T> static std::string NameOf(uint64_t uid)
{
	const T *spec = GameDataManager::GetData<T>(uid);
	return spec ? spec->Name() : "";
}

/// One of them; the first stands in for what has none.
static void ShowOne(const std::vector<Ref<Object>> &pictures, int number)
{
	const int shown = number >= 1 && number <= int(pictures.size()) ? number - 1 : 0;
	for(int i = 0; i < int(pictures.size()); ++i)
		SetActive(pictures[size_t(i)], i == shown);
}

static const ArtAreaInfoSpec *GetAreaInfo(uint64_t chapterUid)
{
	const auto *chapter = GameDataManager::GetData<ChapterInfoSpec>(chapterUid);
	const auto *dungeon = chapter ? GameDataManager::GetData<AdventureDungeonInfoSpec>(chapter->AdventureDungeonUid()) : nullptr;
	return dungeon ? GameDataManager::GetData<ArtAreaInfoSpec>(dungeon->AreaUid()) : nullptr;
}

void AdventureAdvanceRewardPopup::Invalidate(uint64_t currentChapterUid, uint64_t currentStageUid, uint64_t nextChapterUid,
                                             uint64_t nextStageUid)
{
	SoundManager::Instance().PlaySound("Snd_UI_Battle_Stage_Clear");
	const std::string nextChapter = NameOf<ChapterInfoSpec>(nextChapterUid),
	                  nextStage = NameOf<AdventureStageInfoSpec>(nextStageUid);
	SetText(CurrentStage, NameOf<ChapterInfoSpec>(currentChapterUid));
	SetText(CurrentStageNumber, NameOf<AdventureStageInfoSpec>(currentStageUid));
	SetText(NextStage, nextChapter);
	SetText(NextStageNumber, nextStage);
	SetText(Guide, TextDataManager::GetFormattedText("lang.stage.desc.info", nextChapter + " " + nextStage));

	const auto *stage = GameDataManager::GetData<AdventureStageInfoSpec>(nextStageUid);
	if(const auto *reward = stage ? GameDataManager::GetData<RewardDropInfoSpec>(stage->RewardUid()) : nullptr) {
		// The party gets through a stage four times in a minute.
		SetLang(ExpGuide, "lang.adventure.rpm", reward->RewardExp() * 4);
		SetLang(GoldGuide, "lang.adventure.rpm", reward->RewardGold() * 4);
	}
	ShowOne(CharacterSilhouettes, UserManager::Instance()->CurrentClass());
	const ArtAreaInfoSpec *area = GetAreaInfo(nextChapterUid);
	ShowOne(AreaBgs, area ? area->AreaType() : Area_None);
}

} // namespace Tavro
