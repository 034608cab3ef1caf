#pragma once

#include "Client/Game/Combat/UnitModelView.h"
#include "Client/Game/Playback/TimelineTracks.h"
#include "Engine/Time/Tween.h"

namespace Tavro {

class LineWaveEx;

/// How one showing of an effect goes: this one stands in its place from beginning to end.
class VfxController : public Mortal {
public:
	struct Showing {
		std::string VfxId;
		Ref<Object> VfxGo;
		Ref<UnitModelView> Actor, Target;
		std::shared_ptr<const VfxBehaviour> Input;
		/// Below 0 it stays.
		float Duration = 0;

		IVfxActor *OwnerOf(const VfxAnchorInfo &place) const
		{
			return UnitModelView::GetVfxActor(place.TargetType, Actor.Get(), Target.Get());
		}
	};

	/// The object is switched off until `Show`.
	virtual bool Init(const Showing &showing);
	virtual void Show();
	/// In how many seconds the object can be given back.
	virtual float Hide();
	virtual void Reset() { _showing = {}; }
	const Showing &Now() const { return _showing; }

protected:
	/// Puts it where it belongs. False when it belongs to nobody.
	virtual bool SetTransform();

	Showing _showing;
};

/// A line from one to the other. Those of one spell go on from target to target, one after the other.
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
	/// Empty for one that stands alone.
	std::string _chainKey;
	float _chainDelay = 0;
};

/// Something that flies from one to the other.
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
