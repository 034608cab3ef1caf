#pragma once

#include "Client/UI/Combat/UnitContinuousGroup.h"
#include "Client/UI/Widgets/TavroView.h"

namespace Tavro {

/// Announces a member who has entered the rift.
class RiftJoinView : public TavroView {
public:
	void Describe(Description &d) override;
	using TavroView::Invalidate;
	void Invalidate(const std::string &mainMessage, const std::string &subMessage);

	Ref<TavroText> MainMessage, SubMessage;
	Ref<ClipPlayer> ShowAnimation;
};

} // namespace Tavro
