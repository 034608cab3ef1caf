/*
 * Shows and hides views by switching their objects on and off, with at most one delayed hide
 * pending. A nested view switches itself first, then the children that are present.
 */
#include "TavroView.h"

namespace Tavro {

DESCRIBE(TavroView, Component, Invalidate)
DESCRIBE(TavroNestedView, TavroView, ChildViews)

void TavroView::Show()
{
	// A hide still pending would close the view after it was shown again.
	CancelInvoke(&TavroView::Hide);
	Owner().SetActive(true);
}

void TavroView::Hide()
{
	CancelInvoke(&TavroView::Hide);
	Owner().SetActive(false);
}

void TavroView::HideAfter(float seconds)
{
	// The last call wins: 5 seconds, then 2, hides after 2.
	CancelInvoke(&TavroView::Hide);
	// A call through this member pointer is virtual, so a nested view hides its children too.
	InvokeAfter(&TavroView::Hide, seconds);
}

void TavroView::Invalidate()
{
	throw NotImplemented("Not implemented method <{0}.Invalidate()>", ClassName(typeid(*this)));
}

void TavroNestedView::Show()
{
	TavroView::Show();
	for(const Ref<TavroView> &view : ChildViews)
		view.If([](TavroView &present) { present.Show(); });
}

void TavroNestedView::Hide()
{
	TavroView::Hide();
	for(const Ref<TavroView> &view : ChildViews)
		view.If([](TavroView &present) { present.Hide(); });
}

} // namespace Tavro
