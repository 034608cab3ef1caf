#include "FightArea.h"

#include "Client/Game/Combat/CombatModelView.h"
#include "Client/Game/Combat/CombatViewManager.h"
#include "Client/Game/Combat/FighterSpot.h"
#include "Client/Game/Combat/UnitModelResource.h"
#include "Client/SceneManagement/Scenes/CombatSceneRoot.h"
#include "Engine/Rendering/StageCamera.h"

#include <algorithm>

namespace Tavro {

DESCRIBE(FightArea, Component, Room)

namespace {

/// A fighter as the camera sees him, in units of the screen.
struct Silhouette {
	/// What the health bar takes above the head, and the ring below the feet.
	static constexpr float BarRoom = 50, RingRoom = 24;

	UnitModelView *View;
	FighterSpot *Spot;
	Vec2 Feet{};
	float Height = 0;

	void StandAt(const Camera &camera, Vec3 point)
	{
		const Vec3 seen = camera.ToScreen(point);
		Feet = seen.Flat();
		Height = View->GetScale() * camera.ZoomAt(seen.z);
	}
	Vec2 Middle() const { return Feet + Vec2{0, Height / 2}; }
	void KeepInside(Rect area)
	{
		Feet.x = std::max(std::min(Feet.x, area.Right() - Height * .55f), area.x + Height * .55f);
		Feet.y = std::max(std::min(Feet.y, area.Top() - Height - BarRoom), area.y + RingRoom);
	}
};

std::vector<Silhouette> FindLivingFighters(const CombatModelView &field, const Camera &camera)
{
	std::vector<Silhouette> fighters;
	for(const CombatModelView::Views *side : {&field.CharacterModeViews, &field.MonsterModelViews})
		for(const Ref<UnitModelView> &view : *side) {
			const SharedUnit *unit = view && view->Owner().IsActive() ? view->Unit() : nullptr;
			if(!unit || !unit->IsLive() || view->DeadAnimationState() != Alive)
				continue;
			if(const Ref<FighterSpot> spot = view->Owner().Parent()->Get<FighterSpot>()) {
				fighters.push_back({view.Get(), spot.Get()});
				fighters.back().StandAt(camera, spot->Home(*view));
			}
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
	std::vector<Silhouette> fighters = FindLivingFighters(*field, camera);

	constexpr int rounds = 12;
	for(int round = 0; round < rounds; ++round)
		for(size_t i = 0; i < fighters.size(); ++i) {
			for(size_t other = i + 1; other < fighters.size(); ++other)
				PushApart(fighters[i], fighters[other], Room);
			fighters[i].KeepInside(area);
		}

	for(Silhouette &fighter : fighters) {
		Vec3 ground;
		if(camera.GroundUnder(fighter.Feet, ground))
			fighter.Spot->Approach(*fighter.View, ground, seconds);
		// The edges hold also while he glides and the camera turns.
		fighter.StandAt(camera, fighter.View->Owner().Position());
		fighter.KeepInside(area);
		if(camera.GroundUnder(fighter.Feet, ground))
			fighter.Spot->Put(*fighter.View, ground);
	}
}

} // namespace Tavro
