#pragma once

#include "Engine/Objects/Component.h"

namespace Tavro {

class TavroImage;
class TavroText;
struct StatStruct;

namespace GameData {
enum SoulGradeType : int;
}

/// One stat that a lesser soul adds.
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
