#pragma once

#include "Engine/Objects/Component.h"

namespace Tavro {

class TavroImage;
class TavroText;

namespace GameData {
enum SoulGradeType : int;
}

/// Shows one passive effect.
class PassiveEffectElem : public Component {
public:
	void Describe(Description &d) override;
	void Invalidate(const std::string &title, const std::string &description, GameData::SoulGradeType grade = {});

	Ref<TavroImage> Symbol;
	Ref<TavroText> Title, Desc;
};

} // namespace Tavro
