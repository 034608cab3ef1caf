#pragma once

#include "Client/UI/Popup/FadeoutMessageElem.h"
#include "Engine/UI/ScrollArea.h"

#include <deque>

namespace Tavro {

/// Notices that come one below the other, the newest in gold, and fade away one by one.
class FadeoutNotification : public Component {
public:
	enum class TimeType { Short, Normal, Long, Infinite };

	void Describe(Description &d) override;
	void OnCreate() override { Elem->Owner().SetActive(false); }

	static void Show(const std::string &message, TimeType timeType = TimeType::Normal);
	/// The text with this uid.
	static void Show(uint32_t uid, TimeType timeType = TimeType::Normal);
	static float GetTime(TimeType timeType);
	void ShowMessage(const std::string &message, TimeType timeType);

	Ref<ScrollArea> ScrollController;
	/// Each line is a copy of `Elem` under `Content`.
	Ref<Object> Content;
	Ref<FadeoutMessageElem> Elem;

private:
	struct NoticeData {
		std::string Msg;
		FadeoutNotification::TimeType TimeType;
	};

	Routine ShowAll();

	static inline Ref<FadeoutNotification> _instance;
	std::deque<NoticeData> _waitNotice;
	Ref<FadeoutMessageElem> _lastElem;
	RoutineHandle _running;
};

} // namespace Tavro
