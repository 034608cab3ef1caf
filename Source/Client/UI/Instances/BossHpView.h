#pragma once

#include "Client/UI/Combat/UnitHpView.h"
#include "Client/UI/Slots/AffixItemSlot.h"
#include "Client/UI/Slots/SkillSlot.h"
#include "Engine/UI/CanvasGroup.h"

namespace Tavro {

/// The large bar of a boss: its health in numbers, its elements, its mana in blocks, the dungeon's affixes, and its skills in the
/// order in which they will come. That queue moves up whenever a cast has ended.
class BossHpView : public UnitHpView {
public:
	void Describe(Description &d) override;
	void OnCreate() override;
	void OnFrame(float) override;

	bool BindUnit(const ObjectId &unitId) override;
	bool UnbindUnit() override;
	void Invalidate() override;
	void Clear() override;
	void SetAffixList(const std::vector<uint64_t> &affixes) override;
	void SetHpText(int64_t currentHp, int64_t maxHp) override;
	void SetMana(int64_t currentMana, int64_t maxMana) override;
	void SetManaCastBarRatio(float ratio) override;
	void InvalidateAttribute();
	void InvalidateSkills();
	/// Its numbers fly up from the model, not from the bar.
	Ref<UnitHudFollow> HudFollow() const { return dynamic_cast<UnitHudFollow *>(UnitHud.Get()); }

	void ActiveSkill(uint64_t skillUid) override;
	void StartCasting(uint64_t skillUid, float castingTime) override;
	void StartChanneling(uint64_t skillUid, float castingTime) override;
	void CompleteCasting() override;
	void CancelCasting() override;

	Ref<TavroText> HpPercentText;
	Ref<TavroImage> MainAttributeType, SubAttributeTypeType, ManaEffectBar;
	/// The first lies where the indicator of the next skill is, and is never seen.
	std::vector<Ref<UI::SkillSlot>> SkillSlots;
	std::vector<Ref<AffixItemSlot>> AffixSlots;
	std::vector<Ref<TavroImage>> ManaBlocks;
	Ref<SkillCastingIndicator> BossSkillCastingIndicator;
	Ref<CanvasGroup> BossSkillCastingCanvasGroup;
	Ref<ClipPlayer> BossCastingAnimation;

private:
	void PlayIconClip(const char *clip);
	void EndCast(const char *clip);
	/// From the next one on.
	std::vector<uint64_t> CollectBossSkills() const;
	void ShiftSkills();
	void OnShiftSkillSlots(float share);
	void OnCompleteShiftSkills();

	Tween _shift;
	bool _waitingSkillUpdate = false, _wasHurt = false;
};

/// For a boss whose health fills many bars, each of another colour.
class WorldBossHpView : public BossHpView {
public:
	void Describe(Description &d) override;

	void SetLevel(uint32_t level) override;
	void SetHpBar(int64_t currentHp, int64_t maxHp, int64_t shieldAmount) override;

	Ref<Image> HpBackBarRawImage, HpBarRawImage;
	Ref<TavroText> HpBarStackCount;

private:
	void InitHpStackCount();

	/// 0 until it is known.
	int _hpStackCount = 0;
};

} // namespace Tavro
