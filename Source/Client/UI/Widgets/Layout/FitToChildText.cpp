/*
 * Measures a label and sizes the frame around it. New text, a changed number of children or
 * enabling the component leads to Invalidate, which settles the width first, since the height of
 * wrapped text depends on it. SetText fits at once and leaves a flag for the next fixed step to
 * fit again. Each completed fit ends by running the stored callback.
 */
#include "FitToChildText.h"

#include <algorithm>
#include <utility>

namespace Tavro {

DESCRIBE(FitToChildText, Component, ChildText, Horizontal, Vertical, VerticalOnly, CanShrink, Margin, MinValue, MaxWidth)
DESCRIBE(FitToChildTextWidth, FitToChildText)

void FitToChildText::OnEnable()
{
	_childCount = Owner().ChildCount();
	Invalidate();
}

void FitToChildText::SetText(std::string text, Callback<> fitted)
{
	if(!ChildText)
		return;
	ChildText->SetText(std::move(text));
	// Stays stored, so it runs after every completed fit, not just the first one.
	_fitted = std::move(fitted);
	// The frame around it may get its own size only in the next layout.
	_updatePended = true;
	Invalidate();
}

void FitToChildText::OnFixedStep()
{
	const bool haveChildrenChanged = std::exchange(_childCount, Owner().ChildCount()) != Owner().ChildCount();
	// The exchange stands first so that the flag is cleared even when the children have changed
	// too.
	if(std::exchange(_updatePended, false) || haveChildrenChanged)
		Invalidate();
}

void FitToChildText::SetColor(Tavro::Color color)
{
	ChildText.If([&](Label &label) { label.Color = color; });
}

float FitToChildText::TextWidth() const
{
	float width = ChildText->PreferredSize().x;
	return MaxWidth > 0 ? std::min(MaxWidth, width) : width;
}

void FitToChildText::SetWidth(float width)
{
	Object &frame = Owner();
	float now = frame.Width.kind == Length::Units ? frame.Width.units : frame.Area.w;
	// With a margin of 20, text of 100 leaves a frame of 150 as it is, but makes it 120 if it can
	// shrink.
	frame.Width = std::max(CanShrink ? width + Margin : std::max(now, width + Margin), MinValue);
}

void FitToChildText::Invalidate()
{
	if(!ChildText || !(Horizontal || Vertical || VerticalOnly))
		return;
	float width = TextWidth();
	// A positive MaxWidth caps TextWidth, so equality means the limit is reached: text of 400
	// under a limit of 300 gives 300 and wraps.
	bool wraps = VerticalOnly || (Vertical && width >= MaxWidth);
	ChildText->Wrap = wraps;
	if(wraps) {
		Layout::Need(Owner());
		// It may have been narrow, for a short text.
		if(Horizontal && Owner().Area.w < width) {
			SetWidth(width);
			// The label's area is read next and must already reflect the new width.
			Layout::Now(Owner());
		}
		float room = ChildText->Owner().Area.w;
		Owner().Height = std::max(ChildText->PreferredSize(room).y + Margin, MinValue);
	}
	else {
		SetWidth(width);
		if(Vertical && CanShrink)
			Owner().Height = std::max(ChildText->PreferredSize().y + Margin, MinValue);
	}
	Finish();
}

void FitToChildTextWidth::Invalidate()
{
	if(!ChildText)
		return;
	SetWidth(TextWidth());
	Finish();
}

} // namespace Tavro
