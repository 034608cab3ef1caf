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

/// A hero's eight stats, with the talent points in each and a preview of the picked ones.
class CharacterStatViewer : public TavroView {
public:
	/// Points that are picked and not yet confirmed.
	using Preview = std::map<GameData::StatType, uint32_t>;

	void Describe(Description &d) override;

	void Invalidate() override {}
	/// Only the stats of the player's party are known; of anybody else it shows the combat points alone.
	/// `isCritDmgShow`: in the place of the speed, which takes no points.
	void Invalidate(const Record<DBCharacter> &character, const Preview &previewCount = {}, bool isCritDmgShow = false);
	void Invalidate(const Protocol::UserCharacterInfo &userCharacterInfo, const Preview &previewCount = {});
	void OnStatDetailButton();

	Ref<CombatPointWidget> CharacterCombatPoint;
	Ref<Object> MythrilBonusObject;
	Ref<TavroText> MythrilBonus;
	std::vector<Ref<StatValueUI>> StatViews;
	/// What leads to the details, and what stands in the place of stats that aren't known.
	Ref<Object> DetailButton, UnknownStats;

private:
	void InitStats();
	static void ShowStat(StatValueUI &ui, GameData::StatType type, uint32_t statValue, uint32_t characterValue,
	                     const Preview &previewCount);

	Record<DBCharacter> _character;
};

} // namespace Tavro
