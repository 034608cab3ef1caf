#include "ToastPopup.h"

#include "Client/Managers/UIManager.h"
#include "Client/UI/Screens/Fill.h"
#include "Client/UI/Widgets/Buttons/TavroButton.h"
#include "Engine/Time/GameTime.h"

namespace Tavro {

DESCRIBE(ToastPopup, Component, Message, MessageGroupTrans)
DESCRIBE(StayingToastPopup, ToastPopup)
DESCRIBE(PartyToastPopup, ToastPopup)
DESCRIBE(LevelUpToastPopup, ToastPopup)
DESCRIBE(CombatPointToastPopup, ToastPopup, CombatPointGroup, MythrilBonusGroup, MythrilBonus)
DESCRIBE(RibbonToastPopup, ToastPopup, RibbonTypeIcons)

constexpr float FadeTime = .15f;

void ToastPopup::OnEnable()
{
	Owner().Alpha = 0;
	Tween::Alpha(Owner(), 1, FadeTime);
}

void ToastPopup::OnFixedStep()
{
	_elapse += GameTime::RealFixedStep();
	if(_elapse >= _duration - FadeTime && !std::exchange(_isLeaving, true))
		Tween::Alpha(Owner(), 0, FadeTime);
	if(_elapse >= _duration)
		ClosePopup();
}

void ToastPopup::Invalidate(const std::string &message, float duration)
{
	SetText(message);
	_duration = duration;
	if(const std::string sound = PopupSoundKey(); !sound.empty() && TavroButton::PlaySound)
		TavroButton::PlaySound(sound);
}

void ToastPopup::SetPositionY(float posY)
{
	MessageGroupTrans.If([=](Object &group) { group.Offset.y = posY; });
}

void ToastPopup::ClosePopup()
{
	UIManager::Instance().If([this](UIManager &ui) { ui.ToastPopupClosed(Owner()); });
}

void ToastPopup::SetText(const std::string &text)
{
	Message.If([&](TavroText &label) { label.SetText(text); });
}

void CombatPointToastPopup::Invalidate(int64_t combatPointDelta, int64_t mythrilBonusDelta, float duration)
{
	SetActive(CombatPointGroup, combatPointDelta > 0);
	SetActive(MythrilBonusGroup, mythrilBonusDelta > 0);
	MythrilBonus.If([=](TavroText &label) { label.SetText("+" + std::to_string(mythrilBonusDelta) + "%"); });
	ToastPopup::Invalidate("+" + std::to_string(combatPointDelta), duration);
}

void RibbonToastPopup::Invalidate(const std::string &message, RibbonToastPopupType type, float duration)
{
	for(size_t i = 0; i < RibbonTypeIcons.size(); ++i)
		SetActive(RibbonTypeIcons[i], i == size_t(type));
	ToastPopup::Invalidate(message, duration);
}

} // namespace Tavro
