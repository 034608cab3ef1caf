#include "LongPressHandler.h"

#include "Engine/Time/GameTime.h"
#include "GameDataManager/Tables/GameDataManager.h"

namespace Tavro {

DESCRIBE(LongPressHandler, Component, SupportLongClick, UseCustomInterval, CustomInterval, OnClick, OnRepeatPress,
         OnRepeatFinished, OnRepeatCanceled)
DESCRIBE(LongPressCustomHandler, LongPressHandler, FirstDelay, DelayGap)

/// The number of slow repeats before the rate increases.
static const int SLOW_REPEATS = 10;

void LongPressHandler::OnCreate()
{
	_repeatStage1 = GameDataManager::GetConfigNumber("config.auto.enhance.toast.time.first", 500) * .001f;
	_repeatStage2 = GameDataManager::GetConfigNumber("config.auto.enhance.toast.time.second", 100) * .001f;
}

float LongPressHandler::Interval(int repeats) const
{
	return UseCustomInterval ? CustomInterval : repeats < SLOW_REPEATS ? _repeatStage1 : _repeatStage2;
}

void LongPressHandler::OnFixedStep()
{
	if(!SupportLongClick || !_pressed)
		return;
	_elapse += GameTime::RealFixedStep();
	float interval = Interval(_repeatCount);
	if(_elapse < interval)
		return;
	_elapse -= interval;
	++_repeatCount;
	OnRepeatPress.Fire(*this);
}

void LongPressHandler::OnPointerDown(const PointerEvent &)
{
	CancelTouch();
	_pressed = true;
}

void LongPressHandler::OnPointerExit(const PointerEvent &)
{
	bool wasRepeating = _pressed && SupportLongClick && _repeatCount > 0;
	_pressed = false;
	_canceled = true;
	if(wasRepeating)
		OnRepeatCanceled.Fire(*this);
}

void LongPressHandler::OnPointerUp(const PointerEvent &event)
{
	_elapse = 0;
	_pressed = false;
	if(std::exchange(_canceled, false) || !SupportLongClick)
		return;
	if(std::exchange(_repeatCount, 0))
		OnRepeatFinished.Fire(*this);
	else if(!event.IsLeftOver)
		OnClick.Fire(*this);
}

void LongPressHandler::OnDisable()
{
	if(_pressed)
		OnPointerExit({});
}

void LongPressHandler::CancelTouch()
{
	_elapse = 0;
	_repeatCount = 0;
	_pressed = _canceled = false;
}

} // namespace Tavro
