/*
 * Clones a sample under the anchor or its own object, tells each copy that wants it its index, and
 * hides the sample at the end. Positions are left to the widgets that place children.
 */
#include "LayoutAligner.h"

#include "Client/UI/Screens/Fill.h"

#include <utility>

namespace Tavro {

DESCRIBE(LayoutAligner, Component, Count, SampleGo, Anchor)

void LayoutAligner::Init()
{
	// The flag is set even when there is no sample, so SampleGo must be assigned before the first
	// call.
	if(std::exchange(_init, true))
		return;
	for(int i = 0; i < MaxCount() && SampleGo; ++i) {
		Object &item = SampleGo->Clone(Anchor ? Anchor.Get() : &Owner());
		item.Scale = {1, 1};
		item.Turn = 0;
		_alignees.push_back(item);
		item.SetActive(true);
		item.Get<ILayoutAlignee>().If([i](ILayoutAlignee &alignee) { alignee.InitAlignee(i); });
	}
	OnInitComplete();
}

void LayoutAligner::OnInitComplete()
{
	SetActive(SampleGo, false);
}

void LayoutAligner::EnableLayoutGroup(bool enabled)
{
	for(const auto &component : Owner().Components())
		if(Widget *widget = component->AsWidget(); widget && widget->PlacesChildren())
			widget->SetEnabled(enabled);
}

} // namespace Tavro
