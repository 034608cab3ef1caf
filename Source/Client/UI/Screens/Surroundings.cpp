/*
 * Changes the bars and the environment around a screen, and remembers each change so that
 * `Restore` can take it back. The three hiding methods share `Change`, which pairs one push with
 * one pop through a claim.
 */
#include "Surroundings.h"

#include "Client/SceneManagement/Scenes/GnbSceneRoot.h"
#include "Client/SceneManagement/TavroSceneManager.h"

namespace Tavro {

void Surroundings::Change(Claim &claim, bool isWanted, void (GnbSceneRoot::*push)(), void (GnbSceneRoot::*pop)())
{
	// Repeating a wish has no effect: hiding twice pushes once, so a single pop is enough.
	if(isWanted == bool(claim))
		return;
	// The pop goes to the root that took the push, not to whichever is current. Without a root the
	// claim stays empty, and a later call tries again.
	if(!isWanted)
		(*std::exchange(claim, {}).*pop)();
	else if((claim = GnbSceneRoot::Instance))
		(*claim.*push)();
}

Surroundings &Surroundings::HideNavigation(bool hide)
{
	Change(_navigation, hide, &GnbSceneRoot::PushGNB, &GnbSceneRoot::PopGNB);
	return *this;
}

Surroundings &Surroundings::HideTopBar(bool hide)
{
	Change(_topBar, hide, &GnbSceneRoot::PushTop, &GnbSceneRoot::PopTop);
	return *this;
}

Surroundings &Surroundings::HidePortrait(bool hide)
{
	Change(_portrait, hide, &GnbSceneRoot::PushPortrait, &GnbSceneRoot::PopPortrait);
	return *this;
}

Surroundings &Surroundings::ShowCurrency(GnbCurrencyType type)
{
	_currency = type;
	GnbSceneRoot::Instance.If([=](GnbSceneRoot &bars) { bars.SetGnbCurrency(type); });
	return *this;
}

Surroundings &Surroundings::EnterEnvironment(bool enter)
{
	// Only a real change is passed on.
	if(std::exchange(_isInEnvironment, enter) != enter)
		TavroSceneManager::Instance().SetActivePopupEnvironment(enter);
	return *this;
}

void Surroundings::Restore()
{
	HideNavigation(false).HideTopBar(false).HidePortrait(false).EnterEnvironment(false);
	// Taking the value out keeps a second `Restore` from resetting the currency again.
	if(const auto currency = std::exchange(_currency, std::nullopt))
		GnbSceneRoot::Instance.If([&](GnbSceneRoot &bars) { bars.ResetGnbCurrency(*currency); });
}

} // namespace Tavro
