#pragma once

#include "Client/UI/Widgets/Layout/RectTransformExtensions.h"
#include "Client/UI/Widgets/Text/TavroText.h"
#include "Utils/TavroType.h"

namespace Tavro {

/// An explanation beside what it explains. It goes by itself after a moment, or at a touch.
class TooltipSmall : public Component {
public:
	void Describe(Description &d) override;
	void OnCreate() override;
	void OnFixedStep() override;

	void Invalidate(const std::string &message);
	/// `onHide` runs at every `Hide` until the next showing.
	virtual void Show(TavroType::FunctionNoParam onHide = {});
	void Hide();
	void Toggle()
	{
		if(_isShown)
			Hide();
		else
			Show();
	}
	void OnClose() { Hide(); }
	/// Otherwise it stays until it is closed.
	virtual bool AutoHide() const { return true; }

	Ref<TavroText> Message;
	/// In seconds.
	float Duration = 2;

private:
	bool _isShown = false;
	float _elapse = 0;
	TavroType::FunctionNoParam _onHide;
};

/// The same as a popup of its own, for any text.
class TextTooltip : public TooltipSmall {
public:
	void Describe(Description &d) override;

	void Clear();
	/// Shows it, too.
	void Invalidate(const std::string &text);
	/// At a point of any other object, without becoming a part of it unless asked to.
	void SetRelatedPosition(Ref<Object> related, AnchorPresets anchor, PivotPresets pivot, float posX, float posY, bool asChild);
};

/// How many gems of either kind the player has.
class TooltipGem : public TooltipSmall {
public:
	void Describe(Description &d) override;
	void Show(TavroType::FunctionNoParam onHide = {}) override;
	void OnTouch() { Hide(); }

	Ref<TavroText> RedGem, BlueGem;
};

} // namespace Tavro
