#pragma once

#include "Client/Game/User/Skills/TavroSkillHelper.h"
#include "Client/UI/Screens/Fill.h"
#include "Client/UI/Slots/BaseSlot.h"
#include "Client/UI/Widgets/Images/TavroBar.h"

namespace Tavro {
class SkillTooltip;
}

/// A namespace of its own, because the simulation has a `SkillSlot` too.
namespace Tavro::UI {

/// A skill, the book of one, what a boss can do, or a relic.
class SkillSlot : public BaseSlot {
public:
	void Describe(Description &d) override;

	void Clear() override;
	void HideLevel() override;
	CommonItem Shown() const override;
	void ShowTooltip() override;
	/// An empty card on the slot's layer, for the caller to fill.
	Ref<SkillTooltip> OpenTooltip() const;

	// Skills. The uid may be that of a skill or of its book.
	/// Shows a party member's skill; null empties the slot.
	virtual void SetDbSkill(const Record<DBSkill> &skill, bool showEquipped);
	void SetSkill(uint64_t uid, uint32_t level, const std::string &dbId = "");
	void SetSkill(const std::string &iconName, GameData::SkillAttributeType attribute, GameData::EquipGradeType grade);
	void SetSharedSkill(const SharedSkill *skill);
	/// The place in the loadout that it has.
	void SetSlotInfo(const Record<DBSkillSlot> &slotInfo) { _slotInfo = slotInfo; }
	/// Its frame tells whether it can be interrupted.
	void SetBossSkill(uint64_t uid, const std::string &dbId = "");
	void SetBossSkill(bool set);
	virtual void SetSkillAttribute(GameData::SkillAttributeType attribute);
	virtual void SetSkillGrade(GameData::EquipGradeType grade);

	void SetDbRelic(const Record<DBRelic> &relic, bool showEquipped);
	void SetRelic(uint64_t uid, const std::string &dbId = "");
	void ClearRelicSlotBg();

	// Its parts.
	void SetLevel(uint32_t level, std::string prefix = "", const std::string &color = "", const std::string &postfix = "");
	/// In another colour once it has caught up with the character.
	void SetLevel(uint64_t uid, uint32_t level);
	void SetMana(bool show, uint32_t manaCost);
	void ShowManaGroup(bool visible) { SetActive(ManaGroup, visible); }
	void ShowUpgradeStatus(bool canCompose) { SetActive(UpgradeIndicator, canCompose); }
	void ShowBaseSkillIndicator(bool visible);
	void ActivateBaseSkillIndicator(bool visible) { Enable(BaseSkillIcon, visible); }
	bool IsBaseSkill() const { return BaseSkillIcon && BaseSkillIcon->IsEnabled(); }
	virtual void SetNewTag(bool enable) { Enable(NewTag, enable); }
	void SetEquipped(bool equipped) { Enable(EquipStateIcon, equipped); }
	void SetName(const std::string &nameText);
	void SetExp(float ratio, const std::string &text);
	void SetSelectionColor(Color color);
	/// A count of 1 is not shown.
	void SetCount(int64_t count);
	void EmptySlot(const std::string &emptySlotIcon);

	Ref<Image> EquipStateIcon, BaseSkillIcon, LevelTextBg, NewTag;
	Ref<TavroImage> SkillAttributeImage, SkillGradeImage, SkillSubGradeImage;
	Ref<TavroText> LevelText, NameText, ManaText, CountText;
	Ref<Object> ManaGroup, BetterTag, UpgradeIndicator, ImmuneIndicator;
	Ref<TavroBar> ExpBar;

	/// Of the member's own record, if it is one.
	std::string Dbid;
	uint64_t Uid = 0;
	uint32_t Level = 0;
	GameData::EquipGradeType GradeType{};
	GameData::SkillAttributeType AttributeType{};

protected:
	virtual Record<DBSkill> GetDbSkillInfo() const;

private:
	void SetInner(const std::string &skillName, const std::string &iconName, GameData::SkillAttributeType attribute,
	              GameData::EquipGradeType grade, uint32_t manaCost);
	void SetRelicInner(uint64_t uid, const std::string &dbId);
	void ShowSkillTooltip() const;
	void ShowRelicTooltip() const;
	static void Enable(const Ref<Image> &part, bool enabled);

	Record<DBSkillSlot> _slotInfo;
};

/// Keeps the record, since an opponent's skills are not in the player's state.
class ArenaSkillSlot : public SkillSlot {
public:
	void Describe(Description &d) override;
	void SetDbSkill(const Record<DBSkill> &skill, bool showEquipped) override;

protected:
	Record<DBSkill> GetDbSkillInfo() const override { return _dbSkill && _dbSkill->Dbid() == Dbid ? _dbSkill : nullptr; }

private:
	Record<DBSkill> _dbSkill;
};

} // namespace Tavro::UI
