#pragma once

#include "Client/UI/Widgets/Text/TavroText.h"
#include "Engine/UI/Image.h"

namespace Tavro {

/// One line of `FadeoutNotification`.
class FadeoutMessageElem : public Component {
public:
	void Describe(Description &d) override;

	/// Shows the message for `time` seconds; then the line fades and is destroyed.
	void Invalidate(const std::string &message, float time);
	/// The newest line has a colour and a highlight of its own.
	void Emphasis(bool set);

	Ref<Image> NowBG;
	Ref<TavroText> NowText;
	Color NowColor;
};

} // namespace Tavro
