#pragma once

#include "Client/UI/Widgets/Images/TavroImage.h"
#include "Client/UI/Widgets/Layout/FitToChildText.h"
#include "Client/UI/Widgets/Text/TavroText.h"

namespace Tavro {

namespace GameData {
class MonsterInfoSpec;
}

/// A boss and its level; 0 when nobody knows.
struct InstanceBossInfo {
	const GameData::MonsterInfoSpec *BossSpec = nullptr;
	uint32_t BossLevel = 0;
};

/// Who the boss of a fight is: its name, its portrait, its level, and the elements that it is made of.
class BossInfoUI : public Component {
public:
	void Describe(Description &d) override;

	Ref<FitToChildText> Level, Name;
	Ref<TavroText> LevelText;
	Ref<TavroImage> Portrait, ElementType, SubElementType;

	/// Nobody changes nothing.
	void Invalidate(const InstanceBossInfo &boss);
	void SetLevelText(const std::string &levelText);
	void UpdateMonsterAttribute(uint64_t uid);
};

} // namespace Tavro
