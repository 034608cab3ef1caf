#pragma once

#include "Client/Game/User/Records.h"
#include "Client/UI/Widgets/TavroView.h"

namespace Tavro {

class StatValueUI;
class TavroText;

/// Shows a character's combat points.
class CombatPointWidget : public Component {
public:
	void Describe(Description &d) override;
	void SetText(const std::string &text);

	Ref<TavroText> Point;
};

/// A character's eight stats with the talent points spent on each, and a preview of unconfirmed points.
class CharacterStatViewer : public TavroView {
public:
	/// Unconfirmed points per stat.
	using Preview = std::map<GameData::StatType, uint32_t>;

	void Describe(Description &d) override;

	void Invalidate() override {}
	/// Outside the player's party only the combat points are known; the rows stay hidden then. `isCritDmgShow`: the last row
	/// shows critical damage instead of attack speed.
	void Invalidate(const Record<DBCharacter> &character, const Preview &previewCount = {}, bool isCritDmgShow = false);
	void Invalidate(const Protocol::UserCharacterInfo &userCharacterInfo, const Preview &previewCount = {});
	void OnStatDetailButton();

	Ref<CombatPointWidget> CharacterCombatPoint;
	Ref<Object> MythrilBonusObject;
	Ref<TavroText> MythrilBonus;
	std::vector<Ref<StatValueUI>> StatViews;
	/// The button that opens the details, and the hint shown in place of unknown stats.
	Ref<Object> DetailButton, UnknownStats;

private:
	void InitStats();
	static void ShowStat(StatValueUI &ui, GameData::StatType type, uint32_t statValue, uint32_t characterValue,
	                     const Preview &previewCount);

	Record<DBCharacter> _character;
};

} // namespace Tavro
