#pragma once

#include "Client/Game/User/Records.h"
#include "Engine/Objects/Component.h"

namespace Tavro {

class ClipPlayer;
class EquipSlot;
class FitToChildren;
class GradeTag;
class Image;
class SoulInfoElem;
class SoulNameElem;
class SoulStat;
class TavroText;
struct EquipInfo;

/// Describes one piece of equipment: name, grade, stats and soul. All equipment screens use it.
class EquipDetailInfoSection : public Component {
public:
	/// Receives the piece's id, and whether it is selected now.
	using OnSelected = Callback<const std::string &, bool>;

	void Describe(Description &d) override;

	/// Shows an owned piece, and how its stats differ from those of the worn one.
	void Invalidate(const Record<DBEquip> &equip, OnSelected onEquipSelected = {}, bool showUpgradeStatus = false,
	                bool showIcon = true);
	/// Shows a piece of the equipment table at a level.
	void Invalidate(uint64_t uid, uint32_t level);
	void Invalidate(const std::string &uidString, uint32_t level);
	/// Shows a random piece that is not determined yet.
	void InvalidateUnknown(GameData::EquipType type, GameData::StatType statType, uint32_t grade);
	/// Shows an empty slot.
	void ShowDefaultIcon(GameData::EquipType type);

	void OnSelect();
	void DeSelect();
	void ShowSelectFrame(bool show);

	Ref<Tavro::EquipSlot> EquipSlot;
	Ref<TavroText> EquipName, ClassName, EquipType, SoulEnergy, MythrilBonusText;
	Ref<TavroText> EquipMainStat, EquipMainStatName, EquipDiffStat, EquipMainStat2, EquipMainStat2Name, EquipDiffStat2;
	Ref<Object> MainStat1, MainStat2, SoulStats, SoulSkills, MythrilBonus;
	Ref<GradeTag> GradeInfo;
	Ref<Image> SelectedFrame;
	std::vector<Ref<SoulStat>> SubStats;
	Ref<SoulNameElem> SoulName;
	Ref<SoulInfoElem> SoulSkillMain, SoulSkillSub;
	Ref<FitToChildren> Fitter;

private:
	/// Resets every widget, so that nothing of the previous piece remains.
	void Clear(bool showIcon);
	void ShowSpec(const GameData::EquipSpec &spec, const EquipInfo *info);
	void ShowSoul(const GameData::EquipSpec &spec, const EquipInfo &info, uint64_t soulUid, bool isAwake);
	void ShowSoulEnergy(const GameData::EquipSpec &spec, int64_t used, int64_t limit);
	void ShowSubStats(const EquipInfo &info, bool isDragon);
	void ShowDifference(const EquipInfo &info, const DBEquip &worn);

	bool _selected = false;
	std::string _equipId;
	OnSelected _onEquipSelect;
};

enum class EquipDiffEvent { Equip, UnEquip, Enhance, Synthesis };

/// One side of an equipment comparison, with the action buttons of the piece.
class EquipDiffSection : public Component {
public:
	using OnAction = Callback<EquipDiffEvent, const std::string &>;

	void Describe(Description &d) override;

	/// `changed` plays the scale animation that highlights a replaced piece.
	void Invalidate(const Record<DBEquip> &equip, OnAction callback, bool changed);
	void OnEquip() { Report(EquipDiffEvent::Equip); }
	void OnUnEquip() { Report(EquipDiffEvent::UnEquip); }
	void OnEnhance() { Report(EquipDiffEvent::Enhance); }
	void OnSynthesis() { Report(EquipDiffEvent::Synthesis); }

	Ref<EquipDetailInfoSection> EquipDetail;
	Ref<Object> EnhanceButton, SynthesisButton;
	Ref<ClipPlayer> ScaleAnimation;

private:
	void Report(EquipDiffEvent event) { OnAction{_callback}(event, std::string(_equipId)); }

	std::string _equipId;
	OnAction _callback;
};

/// Shows the enhance button below the maximum level, and the synthesis button at it, unless the grade is too high for a
/// synthesis.
void UpdateEnhanceButton(const DBEquip &equip, const Ref<Object> &enhanceButton, const Ref<Object> &synthesisButton);

/// Shows the name of an equipment set in the `FitToChildText` of its object.
class EquipSetPassiveElem : public Component {
public:
	void Describe(Description &d) override;
	/// For an unknown set the callback runs once the error text has been laid out.
	void Invalidate(uint64_t setUid, int count, Callback<> callback);
	void OnTextSizeChanged() { _callback(); }

private:
	Callback<> _callback;
};

/// A placeholder for a piece's crafting materials. It shows nothing.
class EquipCraftSection : public Component {
public:
	void Describe(Description &d) override;
	void Invalidate(const Record<DBEquip> &) {}

	Ref<Object> Content, StoneListPrefab;
};

} // namespace Tavro
