#include "FadeoutNotification.h"

#include "Client/Managers/ResourceManager.h"
#include "Client/Managers/UIManager.h"
#include "Engine/Time/Tween.h"
#include "Engine/UI/Layout.h"

namespace Tavro {

/// Lies over the screen without taking its touches.
class NoticeScrollArea : public ScrollArea {
public:
	void Describe(Description &d) override;
	bool IsSolid(Vec2) const override { return false; }
};

DESCRIBE(NoticeScrollArea, ScrollArea)
DESCRIBE(FadeoutNotification, Component, ScrollController, Content, Elem)

/// The time between two lines, in which the list scrolls to its end.
constexpr float NoticeGap = .35f;

void FadeoutNotification::Show(const std::string &message, TimeType timeType)
{
	if(Ref<Object> root = _instance ? nullptr : UIManager::Instance()->GetRootCanvas(UILayer::TopModalLayer))
		_instance = ResourceManager::Instance()->Instantiate<FadeoutNotification>("UI/Common/FadeoutNotification", false, root);
	_instance.If([&](FadeoutNotification &list) { list.ShowMessage(message, timeType); });
}

void FadeoutNotification::Show(uint32_t uid, TimeType timeType)
{
	Show(TextDataManager::GetText(uint64_t(uid), ""), timeType);
}

float FadeoutNotification::GetTime(TimeType timeType)
{
	constexpr float seconds[] = {1.3f, 2.3f, 3.3f};
	return size_t(timeType) < std::size(seconds) ? seconds[size_t(timeType)] : 99999;
}

void FadeoutNotification::ShowMessage(const std::string &message, TimeType timeType)
{
	_waitNotice.push_back({message, timeType});
	if(!_running)
		_running = StartRoutine(ShowAll());
}

Routine FadeoutNotification::ShowAll()
{
	for(; !_waitNotice.empty(); _waitNotice.pop_front()) {
		const NoticeData &notice = _waitNotice.front();
		_lastElem.If([](FadeoutMessageElem &former) { former.Emphasis(false); });
		_lastElem = Clone(Elem, Content.Get());
		_lastElem->Invalidate(notice.Msg, GetTime(notice.TimeType));
		_lastElem->Emphasis(true);
		ScrollController.If([](ScrollArea &list) {
			Layout::Now(list.Owner());
			Tween::Value(list, list.NormalizedPosition().y, 0, NoticeGap,
			             [&list](float position) { list.SetVerticalPosition(position); });
		});
		co_await Seconds(NoticeGap);
	}
}

} // namespace Tavro
