#include "StatCard.h"

#include "Client/Game/User/Skills/TavroSkillHelper.h"
#include "Client/UI/Character/StatHelper.h"
#include "Client/UI/Screens/Fill.h"
#include "Engine/Animation/Animator.h"
#include "Engine/Time/GameTime.h"
#include "Engine/UI/Button.h"
#include "Utils/TavroLog.h"

namespace Tavro {

DESCRIBE(StatCard, Component, Icon, Title, Stat, CardAnimator, OnClick)
DESCRIBE(StatTag, Component, Icon, Name, Value)

void StatCard::Invalidate(GameData::StatType type, uint32_t value)
{
	SetText(Title, TavroString::Format("{0} +{1}", TextDataManager::StatToString(type), value));
	SetText(Stat, TextDataManager::StatDescToString(type));
	SetIcon(Icon, StatHelper::GetCardIcon(type));
	DoAnimation(AnimReset);
}

void StatCard::Invalidate(uint64_t skillUid)
{
	const auto *skill = GameDataManager::GetData<GameData::SkillInfoSpec>(skillUid);
	if(!skill) {
		Owner().SetActive(false);
		return TavroLog::LogError("Fail to get passive SkillInfoSpec for {0}", skillUid);
	}
	SetText(Title, skill->Name());
	SetText(Stat, TavroSkillHelper::GetSkillShortDesc(skillUid, 1));
	SetIcon(Icon, skill->IconName());
	DoAnimation(AnimReset);
}

void StatCard::OnClick()
{
	if(!_enabled)
		return;
	SetPressable(false);
	ClickCallback();
}

void StatCard::DoAnimation(const char *trigger)
{
	_currentState = trigger;
	SetPressable(trigger == std::string_view(AnimReset));
	CardAnimator.If([=](Animator &animator) { animator.SetTrigger(trigger); });
}

void StatCard::SetPressable(bool pressable)
{
	_enabled = pressable;
	SetInteractable(Owner().Below<Button>(), pressable);
}

void StatCard::Deactivate()
{
	SetPressable(false);
	StartRoutine(HideAfterClip());
}

Routine StatCard::HideAfterClip()
{
	constexpr float longestWait = 2;
	for(float waited = 0; CardAnimator && CardAnimator->StateTime() < 1 && waited < longestWait; waited += GameTime::FixedStep)
		co_await NextFixedStep();
	if(const char *trigger = std::exchange(_currentState, nullptr); trigger && CardAnimator)
		CardAnimator->ResetTrigger(trigger);
	Owner().SetActive(false);
}

void CardOffer::Deal(const Ref<StatCard> &prefab, const std::vector<Ref<Object>> &places, int count,
                     const std::function<void(StatCard &, int)> &show, const Callback<int> &onPick)
{
	Clear(prefab);
	for(int index = 0; index < count && size_t(index) < places.size(); ++index)
		_cards.Add(prefab, places[index]).If([&](StatCard &card) {
			card.ClickCallback = {&card, [=, this] {
				                      Pick(index);
				                      onPick(index);
			                      }};
			show(card, index);
		});
}

void CardOffer::Pick(int index)
{
	for(int place = 0; const Ref<StatCard> &card : _cards)
		if(place++ == index)
			card->Selected();
		else
			card->Abandoned();
}

void StatTag::Invalidate(GameData::StatType type, uint32_t value)
{
	InvalidateReset(type, value);
	SetText(Value, value ? "+" + std::to_string(value) : "");
}

void StatTag::InvalidateReset(GameData::StatType type, uint32_t value)
{
	SetIcon(Icon, StatHelper::GetIcon(type));
	SetText(Name, TextDataManager::StatToString(type));
	SetText(Value, std::to_string(value));
}

} // namespace Tavro
