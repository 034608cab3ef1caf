#include "AdventureRewardPopup.h"

#include "Client/Managers/SoundManager.h"

namespace Tavro {

DESCRIBE(AdventureRewardPopup, TavroPopup, VictoryView, DefeatView, Guide)

void AdventureRewardPopup::Invalidate(bool victory)
{
	SetGuideText("");
	VictoryView.If([=](ChallengeVictoryView &view) { static_cast<TavroView &>(view).Show(victory); });
	DefeatView.If([=](ChallengeDefeatView &view) { static_cast<TavroView &>(view).Show(!victory); });
	SoundManager::Instance().PlaySound(victory ? "Snd_UI_Battle_Stage_Clear" : "Snd_UI_Battle_Stage_Fail");
}

void AdventureRewardPopup::SetStageName(const std::string &name)
{
	VictoryView.If([&](ChallengeVictoryView &view) { view.SetStageName(name); });
	DefeatView.If([&](ChallengeDefeatView &view) { view.SetStageName(name); });
}

void AdventureRewardPopup::SetVictoryTitleKey(const std::string &key)
{
	VictoryView.If([&](ChallengeVictoryView &view) { view.SetTitleKey(key); });
}

void AdventureRewardPopup::SetGuideText(const std::string &text)
{
	Guide.If([&](TavroText &label) { label.SetText(text); });
}

} // namespace Tavro
