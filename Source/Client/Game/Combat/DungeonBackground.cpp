#include "DungeonBackground.h"

namespace Tavro {

DESCRIBE(DungeonBackground, Component, RollingDungeonBgs, BgSize, DungeonStateAnimators)

void DungeonBackground::Move(float moveSpeed)
{
	if(!RollingDungeonBgs.empty())
		_moveSpeed = moveSpeed;
}

void DungeonBackground::OnFixedStep()
{
	if(!IsMoving())
		return;
	const float size = float(BgSize), count = float(RollingDungeonBgs.size()), last = count < 3 ? -size : -1.5f * size;
	for(const Ref<Object> &piece : RollingDungeonBgs)
		if(piece) {
			Vec3 place = piece->LocalPosition();
			place.z -= _moveSpeed;
			if(place.z < last)
				place.z += size * count;
			piece->SetLocalPosition(place);
		}
}

Ref<Object> DungeonBackground::GetActiveDungeonBg() const
{
	for(const Ref<Object> &piece : RollingDungeonBgs)
		if(const float z = piece ? piece->LocalPosition().z : 1; z <= 0 && z + float(BgSize) > 0)
			return piece;
	return {};
}

void DungeonBackground::OnDungeonStateChanged(DungeonState current, DungeonState)
{
	for(const Ref<Animator> &animator : DungeonStateAnimators)
		if(animator && animator->HasParameter("DungeonState")) {
			animator->SetInteger("DungeonState", int(current));
			animator->SetTrigger("action");
		}
}

} // namespace Tavro
