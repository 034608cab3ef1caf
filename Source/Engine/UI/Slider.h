#pragma once

#include "Engine/UI/Image.h"
#include "Engine/UI/Selectable.h"

namespace Tavro {

/// Shows a value in a range as a filled bar. With a handle it can be dragged; without one it is a progress bar.
class Slider : public Selectable, public DragListener {
public:
	void Describe(Description &d) override;
	void OnCreate() override { Show(); }
	void Prepare(Painter::Scope &scope) override;
	void OnPointerDown(const PointerEvent &event) override;
	bool WantsDrag(const PointerEvent &event) override;
	void OnDrag(const PointerEvent &event) override { Follow(event); }

	float Value() const { return _value; }
	/// Raises the change event if the value changes.
	void SetValue(float value);
	void SetValueWithoutNotify(float value);
	/// The normalized value, from 0 to 1.
	float Share() const;
	void SetRange(float lowest, float highest);

	BoundEvent<float> Changed;
	/// Only whole numbers.
	bool IsWhole = false;
	/// Filled as far as the value goes.
	Ref<Image> Fill;
	Ref<Object> Handle;

private:
	void Follow(const PointerEvent &event);
	void Show();

	float _value = 0, _lowest = 0, _highest = 1;
};

} // namespace Tavro
