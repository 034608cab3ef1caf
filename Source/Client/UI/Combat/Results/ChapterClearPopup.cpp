#include "ChapterClearPopup.h"

#include "Client/Game/Combat/AnimationEventTrigger.h"
#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/UI/Screens/Fill.h"
#include "Client/UI/World/PlayerIndicator.h"
#include "Engine/Animation/Animator.h"
#include "GameDataManager/Tables/GameDataManager.h"
#include "Utils/TavroLog.h"

using namespace Tavro::GameData;

namespace Tavro {

DESCRIBE(ChapterClearPopup, TavroPopup, ChapterAnimator, PlayerIndicator, AnimationEventTrigger, Guide, RewardLabels, RewardFxs,
         ShowRewardFx, OnCompleteAnimation, OnClickBackCoverButton)

void ChapterClearPopup::Invalidate(uint64_t newChapterUid)
{
	_totalTime = 0;
	_isAnimationFinished = false;
	if(AnimationEventTrigger)
		AnimationEventTrigger->SetEventHandler(*this);
	const auto *chapter = GameDataManager::GetData<ChapterInfoSpec>(newChapterUid);
	const UserManager &user = *UserManager::Instance();
	const uint32_t number = user.AdventureChapterIndex(newChapterUid);
	if(!chapter || number < 2)
		return Close();
	SetTitleText(chapter->Name());
	PlayChapterAnimation(int(number));
	Fill(PlayerIndicator, chapter, int(number), int(user.AdventureDungeonIndex(user.AdventureDungeonUid)),
	     int(user.AdventureStageIndex(user.AdventureStageUid)));
	const auto &opened = chapter->ChapterOpenInfoUids();
	for(int i = 0; i < int(RewardLabels.size()); ++i)
		RewardLabels[size_t(i)].If([&](TavroText &label) {
			const auto *thing = i < opened.size() ? GameDataManager::GetData<ChapterOpenInfoSpec>(opened[i]) : nullptr;
			label.Owner().SetActive(thing);
			if(!thing)
				return;
			label.SetText(thing->Name());
			label.Owner().Below<TavroImage>(true).If([&](TavroImage &icon) { icon.SetIcon(thing->IconName()); });
		});
}

void ChapterClearPopup::PlayChapterAnimation(int chapterIndex)
{
	ChapterAnimator.If([=](Animator &animator) { animator.SetInteger("ChapterIndex", chapterIndex); });
}

void ChapterClearPopup::SetGuideText(const std::string &text)
{
	Guide.If([&](TavroText &label) { label.SetText(text); });
}

void ChapterClearPopup::OnFrame(float seconds)
{
	_totalTime += seconds;
	if(_totalTime > LongestAnimation)
		_isAnimationFinished = true;
}

void ChapterClearPopup::ShowRewardFx()
{
	StartRoutine(ShowRewardFxs());
}

Routine ChapterClearPopup::ShowRewardFxs()
{
	for(size_t i = 0; i < RewardFxs.size(); ++i) {
		const bool isShown = i < RewardLabels.size() && RewardLabels[i] && RewardLabels[i]->Owner().IsActive();
		SetActive(RewardFxs[i], isShown);
		co_await Seconds(.25f);
	}
}

void ChapterClearPopup::OnClickBackCoverButton()
{
	if(_isAnimationFinished || (Guide && Guide->Owner().IsActive() && Guide->Owner().Alpha >= .9f))
		return Close();
	const std::string guide = Guide ? TavroString::Format("{0} / {1}", Guide->Owner().IsActive(), Guide->Owner().Alpha) : "";
	TavroLog::LogError("Can't close : {0} / {1}", _isAnimationFinished, guide);
}

} // namespace Tavro
