#pragma once

#include "Client/UI/Widgets/Text/TavroText.h"

#include <deque>

namespace Tavro {

/// Notices that come one below the other, the newest in gold, and fade away one by one.
class FadeoutNotification : public Component {
public:
	enum class TimeType { Short, Normal, Long, Infinite };

	void Describe(Description &d) override;
	void OnCreate() override { Elem->Hide(); }

	static void Show(const std::string &message, TimeType timeType = TimeType::Normal);
	static float GetTime(TimeType timeType);
	void ShowMessage(const std::string &message, TimeType timeType);

	/// Each line is a copy of it, beside it.
	Ref<TavroText> Elem;

private:
	Routine ShowAll();

	static inline Ref<FadeoutNotification> _instance;
	/// With the seconds that each is shown.
	std::deque<std::pair<std::string, float>> _waitNotice;
	Ref<TavroText> _lastElem;
	RoutineHandle _running;
};

} // namespace Tavro
