#pragma once

#include "Client/UI/Widgets/TavroView.h"

namespace Tavro {

class TavroText;

/// A message in a tester's scene that hides by itself. A new message gets only the remaining time of the previous one.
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
