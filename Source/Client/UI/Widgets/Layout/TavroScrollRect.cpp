/*
 * Lets the base class handle the start and end of a drag before it passes the event to the
 * callback.
 */
#include "TavroScrollRect.h"

namespace Tavro {

DESCRIBE(TavroScrollRect, ScrollArea)

void TavroScrollRect::OnBeginDrag(const PointerEvent &event)
{
	ScrollArea::OnBeginDrag(event);
	BeginDragCallback(event);
}

void TavroScrollRect::OnEndDrag(const PointerEvent &event)
{
	ScrollArea::OnEndDrag(event);
	EndDragCallback(event);
}

} // namespace Tavro
