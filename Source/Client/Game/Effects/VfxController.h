#pragma once

#include "Client/Game/Combat/UnitModelView.h"
#include "Client/Game/Playback/TimelineTracks.h"
#include "Engine/Time/Tween.h"

namespace Tavro {

class LineWaveEx;

/// Controls one showing of an effect. This base class keeps it at its anchor throughout.
class VfxController : public Mortal {
public:
	struct Showing {
		std::string VfxId;
		Ref<Object> VfxGo;
		Ref<UnitModelView> Actor, Target;
		std::shared_ptr<const VfxBehaviour> Input;
		/// A negative duration lasts until it is hidden.
		float Duration = 0;

		IVfxActor *OwnerOf(const VfxAnchorInfo &place) const
		{
			return UnitModelView::GetVfxActor(place.TargetType, Actor.Get(), Target.Get());
		}
	};

	/// The object is switched off until `Show`.
	virtual bool Init(const Showing &showing);
	virtual void Show();
	/// Returns the seconds after which the object can be released.
	virtual float Hide();
	virtual void Reset() { _showing = {}; }
	const Showing &Now() const { return _showing; }

protected:
	/// Moves the effect to its anchor. False when it has no owner.
	virtual bool SetTransform();

	Showing _showing;
};

/// A beam from actor to target. The beams of one spell continue from target to target, in sequence.
class ChainVfxController : public VfxController {
public:
	bool Init(const Showing &showing) override;
	void Show() override;
	float Hide() override;
	void Reset() override;

protected:
	bool SetTransform() override;

private:
	void RemoveChainAnchor();

	Ref<LineWaveEx> _line;
	Ref<Object> _targetAnchor;
	/// Groups the beams of one spell; empty for a single beam.
	std::string _chainKey;
	float _chainDelay = 0;
};

/// A projectile from actor to target.
class ProjectileVfxController : public VfxController {
public:
	bool Init(const Showing &showing) override;
	void Show() override;
	float Hide() override;
	void Reset() override;

protected:
	bool SetTransform() override;

private:
	void OnProjectileMove(Vec3 position);

	Tween _flight;
	Vec3 _startPosition, _targetPosition, _xNormal;
};

} // namespace Tavro
