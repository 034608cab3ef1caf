/*
 * Scrolls a row of background pieces along z and passes changes of the dungeon state on to
 * animators. `Init` fills the pieces, `Move` sets the distance per fixed step, and `OnFixedStep`
 * shifts them and sends those past the limit to the other end.
 */
#include "DungeonBackground.h"

#include "Client/Managers/AddressableManager.h"
#include "Engine/Rendering/Drawing.h"

namespace Tavro {

DESCRIBE(DungeonBackground, Component, RollingDungeonBgs, DungeonBgRefs, BgSize, DungeonStateAnimators)

void DungeonBackground::Init()
{
	Drawing::Get().Stage.Settings.CloudGroundOffset = 0;
	for(size_t i = 0; i < std::min(RollingDungeonBgs.size(), DungeonBgRefs.size()); ++i)
		AddressableManager::Instance().Instantiate(DungeonBgRefs[i], RollingDungeonBgs[i], false);
}

void DungeonBackground::Move(float moveSpeed)
{
	if(!RollingDungeonBgs.empty())
		_moveSpeed = moveSpeed;
}

void DungeonBackground::OnFixedStep()
{
	if(!IsMoving())
		return;
	Drawing::Get().Stage.Settings.CloudGroundOffset += _moveSpeed * .04f;
	const float size = float(BgSize), count = float(RollingDungeonBgs.size()), last = count < 3 ? -size : -1.5f * size;
	for(const Ref<Object> &piece : RollingDungeonBgs)
		if(piece) {
			Vec3 place = piece->LocalPosition();
			place.z -= _moveSpeed;
			// With three pieces of size 100 the limit is -150, so one at -151 goes to 149. Adding
			// the row's full length, not setting a fixed place, keeps the spacing even.
			if(place.z < last)
				place.z += size * count;
			piece->SetLocalPosition(place);
		}
}

Ref<Object> DungeonBackground::GetActiveDungeonBg() const
{
	// Looks for the piece that spans zero: with size 100, -30 and 0 qualify, -100 doesn't. A
	// missing piece counts as 1 and so fails.
	for(const Ref<Object> &piece : RollingDungeonBgs)
		if(const float z = piece ? piece->LocalPosition().z : 1; z <= 0 && z + float(BgSize) > 0)
			return piece;
	return {};
}

void DungeonBackground::OnDungeonStateChanged(DungeonState current, DungeonState)
{
	for(const Ref<Animator> &animator : DungeonStateAnimators)
		if(animator && animator->HasParameter("DungeonState")) {
			// Set before the trigger, so that a transition it starts finds the new state.
			animator->SetInteger("DungeonState", int(current));
			animator->SetTrigger("action");
		}
}

void DungeonBackground::CollectDungeonStateAnimators()
{
	DungeonStateAnimators = Owner().AllBelow<Animator>();
	std::erase_if(DungeonStateAnimators, [](const Ref<Animator> &animator) { return !animator->HasParameter("DungeonState"); });
}

void DungeonBackground::ShowShadows(bool visible)
{
	if(visible) {
		for(const Ref<FigureBody> &body : std::exchange(_shadowOffRenderers, {}))
			body.If([](FigureBody &present) { present.Look.HasShadow = true; });
		return;
	}
	// Only bodies that had a shadow are remembered, so the rest gain none when shadows return;
	// hiding twice adds nothing.
	for(const Ref<FigureBody> &body : Owner().AllBelow<FigureBody>())
		if(std::exchange(body->Look.HasShadow, false))
			_shadowOffRenderers.push_back(body);
}

} // namespace Tavro
