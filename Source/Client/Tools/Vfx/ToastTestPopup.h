#pragma once

#include "Client/UI/Widgets/TavroView.h"

namespace Tavro {

class TavroText;

/// One line that stands in a tester's scene and goes by itself. A new one has only the time that the last has left.
class ToastTestPopup : public TavroView {
public:
	static constexpr float DefaultDuration = 1;

	void Describe(Description &d) override;
	void OnCreate() override { Hide(); }
	void OnFixedStep() override;

	virtual void SetText(const std::string &text);
	using TavroView::Invalidate;
	void Invalidate(const std::string &message, float duration);
	void ClosePopup() { Hide(); }

	Ref<TavroText> Message;

private:
	float _elapse = 0, _duration = DefaultDuration;
};

} // namespace Tavro
