#pragma once

#include "Engine/UI/Selectable.h"

namespace Tavro {

class ToggleGroup;

/// A toggle. Its descendant named "On" is shown while it is on, "Off" while it is off.
class Toggle : public Selectable {
public:
	void Describe(Description &d) override;
	/// Joins the group above it, when there is one.
	void OnCreate() override;
	void OnPointerClick(const PointerEvent &) override;

	bool IsOn() const { return _isOn; }
	/// Raises the change event if the state changes.
	virtual void SetIsOn(bool on) { Set(on, true); }
	void SetIsOnWithoutNotify(bool on) { Set(on, false); }

	void SetGroup(Ref<ToggleGroup> group);

	BoundEvent<bool> Changed;
	Ref<Object> On, Off;

private:
	void Set(bool on, bool notify);
	void ShowState();

	bool _isOn = false;
	Ref<ToggleGroup> _group;
	friend class ToggleGroup;
};

} // namespace Tavro
