#pragma once

#include "Engine/Objects/Component.h"

namespace Tavro {

class TavroImage;
class TavroText;
struct StatStruct;

namespace GameData {
enum SoulGradeType : int;
}

/// A stat line of a monster or dragon soul. Hides itself without a soul or a stat.
class SoulStat : public Component {
public:
	void Describe(Description &d) override;
	void InvalidateMonster(const StatStruct &stat);
	void InvalidateDragon(const StatStruct &stat);

	Ref<TavroImage> Symbol;
	Ref<TavroText> Title, Value;

private:
	void Show(const StatStruct &stat, bool hasSoul, GameData::SoulGradeType grade);
};

} // namespace Tavro
