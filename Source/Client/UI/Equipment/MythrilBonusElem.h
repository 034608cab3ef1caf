#pragma once

#include "Engine/Objects/Component.h"

namespace Tavro {

class TavroText;

/// The line with the character's mithril mining bonus, which worn soul equipment gives.
class MythrilBonusElem : public Component {
public:
	void Describe(Description &d) override;
	/// Hides the line while there is no bonus.
	void Invalidate();

	Ref<TavroText> BonusText, Desc;
};

} // namespace Tavro
