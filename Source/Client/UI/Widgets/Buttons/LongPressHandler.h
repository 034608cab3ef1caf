#pragma once

#include "Engine/Objects/Binding.h"
#include "Engine/UI/EventSystem.h"

namespace Tavro {

/// Repeats an action while a finger rests on its object: slowly at first, then fast.
class LongPressHandler : public Component, public PointerListener {
public:
	void Describe(Description &d) override;
	void OnCreate() override;
	void OnFixedStep() override;
	void OnDisable() override;
	void OnPointerDown(const PointerEvent &) override;
	void OnPointerUp(const PointerEvent &) override;
	void OnPointerExit(const PointerEvent &) override;

	/// Cancels the press without raising an event.
	void CancelTouch();

	/// If false, no event is raised at all.
	bool SupportLongClick = false;
	/// Repeats every `CustomInterval` seconds instead.
	bool UseCustomInterval = false;
	float CustomInterval = 1;
	/// Events: released before the first repeat; one repeat; released after at least one.
	BoundEvent<> OnClick, OnRepeatPress, OnRepeatFinished;
	/// The finger left after at least one repeat, or the object was switched off: what the repeats only showed so far has
	/// to be taken back.
	BoundEvent<> OnRepeatCanceled;

protected:
	virtual float Interval(int repeats) const;

private:
	float _repeatStage1 = .5f, _repeatStage2 = .1f;
	float _elapse = 0;
	int _repeatCount = 0;
	bool _pressed = false, _canceled = false;
};

/// Uses a separate delay before the first repeat.
class LongPressCustomHandler : public LongPressHandler {
public:
	void Describe(Description &d) override;

	float FirstDelay = .5f, DelayGap = 1;

protected:
	float Interval(int repeats) const override { return repeats ? DelayGap : FirstDelay; }
};

} // namespace Tavro
