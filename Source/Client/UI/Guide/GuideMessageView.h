#pragma once

#include "Client/UI/Widgets/Images/TavroImage.h"
#include "Client/UI/Widgets/TavroView.h"
#include "Client/UI/Widgets/Text/TavroText.h"

namespace Tavro {

class GuideCommand;

/// A guide's message box: the speaker's portrait and text.
class GuideMessageView : public TavroView {
public:
	void Describe(Description &d) override;
	using TavroView::Invalidate;
	void Invalidate(const GuideCommand &command);

	Ref<TavroImage> Speaker;
	Ref<TavroText> Message;
	/// Moved up or down to the position that the message names.
	Ref<Object> RectTrans;
};

} // namespace Tavro
