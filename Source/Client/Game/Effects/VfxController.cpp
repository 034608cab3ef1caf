/*
 * Places an effect object, switches it on and off, and in two variants draws a beam or flies a
 * projectile. Init stores the Showing and then calls the virtual SetTransform, so a variant's own
 * placement runs from the shared code; Hide likewise can end in the virtual Reset. The chain
 * variant records its target anchors in CombatLogPlayer, from which a later sequential beam takes
 * its start and its delay. The projectile variant lets a tween drive OnProjectileMove. Init has to
 * come before Show, which works on the stored Showing.
 */
#include "VfxController.h"

#include "Client/Game/Effects/LineWaveEx.h"
#include "Client/Game/Playback/CombatLogPlayer.h"
#include "Client/UI/Screens/Fill.h"

namespace Tavro {

bool VfxController::Init(const Showing &showing)
{
	if(!showing.VfxGo || !showing.Input)
		return false;
	showing.VfxGo->SetActive(false);
	// SetTransform reads `_showing`, so this has to be stored first. The object is already off by
	// then, so it is not seen jumping to its place.
	_showing = showing;
	return SetTransform();
}

bool VfxController::SetTransform()
{
	const VfxBehaviour &input = *_showing.Input;
	IVfxActor *owner = _showing.OwnerOf(input.VfxAnchor);
	if(!owner)
		return false;
	const Ref<Object> anchor = owner->GetAnchorTransform(input.VfxAnchor.AnchorType, input.VfxAnchor.AnchorName);
	// Without its place it is seen where it is.
	if(!anchor)
		return true;
	Object &object = *_showing.VfxGo;
	object.SetPosition(input.UseAnchorPosition ? anchor->Position() : Vec3());
	object.SetRotation(input.UseAnchorRotation ? anchor->Rotation() : Quat());
	// Read before the parent may change, so that the effect ends with the local scale it had,
	// whatever the new parent does to it.
	const Vec3 scale = object.LocalScale();
	if(input.UseAnchorByRoot)
		object.SetParent(anchor.Get(), true);
	object.SetLocalScale(input.UseLocalScaleOne ? Vec3{1, 1, 1} : scale);
	// Offset and rotation are added last and in local terms, so under an anchor they follow its
	// axes. Without a parent, an anchor position of (2, 0, 0) and an offset of (0, 0.5, 0) put the
	// effect at (2, 0.5, 0).
	object.SetLocalPosition(object.LocalPosition() + input.VfxAnchor.AnchorOffset);
	object.SetLocalEuler(object.LocalEuler() + input.VfxAnchor.AnchorRotation);
	return true;
}

void VfxController::Show()
{
	SetActive(_showing.VfxGo, true);
}

float VfxController::Hide()
{
	SetActive(_showing.VfxGo, false);
	Reset();
	return 0;
}

// ---- Chains

bool ChainVfxController::Init(const Showing &showing)
{
	if(!showing.VfxGo)
		return false;
	// Has to be found before the base Init, which calls SetTransform, where the line gets its two
	// ends.
	_line = showing.VfxGo->Below<LineWaveEx>(true);
	VfxController::Init(showing);
	return true;
}

bool ChainVfxController::SetTransform()
{
	const auto *input = dynamic_cast<const ChainVfxBehaviour *>(_showing.Input.get());
	IVfxActor *from = input ? _showing.OwnerOf(input->VfxAnchor) : nullptr,
	          *to = input ? _showing.OwnerOf(input->SecondaryVfxAnchor) : nullptr;
	if(!from || !to)
		return false;
	Ref<Object> start = from->GetAnchorTransform(input->VfxAnchor.AnchorType, input->VfxAnchor.AnchorName);
	_targetAnchor = to->GetAnchorTransform(input->SecondaryVfxAnchor.AnchorType, input->SecondaryVfxAnchor.AnchorName);
	Object &object = *_showing.VfxGo;
	object.SetParent(start.Get());
	object.SetLocalPosition({1, 1, 1});
	object.SetLocalRotation({});
	object.SetLocalScale({1, 1, 1});
	_chainDelay = 0;
	if(!_line)
		return true;
	if(input->SequentialChain && _showing.Actor) {
		_chainKey = _showing.Actor->UnitId().Text() + "_" + input->VfxAddressable;
		int count = 0;
		// The chain is asked before this beam adds its own target; otherwise the beam could find
		// itself as its predecessor.
		if(const Ref<Object> last = CombatLogPlayer::Instance().GetLastChainAnchor(_chainKey, count))
			start = last;
		// With a SequentialDelay of 0.2 and a count of 2 the beam waits 0.4 seconds; a count of 0
		// means no wait.
		_chainDelay = input->SequentialDelay * float(count);
		CombatLogPlayer::Instance().AddChainAnchor(_chainKey, _targetAnchor);
	}
	_line->OptionalStart = start;
	_line->OptionalTarget = _targetAnchor;
	_line->LineLifeTime = _showing.Duration;
	return true;
}

void ChainVfxController::Show()
{
	const auto show = [this] {
		VfxController::Show();
		_line.If([](LineWaveEx &line) { line.Init(); });
	};
	if(_chainDelay > 0 && _showing.VfxGo)
		Tween::Call(*_showing.VfxGo, _chainDelay, {this, show});
	else
		show();
}

float ChainVfxController::Hide()
{
	// A delayed beam is not switched off here. It stays on, and the returned seconds tell the
	// caller when to release it.
	const float delay = _chainDelay;
	RemoveChainAnchor();
	// Who started later ends later.
	if(delay <= 0)
		VfxController::Hide();
	return delay;
}

void ChainVfxController::RemoveChainAnchor()
{
	// The exchange empties the key, so a second call, as when Hide leads on to Reset, removes
	// nothing more.
	if(!_chainKey.empty())
		CombatLogPlayer::Instance().RemoveChainAnchor(std::exchange(_chainKey, {}), _targetAnchor);
}

void ChainVfxController::Reset()
{
	// Needs `_targetAnchor`, so it runs before that is cleared.
	RemoveChainAnchor();
	_line = nullptr;
	_targetAnchor = nullptr;
	VfxController::Reset();
}

// ---- Projectiles

bool ProjectileVfxController::Init(const Showing &showing)
{
	if(!showing.VfxGo)
		return false;
	VfxController::Init(showing);
	return true;
}

bool ProjectileVfxController::SetTransform()
{
	const auto *input = dynamic_cast<const ProjectileVfxBehaviour *>(_showing.Input.get());
	IVfxActor *from = input ? _showing.OwnerOf(input->VfxAnchor) : nullptr,
	          *to = input ? _showing.OwnerOf(input->SecondaryVfxAnchor) : nullptr;
	if(!from || !to)
		return false;
	const VfxAnchorInfo &start = input->VfxAnchor, &target = input->SecondaryVfxAnchor;
	_startPosition = from->GetAnchorPosition(start.AnchorType, start.AnchorName);
	_targetPosition = to->GetAnchorPosition(target.AnchorType, target.AnchorName);
	// Offsets are measured along the flight: x sideways, y up, z ahead. From (0, 0, 0) to (0, 0,
	// 10), `ahead` is (0, 0, 1) and `_xNormal` is (-1, 0, 0), so an offset of (1, 2, 3) moves a
	// point by (-1, 2, 3).
	const Vec3 ahead = (_targetPosition - _startPosition).Normalized(), up{0, 1, 0};
	_xNormal = ahead.Cross(up);
	const auto offset = [&](Vec3 by) { return _xNormal * by.x + up * by.y + ahead * by.z; };
	_startPosition += offset(start.AnchorOffset);
	_targetPosition += offset(target.AnchorOffset);
	_showing.VfxGo->SetLocalScale({1, 1, 1});
	_showing.VfxGo->SetPosition(_startPosition);
	return true;
}

void ProjectileVfxController::Show()
{
	// They may have moved since.
	if(!_showing.VfxGo || !SetTransform())
		return VfxController::Show();
	VfxController::Show();
	// The static cast holds because SetTransform returns true only after its dynamic cast to the
	// same type succeeded.
	const auto &input = static_cast<const ProjectileVfxBehaviour &>(*_showing.Input);
	// The callback tests `alive` before it touches `this`, as the tween could otherwise call into
	// a controller that is gone.
	_flight = Tween::Value(*_showing.VfxGo, _startPosition, _targetPosition, _showing.Duration,
	                       [this, alive = Presence()](Vec3 position) {
		                       if(*alive)
			                       OnProjectileMove(position);
	                       });
	_flight.SetDelay(input.StartTimeDelay).SetEase(input.MovementType);
}

void ProjectileVfxController::OnProjectileMove(Vec3 position)
{
	const auto *input = dynamic_cast<const ProjectileVfxBehaviour *>(_showing.Input.get());
	if(!input || !_showing.VfxGo)
		return;
	Object &object = *_showing.VfxGo;
	// At the target no direction is left to look in, so the last rotation is kept.
	const bool isThere = (position - _targetPosition).Length() < 1e-5f;
	const float time = _flight.Elapsed(), distance = (_targetPosition - _startPosition).Length();
	// Sideways sway grows with the distance: a curve value of 0.5, a scale of 0.2 and a distance
	// of 10 give 1. The height does so only if ProportionalOrbitCurveY is set; otherwise the same
	// numbers give 0.1.
	const float side = input->OrbitCurveX.At(time) * input->OrbitCurveXScale * distance;
	const float height = input->OrbitCurveY.At(time) * input->OrbitCurveYScale * (input->ProportionalOrbitCurveY ? distance : 1);
	const Vec3 place = position + Vec3{0, height, 0} + _xNormal * side;
	// Runs before the move, so the object looks from its previous place towards the new one.
	if(!isThere && input->LookAtOnFrame == ProjectileLookAtType::Direction)
		object.LookAt(place);
	object.SetPosition(place);
	if(!isThere && input->LookAtOnFrame == ProjectileLookAtType::Target)
		object.LookAt(_targetPosition);
}

float ProjectileVfxController::Hide()
{
	_flight.Cancel();
	return VfxController::Hide();
}

void ProjectileVfxController::Reset()
{
	_flight.Cancel();
	VfxController::Reset();
}

} // namespace Tavro
