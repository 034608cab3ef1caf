#pragma once

#include "Engine/Objects/Description.h"
#include "Engine/Time/Routine.h"

namespace Tavro {

class Widget;

/// The base class of an object's behaviours. Subclasses override the life-cycle calls that they need; each call is guarded, so an
/// exception ends that call only.
class Component : public Entity {
public:
	Object &Owner() const { return *_owner; }
	virtual void Describe(Description &d);

	/// The component's own enabled flag, regardless of its object's activity.
	bool IsEnabled() const { return _switchedOn; }
	void SetEnabled(bool enabled);
	/// True when enabled, and its object and all ancestors are active.
	bool IsActiveAndEnabled() const;

	/// Once, when its object is first active; all components of a new subtree before the first `OnEnable`.
	virtual void OnCreate() {}
	virtual void OnEnable() {}
	/// Once, before its first step.
	virtual void OnStart() {}
	/// Every `GameTime::FixedStep` seconds of game time.
	virtual void OnFixedStep() {}
	virtual void OnFrame(float) {}
	/// After every `OnFrame`, routine and tween of the frame.
	virtual void OnLateFrame() {}
	virtual void OnDisable() {}
	virtual void OnDestroy() {}
	/// The application goes to the background, or comes back.
	virtual void OnPause(bool) {}
	virtual void OnQuit() {}

	/// The first step runs inside this call. The routine ends by itself, by its handle, or when the object is
	/// deactivated or destroyed. On an inactive object none starts.
	RoutineHandle StartRoutine(Routine routine);
	void StopRoutines();

	/// The owner for callbacks that are dropped when this component is disabled, and so must be added again in each `OnEnable`:
	///   UserManager::Instance()->OnItemUpdate.Add({WhileEnabled(), [this] { Invalidate(); }});
	/// A full-screen popup switches off all that it covers. So whoever listens only while enabled also reads the present state in
	/// `OnEnable`, and whoever keeps a state in an `Animator`, which forgets it, sets it again there.
	Mortal *WhileEnabled();

	/// Calls the operation after some game time, whether the object is active or not; 0: in the next frame.
	/// `InvokeAfter(&MissionPopup::Close, 0.5f)` calls the `Close` of the most derived class; a name is looked up in the
	/// description.
	template <class C> void InvokeAfter(void (C::*operation)(), float seconds) { Schedule(AsCall(operation), seconds, 0); }
	void InvokeAfter(std::string_view operation, float seconds) { Schedule(FindCall(operation), seconds, 0); }
	template <class C> void InvokeRepeating(void (C::*operation)(), float first, float every)
	{
		Schedule(AsCall(operation), first, every);
	}
	template <class C> void CancelInvoke(void (C::*operation)()) { Cancel(AsCall(operation)); }
	void CancelInvoke(std::string_view operation) { Cancel(FindCall(operation)); }
	/// Cancels all delayed calls of this component.
	void CancelInvoke();
	template <class C> bool IsInvoking(void (C::*operation)()) const { return IsScheduled(AsCall(operation)); }

	/// This component as a widget; null if it is none.
	virtual Widget *AsWidget() { return nullptr; }

protected:
	std::shared_ptr<void> KeepAll() override;

private:
	using DelayedCall = void (Component::*)();

	template <class C> static DelayedCall AsCall(void (C::*operation)()) { return static_cast<DelayedCall>(operation); }
	/// For an unknown name, logs an error and returns an empty call.
	DelayedCall FindCall(std::string_view operation);
	void Schedule(DelayedCall call, float seconds, float every);
	void Cancel(DelayedCall call);
	bool IsScheduled(DelayedCall call) const;

	Object *_owner = nullptr;
	std::unique_ptr<Mortal> _whileEnabled;
	mutable const ComponentClass *_class = nullptr;
	bool _switchedOn = true, _created = false, _enabled = false, _started = false, _listed = false, _hasRoutines = false;
	friend class Object;
	friend class World;
	friend class Routines;
	friend struct ComponentClass;
};

} // namespace Tavro
