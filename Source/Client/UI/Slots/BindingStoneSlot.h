#pragma once

#include "Client/UI/Slots/BaseSlot.h"

namespace Tavro {

class ClipPlayer;
class Slider;

/// A binding stone in the frame of its grade.
class BindingStoneSlot : public BaseSlot {
public:
	void Describe(Description &d) override;

	/// Receives the shown record; null for an unowned stone.
	using OnPick = Callback<const Record<DBBindingStone> &>;
	/// With its level.
	void Invalidate(const Record<DBBindingStone> &stone, OnPick callback = {});
	/// Also with how many copies the next level takes.
	void InvalidateCube(const Record<DBBindingStone> &stone, OnPick callback = {});
	/// Shows a count of unowned stones.
	void Invalidate(uint64_t uid, int64_t count, OnPick callback = {});
	void SetNewTag(bool set);
	void ShowUpgradeEffect();
	static bool IsMaxLevel(const DBBindingStone &stone);

	void Clear() override;
	void HideLevel() override;
	CommonItem Shown() const override;
	void ShowTooltip() override;

	Ref<TavroImage> GradeBG;
	Ref<Object> LevelGroup, CountGauge, LevelUpEffect;
	Ref<TavroText> Level, ItemCountLabel, Count;
	Ref<Slider> CountProgress;
	Ref<Image> ProgressFill, UpgradeTag, NewTag;
	Ref<ClipPlayer> LevelUpAnimation;
	bool Upgradable = false;

private:
	/// False for a stone that the data doesn't know.
	bool ShowStone(uint64_t uid, std::string_view frames, OnPick callback);
	bool ShowOwned(const Record<DBBindingStone> &stone, std::string_view frames, OnPick callback);

	Record<DBBindingStone> _stone;
	uint64_t _uid = 0;
	int64_t _count = 0;
	ListenerToken _callback = 0;
};

/// A row of a list of stones.
class StoneScrollItem : public Component {
public:
	void Describe(Description &d) override;
	// No screen has given its buttons a meaning.
	void OnEquipButton() {}
	void OnBGButton() {}

	Ref<Button> EquipButton;
	Ref<TavroImage> Icon;
	Ref<TavroText> Caption;
};

} // namespace Tavro
