/*
 * Shows the search alerts after a delay and hides them again by animator triggers.
 */
#include "DetectingEnemyView.h"

namespace Tavro {

DESCRIBE(DetectingEnemyView, TavroView)
DESCRIBE(DetectingBossView, DetectingEnemyView)
DESCRIBE(DetectingMobView, DetectingEnemyView)

void DetectingEnemyView::Appear(float delay)
{
	CancelInvoke();
	InvokeAfter(&DetectingEnemyView::AppearNow, delay);
}

void DetectingEnemyView::AppearNow()
{
	Show();
	Owner().Get<Animator>().If([](Animator &animator) {
		animator.SetTrigger(InitTrigger);
		// A hide trigger not yet consumed would otherwise send the view away as soon as it
		// appears.
		animator.ResetTrigger(HideTrigger);
	});
}

void DetectingEnemyView::Disappear()
{
	// It may be about to come.
	CancelInvoke(&DetectingEnemyView::AppearNow);
	if(IsHidden())
		return;
	Owner().Get<Animator>().If([](Animator &animator) { animator.SetTrigger(HideTrigger); });
	// Leaves 1.5 seconds for the hide animation to play.
	HideAfter(1.5f);
}

} // namespace Tavro
