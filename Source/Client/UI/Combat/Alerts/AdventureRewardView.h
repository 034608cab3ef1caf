#pragma once

#include "Client/UI/Widgets/TavroView.h"
#include "Client/UI/Widgets/Text/TavroText.h"
#include "Engine/UI/Image.h"

namespace Tavro {

/// Shows the gold and experience of a won stage.
class AdventureRewardView : public TavroView {
public:
	void Describe(Description &d) override;
	void Invalidate(int goldDelta, int expDelta);
	/// Makes the rewards fly to the top bar.
	void ShowRewardVfx();

	Ref<TavroText> GoldText, ExpText;
	Ref<Image> GoldIcon, ExpIcon;
};

} // namespace Tavro
