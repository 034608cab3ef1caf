#include "TavroView.h"

#include "Utils/TavroException.h"

namespace Tavro {

DESCRIBE(TavroView, Component, Invalidate)

void TavroView::Show()
{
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
	CancelInvoke(&TavroView::Hide);
	InvokeAfter(&TavroView::Hide, seconds);
}

void TavroView::Invalidate() { throw TavroException("Not implemented method <" + ClassName(typeid(*this)) + ".Invalidate()>"); }

} // namespace Tavro
