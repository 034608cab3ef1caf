#pragma once

#include "Client/UI/Widgets/Text/TavroNumberText.h"

namespace Tavro {

/// Shows the party's chapter and stage, and its earnings per minute.
class CombatProgressInfoView : public Component {
public:
	void Describe(Description &d) override;

	void Init();
	void SetChapterNameText(const std::string &name);
	void SetStageNameText(const std::string &name);
	void SetGold(uint32_t gold);
	void SetExp(uint32_t exp);
	void SetTimeUnitText(const std::string &text);

	Ref<TavroText> ChapterNameLabel, StageNameLabel, GoldTimeUnitLabel, ExpTimeUnitLabel;
	Ref<TavroNumberText> GoldLabel, ExpLabel;
};

} // namespace Tavro
