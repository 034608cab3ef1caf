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

/// Everything about one piece of equipment, wherever it is looked at: its name and grade, its stats, its soul.
class EquipDetailInfoSection : public Component {
public:
	/// Receives the piece's id, and whether it is selected now.
	using OnSelected = Callback<const std::string &, bool>;

	void Describe(Description &d) override;

	/// Shows an owned piece, with the differences of its stats from the worn one.
	void Invalidate(const Record<DBEquip> &equip, OnSelected onEquipSelected = {}, bool showUpgradeStatus = false,
	                bool showIcon = true);
	/// Shows a piece from the data, at a level.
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
	/// Nothing of the former piece stays.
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

/// One of two pieces that are compared, with the buttons for what can be done with it.
class EquipDiffSection : public Component {
public:
	using OnAction = Callback<EquipDiffEvent, const std::string &>;

	void Describe(Description &d) override;

	/// `changed`: it has just taken another one's place, and shows so.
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

/// Shows the button that leads to a piece's next step, if it has one: a level, or at its highest level a grade.
void UpdateEnhanceButton(const DBEquip &equip, const Ref<Object> &enhanceButton, const Ref<Object> &synthesisButton);

/// The name of a set, in the `FitToChildText` on the same object.
class EquipSetPassiveElem : public Component {
public:
	void Describe(Description &d) override;
	/// The callback hears that the text has been fitted after an unknown set.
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
