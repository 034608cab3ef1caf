/*
 * Scrolls one content child by keeping an offset for each axis and placing the child shifted by
 * them at each layout. Arrange supplies the viewport and the content's size, from which each axis
 * gets its range; drags, the wheel and tweens then move the offsets. Offsets count from the top
 * left corner, while normalized positions count up from the bottom, so the vertical one is flipped
 * in each conversion. A normalized position waits in `_wanted` until a layout has set the ranges,
 * and both `Stop` and `SetPushed` drop it.
 */
#include "ScrollArea.h"

#include "Engine/Rendering/Drawing.h"
#include "Engine/Time/GameTime.h"

#include <algorithm>
#include <cmath>

namespace Tavro {

DESCRIBE(ScrollArea, Widget, Horizontal, Vertical, Endless, Interactable, Fade, Scrolled)

static const float WHEEL_STEP = 160;

void ScrollArea::OnFrame(float)
{
	Vec2 before = Pushed();
	// Real time: the game's time scale must not speed up scrolling.
	_across.Frame(GameTime::RealStep);
	_down.Frame(GameTime::RealStep);
	if(Pushed() != before)
		Scrolled.Fire(*this);
}

void ScrollArea::OnDisable()
{
	_across.Release();
	_down.Release();
	Stop();
}

Vec2 ScrollArea::Measure(float width)
{
	Vec2 need;
	for(const auto &child : Owner().ChildrenInPlace())
		if(Layout::IsOrdered(*child)) {
			Vec2 size = Layout::Measure(*child, width);
			need = {std::max(need.x, size.x), std::max(need.y, size.y)};
		}
	return need;
}

void ScrollArea::Arrange(Rect inside)
{
	SetView(inside);
	for(const auto &child : Owner().ChildrenInPlace())
		if(Layout::IsOrdered(*child)) {
			Vec2 need = Layout::Measure(*child, inside.w);
			// A fixed axis takes the viewport's size exactly, a scrolling one at least that: in a
			// view 300 high, content that needs 200 gets 300, and content that needs 500 keeps
			// 500.
			Vec2 size{Horizontal ? std::max(need.x, inside.w) : inside.w, Vertical ? std::max(need.y, inside.h) : inside.h};
			SetContentSize(size);
			Layout::Arrange(*child, {inside.x - _across.Position(), inside.Top() - size.y + _down.Position(), size.x, size.y});
		}
}

void ScrollArea::SetContentSize(Vec2 size)
{
	_across.IsEndless = _down.IsEndless = Endless;
	// The ranges come first because a waiting position is scaled by their lengths: with a vertical
	// length of 200, a wanted y of 0.25 becomes an offset of 150.
	_across.SetRange(size.x, _view.w);
	_down.SetRange(size.y, _view.h);
	if(_wanted)
		SetPushed({_wanted->x * _across.Length(), (1 - _wanted->y) * _down.Length()});
}

void ScrollArea::PrepareContent(Painter::Scope &scope)
{
	// Leave the frame around the area uncovered.
	const Edges &padding = Owner().Padding;
	Rect area = Owner().Area;
	float below = std::min(padding.bottom, 4.f), beside = std::min(padding.left, 4.f);
	scope.Clip({area.x + beside, area.y + below, area.w - 2 * beside, area.h - below - std::min(padding.top, 4.f)});
}

void ScrollArea::DrawOver(Painter &painter)
{
	if(Fade <= 0 || !Vertical)
		return;
	Rect area = Owner().Area;
	Color dark = Drawing::Get().Theme.Color("ink").Fade(.92f), clear = dark.Fade(0);
	// Each band is as high as the content hidden behind it, up to Fade, so it shrinks to nothing
	// at that end.
	float above = std::clamp(_down.Position(), 0.f, Fade), below = std::clamp(_down.Length() - _down.Position(), 0.f, Fade);
	painter.Fill({area.x, area.Top() - above, area.w, above}, dark, clear);
	painter.Fill({area.x, area.y, area.w, below}, clear, dark);
}

bool ScrollArea::WantsDrag(const PointerEvent &event)
{
	Vec2 way = event.Position - event.Start;
	bool across = std::abs(way.x) > std::abs(way.y);
	return Interactable && (Endless || (across ? Horizontal && _across.Length() > 0 : Vertical && _down.Length() > 0));
}

bool ScrollArea::Catch(const PointerEvent &)
{
	// Read before `Stop`, which ends the rolling.
	bool rolled = _across.IsRolling() || _down.IsRolling();
	Stop();
	return rolled;
}

void ScrollArea::OnBeginDrag(const PointerEvent &)
{
	Stop();
	_across.Grab();
	_down.Grab();
}

void ScrollArea::OnDrag(const PointerEvent &event)
{
	if(Horizontal)
		_across.Drag(-event.Delta.x);
	if(Vertical)
		_down.Drag(event.Delta.y);
	if(event.Delta != Vec2())
		Scrolled.Fire(*this);
}

void ScrollArea::OnEndDrag(const PointerEvent &)
{
	_across.Release();
	_down.Release();
}

bool ScrollArea::OnWheel(float notches)
{
	Glide &along = Vertical ? _down : _across;
	if(!Interactable || along.Length() <= 0)
		return false;
	Stop();
	along.SetPosition(along.Position() - notches * WHEEL_STEP);
	Scrolled.Fire(*this);
	return true;
}

Vec2 ScrollArea::NormalizedPosition() const
{
	if(_wanted)
		return *_wanted;
	return {_across.Length() > 0 ? _across.Position() / _across.Length() : 0,
	        _down.Length() > 0 ? 1 - _down.Position() / _down.Length() : 1};
}

void ScrollArea::SetNormalizedPosition(Vec2 position)
{
	// Must precede the assignment, since `Stop` clears `_wanted`.
	Stop();
	_wanted = position;
}

void ScrollArea::SetPushed(Vec2 by)
{
	_wanted.reset();
	_across.SetPosition(by.x);
	_down.SetPosition(by.y);
}

void ScrollArea::GlideTo(Vec2 pushed, float seconds, Ease ease, Callback<> done)
{
	Stop();
	if(seconds <= 0) {
		SetPushed(pushed);
		return done();
	}
	// Each step uses `SetPushed`, which leaves the tween alone; `Stop` would cancel it.
	_gliding = Tween::Value(*this, Vec3(Pushed()), Vec3(pushed), seconds, [this](Vec3 now) { SetPushed(now.Flat()); })
	               .SetEase(ease)
	               .OnComplete(done);
}

void ScrollArea::Stop()
{
	_gliding.Cancel();
	_wanted.reset();
	_across.Stop();
	_down.Stop();
}

} // namespace Tavro
