#include "AdventureAdvanceRewardPopup.h"

#include "Client/Game/User/UserManager.h"
#include "Client/Managers/SoundManager.h"
#include "GameDataManager/Tables/GameDataManager.h"

using namespace Tavro::GameData;

namespace Tavro {

DESCRIBE(AdventureAdvanceRewardPopup, TavroPopup, CharacterSilhouettes, AreaBgs, CurrentStage, CurrentStageNumber, NextStage,
         NextStageNumber, Guide, ExpGuide, GoldGuide)

static void Write(const Ref<TavroText> &label, const std::string &text)
{
	label.If([&](TavroText &label) { label.SetText(text); });
}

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
		pictures[size_t(i)].If([=](Object &picture) { picture.SetActive(i == shown); });
}

static AreaType AreaOf(uint64_t chapterUid)
{
	const auto *chapter = GameDataManager::GetData<ChapterInfoSpec>(chapterUid);
	const auto *dungeon = chapter ? GameDataManager::GetData<AdventureDungeonInfoSpec>(chapter->AdventureDungeonUid()) : nullptr;
	const auto *area = dungeon ? GameDataManager::GetData<ArtAreaInfoSpec>(dungeon->AreaUid()) : nullptr;
	return area ? area->AreaType() : Area_None;
}

void AdventureAdvanceRewardPopup::Invalidate(uint64_t currentChapterUid, uint64_t currentStageUid, uint64_t nextChapterUid,
                                             uint64_t nextStageUid)
{
	SoundManager::Instance().PlaySound("Snd_UI_Battle_Stage_Clear");
	const std::string nextChapter = NameOf<ChapterInfoSpec>(nextChapterUid),
	                  nextStage = NameOf<AdventureStageInfoSpec>(nextStageUid);
	Write(CurrentStage, NameOf<ChapterInfoSpec>(currentChapterUid));
	Write(CurrentStageNumber, NameOf<AdventureStageInfoSpec>(currentStageUid));
	Write(NextStage, nextChapter);
	Write(NextStageNumber, nextStage);
	Write(Guide, TextDataManager::GetFormattedText("lang.stage.desc.info", nextChapter + " " + nextStage));

	const auto *stage = GameDataManager::GetData<AdventureStageInfoSpec>(nextStageUid);
	if(const auto *reward = stage ? GameDataManager::GetData<RewardDropInfoSpec>(stage->RewardUid()) : nullptr) {
		// The party gets through a stage four times in a minute.
		Write(ExpGuide,
		      TextDataManager::GetFormattedText("lang.adventure.rpm", TavroString::NumberFormat(reward->RewardExp() * 4)));
		Write(GoldGuide,
		      TextDataManager::GetFormattedText("lang.adventure.rpm", TavroString::NumberFormat(reward->RewardGold() * 4)));
	}
	ShowOne(CharacterSilhouettes, UserManager::Instance()->CurrentClass());
	ShowOne(AreaBgs, AreaOf(nextChapterUid));
}

} // namespace Tavro
