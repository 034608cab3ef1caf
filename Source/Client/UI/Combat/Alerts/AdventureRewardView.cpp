/*
 * Shows the gold and experience gained and, one second later, starts the reward effect in the top
 * bar.
 */
#include "AdventureRewardView.h"

#include "Client/SceneManagement/Scenes/GnbSceneRoot.h"
#include "Client/UI/Screens/Fill.h"

namespace Tavro {

DESCRIBE(AdventureRewardView, TavroView, GoldText, ExpText, GoldIcon, ExpIcon)

void AdventureRewardView::Invalidate(int goldDelta, int expDelta)
{
	GoldText.If([=](TavroText &label) { label.SetNumber(goldDelta); });
	ExpText.If([=](TavroText &label) { label.SetNumber(expDelta); });
	// Drops an effect still pending, so that two calls within a second start it once, not twice.
	CancelInvoke(&AdventureRewardView::ShowRewardVfx);
	InvokeAfter(&AdventureRewardView::ShowRewardVfx, 1);
}

void AdventureRewardView::ShowRewardVfx()
{
	// A missing icon gives a null origin, but its reward stays in the list.
	const auto at = [](const Ref<Image> &icon) { return icon ? Ref<Object>(icon->Owner()) : nullptr; };
	if(GnbSceneRoot::Instance && GnbSceneRoot::Instance->TopInfoBar)
		GnbSceneRoot::Instance->TopInfoBar->ShowRewardVfx(
		    {{SlotDataType::Gold, at(GoldIcon), 5}, {SlotDataType::Exp, at(ExpIcon), 5}});
}

} // namespace Tavro
