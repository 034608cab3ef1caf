#pragma once

#include "Engine/Objects/Component.h"

namespace Tavro {

class TavroImage;
class TavroText;

namespace GameData {
enum SoulGradeType : int;
}

/// Shows the icon of a soul grade.
void ShowSoulGrade(const Ref<TavroImage> &symbol, GameData::SoulGradeType grade);

/// The name and grade icon of a dragon soul.
class SoulNameElem : public Component {
public:
	void Describe(Description &d) override;
	void Invalidate(uint64_t uid);

	Ref<TavroImage> GradeSymbol;
	Ref<TavroText> SoulName;
};

} // namespace Tavro
