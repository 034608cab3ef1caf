#pragma once

#include "Engine/Objects/Component.h"

namespace Tavro {

class TavroText;

/// How much more mithril the hero finds for the souls that he wears.
class MythrilBonusElem : public Component {
public:
	void Describe(Description &d) override;
	/// This one also shows itself.
	void Invalidate();

	Ref<TavroText> BonusText, Desc;
};

} // namespace Tavro
