#include "FadeoutNotification.h"

#include "Client/Managers/ResourceManager.h"
#include "Client/Managers/UIManager.h"
#include "Engine/Time/Tween.h"

namespace Tavro {

DESCRIBE(FadeoutNotification, Component, Elem)

constexpr float Pause = .35f, NoticeFadeTime = .25f;

void FadeoutNotification::Show(const std::string &message, TimeType timeType)
{
	if(Ref<Object> root = _instance ? nullptr : UIManager::Instance()->GetRootCanvas(UILayer::TopModalLayer))
		_instance = ResourceManager::Instance()->Instantiate<FadeoutNotification>("UI/Common/FadeoutNotification", false, root);
	_instance.If([&](FadeoutNotification &list) { list.ShowMessage(message, timeType); });
}

float FadeoutNotification::GetTime(TimeType timeType)
{
	constexpr float seconds[] = {1.3f, 2.3f, 3.3f};
	return size_t(timeType) < std::size(seconds) ? seconds[size_t(timeType)] : 99999;
}

void FadeoutNotification::ShowMessage(const std::string &message, TimeType timeType)
{
	_waitNotice.emplace_back(message, GetTime(timeType));
	if(!_running)
		_running = StartRoutine(ShowAll());
}

Routine FadeoutNotification::ShowAll()
{
	for(; !_waitNotice.empty(); _waitNotice.pop_front()) {
		_lastElem.If([](TavroText &former) {
			Tween::Value(former, former.Color, Color{255, 255, 255}, Pause, [&former](Color color) { former.Color = color; });
		});
		_lastElem = Clone(Elem, Elem->Owner().Parent().Get());
		_lastElem->Show();
		_lastElem->SetText(_waitNotice.front().first);
		Object &line = _lastElem->Owner();
		Tween::Alpha(line, 0, NoticeFadeTime).SetDelay(_waitNotice.front().second).OnComplete({&line, [&line] {
			                                                                                       line.DestroyNow();
		                                                                                       }});
		co_await Seconds(Pause);
	}
}

} // namespace Tavro
