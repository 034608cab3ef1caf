#include "FightArea.h"

#include "Client/Game/Combat/CombatModelView.h"
#include "Client/Game/Combat/CombatViewManager.h"
#include "Client/Game/Combat/FighterSpot.h"
#include "Client/Game/Combat/UnitModelResource.h"
#include "Client/SceneManagement/Scenes/CombatSceneRoot.h"
#include "Client/UI/Combat/UnitHpViewFollow.h"
#include "Engine/Rendering/StageCamera.h"

#include <algorithm>
#include <functional>
#include <numbers>
#include <span>

namespace Tavro {

DESCRIBE(FightArea, Component, Room)

namespace {

/// A fighter as the camera sees him, in units of the screen.
struct Silhouette {
	/// What a number takes above the head, and the ring below the feet.
	static constexpr float NumberRoom = 74, RingRoom = 24;

	UnitModelView *View;
	FighterSpot *Spot;
	bool IsStanding;
	/// How far the picture reaches to the sides of the feet, in shares of its height. Whoever falls lies to one side.
	float Left = .55f, Right = .55f;
	Vec2 Feet{};
	float Height = 0;
	/// What the bar takes that hangs over the head.
	float BarRoom = 0;

	void StandAt(const Camera &camera, Vec3 point)
	{
		const Vec3 seen = camera.ToScreen(point);
		Feet = seen.Flat();
		Height = View->GetScale() * camera.ZoomAt(seen.z);
	}
	Vec2 Middle() const { return Feet + Vec2{0, Height / 2}; }
	void KeepInside(Rect area)
	{
		Feet.x = std::max(std::min(Feet.x, area.Right() - Height * Right), area.x + Height * Left);
		Feet.y = std::max(std::min(Feet.y, area.Top() - Height - BarRoom - NumberRoom), area.y + RingRoom);
	}
	void LeanWith(const Figure &figure)
	{
		constexpr float margin = 1.1f;
		const float angle = figure.Posture.Fall * std::numbers::pi_v<float> / 180, head = -std::sin(angle) * figure.Facing;
		const float half = std::abs(std::cos(angle)) / 2;
		Left = margin * (half + std::max(0.f, -head));
		Right = margin * (half + std::max(0.f, head));
	}
	Rect Picture() const { return {Feet.x - Height / 2, Feet.y, Height, Height}; }
	Rect Face() const
	{
		const float size = Height * .42f;
		return {Feet.x - size / 2, Feet.y + Height - size, size, size};
	}
};

std::vector<Silhouette> FindFighters(const CombatModelView &field, const Camera &camera)
{
	std::vector<Silhouette> fighters;
	for(const CombatModelView::Views *side : {&field.CharacterModeViews, &field.MonsterModelViews})
		for(const Ref<UnitModelView> &view : *side) {
			const SharedUnit *unit = view && view->Owner().IsActive() ? view->Unit() : nullptr;
			const Ref<FighterSpot> spot = unit && view->Resource() ? view->Owner().Parent()->Get<FighterSpot>() : nullptr;
			if(!spot)
				continue;
			const bool isStanding = unit->IsLive() && view->DeadAnimationState() == Alive;
			Silhouette &fighter = fighters.emplace_back(Silhouette{view.Get(), spot.Get(), isStanding});
			fighter.StandAt(camera, isStanding ? spot->Home(*view) : view->Owner().Position());
			if(const Ref<UnitHpView> bar = view->HpView(); dynamic_cast<UnitHpViewFollow *>(bar.Get()))
				fighter.BarRoom = bar->Owner().Area.h;
			view->Resource()->Owner().Get<FigureBody>().If([&](FigureBody &body) { fighter.LeanWith(body.Look); });
		}
	return fighters;
}

/// Pushes two fighters apart until their ovals only touch. The smaller one gives way more.
void PushApart(Silhouette &a, Silhouette &b, Vec2 room)
{
	const Vec2 reach = room * ((a.Height + b.Height) / 2), way = b.Middle() - a.Middle();
	const Vec2 share = way == Vec2() ? Vec2{.01f, 0} : Vec2{way.x / reach.x, way.y / reach.y};
	const float distance = share.Length();
	if(!(distance < 1))
		return;
	const Vec2 push = share * reach * ((1 - distance) / distance);
	const float weightOfA = a.Height * a.Height / (a.Height * a.Height + b.Height * b.Height);
	a.Feet -= push * (1 - weightOfA);
	b.Feet += push * weightOfA;
}

} // namespace

Rect FightArea::Current()
{
	return _shown && _shown->Owner().IsActive() ? _shown->Owner().ScreenArea() : Layout::Screen;
}

static const std::vector<Rect> noAreas;

const std::vector<Rect> &FightArea::Occupied()
{
	return _shown && _shown->Owner().IsActive() ? _shown->_occupied : noAreas;
}

const std::vector<Rect> &FightArea::Figures()
{
	return _shown && _shown->Owner().IsActive() ? _shown->_figures : noAreas;
}

const Rect *FightArea::Nearest(Vec2 point)
{
	const std::vector<Rect> &figures = Figures();
	const auto distance = [=](const Rect &figure) { return (point - figure.At({.5f, 1})).Length(); };
	const auto nearest = std::ranges::min_element(figures, {}, distance);
	return nearest == figures.end() ? nullptr : &*nearest;
}

void FightArea::OnFrame(float seconds)
{
	const Ref<StageCamera> lens = CombatSceneRoot::Instance ? CombatSceneRoot::Instance->MainCamera() : nullptr;
	const Ref<CombatModelView> field = CombatViewManager::Instance ? CombatViewManager::Instance->CombatModelView : nullptr;
	if(!lens || !field)
		return;
	const Rect area = Owner().ScreenArea();
	// The camera looks at the fighters' feet, which belong half a figure below the middle of the area.
	constexpr float halfAFigure = 120;
	lens->Drop = std::max(0.f, (Layout::Screen.Center().y - area.Center().y + halfAFigure) / Layout::Screen.h);
	const Camera camera = lens->View();
	std::vector<Silhouette> fighters = FindFighters(*field, camera);
	const auto fallen = std::stable_partition(fighters.begin(), fighters.end(), std::mem_fn(&Silhouette::IsStanding));
	const std::span standing(fighters.data(), size_t(fallen - fighters.begin()));

	constexpr int rounds = 12;
	for(int round = 0; round < rounds; ++round)
		for(size_t i = 0; i < standing.size(); ++i) {
			for(size_t other = i + 1; other < standing.size(); ++other)
				PushApart(standing[i], standing[other], Room);
			standing[i].KeepInside(area);
		}

	Vec3 ground;
	for(Silhouette &fighter : standing)
		if(camera.GroundUnder(fighter.Feet, ground))
			fighter.Spot->Approach(*fighter.View, ground, seconds);
	_occupied.clear();
	_figures.clear();
	for(Silhouette &fighter : fighters) {
		// The edges hold also while he glides or falls, and while the camera turns.
		fighter.StandAt(camera, fighter.View->Owner().Position());
		fighter.KeepInside(area);
		if(camera.GroundUnder(fighter.Feet, ground))
			fighter.Spot->Put(*fighter.View, ground);
		if(!fighter.IsStanding)
			continue;
		_figures.push_back(fighter.Picture());
		_occupied.push_back(fighter.Face());
		if(const Ref<UnitHpView> bar = fighter.View->HpView(); bar && bar->IsOpen()) {
			const Rect hanging = bar->Owner().ScreenArea();
			const float width = bar->Width();
			_occupied.push_back({hanging.Center().x - width / 2, hanging.y, width, bar->Height()});
		}
	}
}

} // namespace Tavro
