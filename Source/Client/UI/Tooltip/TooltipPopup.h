#pragma once

#include "Client/UI/Widgets/Layout/FitToChildText.h"
#include "Utils/TavroType.h"

namespace Tavro {

/// On which side of the touched point the explanation lies.
NAMED_ENUM(TooltipLocation, BottomLeft = 0, BottomRight = 1, TopLeft = 2, TopRight = 3)

/// The bubble for one of these sides.
class TooltipContext : public Component {
public:
	void Describe(Description &d) override;

	/// Its corner comes to a point of the screen.
	void SetCaption(Vec3 pos, const std::string &text, TavroType::FunctionNoParam callback);
	void OnTouch() { _callback(); }

	Ref<FitToChildText> Caption;

private:
	TavroType::FunctionNoParam _callback;
};

/// The one explanation that can be shown anywhere on the screen: `UIManager::ShowTooltip`. It is hidden and used again, never
/// closed, so its template is no modal popup.
class TooltipPopup : public Component {
public:
	void Describe(Description &d) override;
	void OnFixedStep() override;

	void Invalidate(TooltipLocation location, Vec3 pickPos, const std::string &caption);
	void OnTouch();

	Ref<TooltipContext> ContextBottomLeft, ContextBottomRight, ContextTopLeft, ContextTopRight;
	/// In seconds.
	float Duration = 2;

private:
	float _elapse = 0;
	bool _showTooltip = false;
};

} // namespace Tavro
