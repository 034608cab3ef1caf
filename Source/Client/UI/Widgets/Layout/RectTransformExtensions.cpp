/*
 * Turns presets into pivots and anchors through one table of points and strips.
 * SetAnchoredPosition sets the pivot, then the anchor with its shift. SetRelatedPosition does the
 * same under a target, which it borrows as parent unless the object is to stay there.
 */
#include "RectTransformExtensions.h"

#include <iterator>

namespace Tavro {

// Two corners as fractions of the parent, with y pointing up. Equal corners are a point, different
// ones a strip or the whole area.
struct Span {
	Vec2 min, max;
};
// Indexed by AnchorPresets, so the order must match that enum; TopRight is 2 and finds {1, 1}. The
// first nine must also match PivotPresets.
static const Span ANCHORS[] = {{{0, 1}, {0, 1}},         {{.5f, 1}, {.5f, 1}}, {{1, 1}, {1, 1}}, {{0, .5f}, {0, .5f}},
                               {{.5f, .5f}, {.5f, .5f}}, {{1, .5f}, {1, .5f}}, {{0, 0}, {0, 0}}, {{.5f, 0}, {.5f, 0}},
                               {{1, 0}, {1, 0}},         {{0, 0}, {0, 1}},     {{1, 0}, {1, 1}}, {{.5f, 0}, {.5f, 1}},
                               {{0, 1}, {1, 1}},         {{0, .5f}, {1, .5f}}, {{0, 0}, {1, 0}}, {{0, 0}, {1, 1}}};

void RectTransformExtensions::SetAnchoredPosition(Ref<Object> rect, AnchorPresets anchor, PivotPresets pivot, float posX,
                                                  float posY)
{
	if(!rect)
		return;
	SetPivot(*rect, pivot);
	SetAnchor(*rect, anchor, posX, posY);
}

void RectTransformExtensions::SetPivot(Object &rect, PivotPresets pivot)
{
	// The first nine anchors are the points that a pivot can lie on.
	if(size_t(pivot) <= size_t(PivotPresets::BottomRight))
		rect.Pivot = ANCHORS[size_t(pivot)].min;
}

void RectTransformExtensions::SetAnchor(Object &rect, AnchorPresets anchor, float posX, float posY)
{
	// Margins that cancel out move a thing without changing its size.
	rect.Margin = {-posY, -posX, posY, posX};
	// As size_t a negative number becomes huge, so one comparison turns away both ends.
	if(size_t(anchor) < std::size(ANCHORS))
		rect.At = Anchors(ANCHORS[size_t(anchor)].min, ANCHORS[size_t(anchor)].max);
}

void RectTransformExtensions::SetRelatedPosition(Ref<Object> rect, Ref<Object> target, AnchorPresets anchor, PivotPresets pivot,
                                                 float posX, float posY, bool setAsChild)
{
	if(!rect || !target)
		return;
	Ref<Object> parent = rect->Parent();
	rect->SetParent(target.Get());
	// An offset left from the old place would shift the new one.
	rect->Offset = {};
	SetAnchoredPosition(rect, anchor, pivot, posX, posY);
	if(setAsChild)
		return;
	// Laid out while still under the target, because the place found here has to outlast the
	// return to the old parent.
	Layout::Now(*rect);
	rect->SetParent(parent.Get(), true);
}

} // namespace Tavro
