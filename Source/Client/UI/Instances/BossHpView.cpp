/*
 * Adds a boss's attributes, affixes, mana blocks and queue of skills to what `UnitHpView` shows.
 * The end of a cast, completed or cut, only sets a flag and plays a clip; `OnFrame` waits for the
 * idle clip, slides the queue by one place and then reads the skills anew from the unit. The first
 * skill belongs to the casting indicator, so the visible row starts with the second slot. The
 * world boss divides the same health into several bars, one behind the other in changing colours.
 */
#include "BossHpView.h"

#include "Client/SceneManagement/Scenes/CombatSceneRoot.h"
#include "Client/UI/Screens/Fill.h"
#include "Client/UI/Widgets/Images/TavroSpriteHelper.h"
#include "Rules/Instances.h"

namespace Tavro {

DESCRIBE(BossHpView, UnitHpView, HpPercentText, MainAttributeType, SubAttributeTypeType, SkillSlots, AffixSlots, ManaEffectBar,
         ManaBlocks, BossSkillCastingIndicator, BossSkillCastingCanvasGroup, BossCastingAnimation)
DESCRIBE(WorldBossHpView, BossHpView, HpBackBarRawImage, HpBarRawImage, HpBarStackCount)

static constexpr const char *IdleClip = "ani_ui_hpGauge_boss_icon_nor", *CastingClip = "ani_ui_hpGauge_boss_icon_channeling",
                            *CompleteClip = "ani_ui_hpGauge_boss_icon_castComplete", *CutClip = "ani_ui_hpGauge_boss_icon_cut";
static constexpr float ShiftTime = .4f, SlotDistance = 110;

void BossHpView::OnCreate()
{
	for(const auto &slot : SkillSlots)
		slot.If([](UI::SkillSlot &present) { present.EnableDefaultTooltip = true; });
}

// ---- The boss

bool BossHpView::BindUnit(const ObjectId &unitId)
{
	// Reset before the base class binds, which may already write the health of the new unit.
	_wasHurt = false;
	if(!UnitHpView::BindUnit(unitId))
		return false;
	InvalidateSkills();
	HudFollow().If([&](UnitHudFollow &hud) { hud.BindUnit(unitId); });
	return true;
}

bool BossHpView::UnbindUnit()
{
	const bool wasBound = UnitHpView::UnbindUnit();
	HudFollow().If([](UnitHudFollow &hud) { hud.UnbindUnit(); });
	return wasBound;
}

void BossHpView::Invalidate()
{
	UnitHpView::Invalidate();
	InvalidateAttribute();
}

void BossHpView::Clear()
{
	UnitHpView::Clear();
	Tavro::SetEnabled(MainAttributeType, false);
	Tavro::SetEnabled(SubAttributeTypeType, false);
	PlayIconClip(IdleClip);
	// Dropped with the unit, or the next boss would begin with a shift left over from this one.
	_waitingSkillUpdate = false;
	SetAffixList({});
}

void BossHpView::SetAffixList(const std::vector<uint64_t> &affixes)
{
	for(size_t i = 0; i < AffixSlots.size(); ++i)
		Fill(AffixSlots[i], i < affixes.size() ? affixes[i] : 0);
}

void BossHpView::InvalidateAttribute()
{
	const SharedUnit *unit = Unit();
	if(!unit)
		return;
	int sub = 0;
	const int main = UnitReference::GetAttributeType(unit->uid, sub);
	const auto spriteOf = [](int attribute) {
		return TavroSpriteHelper::GetSkillAttributeSpriteInfo(GameData::SkillAttributeType(attribute));
	};
	MainAttributeType.If([&](TavroImage &image) { image.SetSprite(spriteOf(main)); });
	SubAttributeTypeType.If([&](TavroImage &image) { image.SetSprite(spriteOf(sub)); });
}

void BossHpView::SetHpText(int64_t currentHp, int64_t maxHp)
{
	// Truncated, not rounded; but a living boss never shows 0.
	const float share = GetHealthShare(currentHp, maxHp);
	// A share of 0.4567 gives 456 tenths, shown as 45.6%. A share of 0.00001 would give 0 and is
	// raised to 1, shown as 0.1%.
	const int tenths = std::max(int(share * 1000), share > 0 ? 1 : 0);
	// Until the first blow the dungeon's rules may still change how much he has.
	_wasHurt |= currentHp < maxHp;
	SetText(HpText, maxHp >= 1 && _wasHurt ? TavroString::Format("{0:N0} / {1:N0}", currentHp, maxHp) : "");
	SetText(HpPercentText, TavroString::Format("{0:0.#}%", tenths / 10.));
}

void BossHpView::SetMana(int64_t currentMana, int64_t maxMana)
{
	for(size_t i = 0; i < ManaBlocks.size(); ++i) {
		SetActive(ManaBlocks[i], int64_t(i) < maxMana);
		// With 8 blocks, a maximum of 5 and 3 mana, blocks 0 to 2 are visible, 3 and 4 are active
		// but transparent, and 5 to 7 are inactive.
		SetColor(ManaBlocks[i], int64_t(i) < currentMana ? Color() : Color{0, 0, 0, 0});
	}
}

void BossHpView::SetManaCastBarRatio(float ratio)
{
	for(const Ref<Image> &bar : {ManaCastBar, ImmuneManaCastBar, Ref<Image>(ManaEffectBar)})
		bar.If([=](Image &image) { image.Owner().Scale = {std::clamp(ratio, 0.f, 1.f), 1}; });
}

// ---- Casting

void BossHpView::PlayIconClip(const char *clip)
{
	BossCastingAnimation.If([=](ClipPlayer &player) { player.Play(clip); });
}

void BossHpView::EndCast(const char *clip)
{
	// As this is a flag, `CompleteCasting` and `ActiveSkill` for the same cast move the queue only
	// once if both come before the shift.
	_waitingSkillUpdate = true;
	PlayIconClip(clip);
	BossCastingAnimation.If([](ClipPlayer &player) { player.Queue(IdleClip); });
}

void BossHpView::ActiveSkill(uint64_t skillUid)
{
	UnitHpView::ActiveSkill(skillUid);
	EndCast(CompleteClip);
}

void BossHpView::StartCasting(uint64_t skillUid, float castingTime)
{
	UnitHpView::StartCasting(skillUid, castingTime);
	PlayIconClip(CastingClip);
}

void BossHpView::StartChanneling(uint64_t skillUid, float castingTime)
{
	UnitHpView::StartChanneling(skillUid, castingTime);
	PlayIconClip(CastingClip);
}

void BossHpView::CompleteCasting()
{
	UnitHpView::CompleteCasting();
	EndCast(CompleteClip);
}

void BossHpView::CancelCasting()
{
	UnitHpView::CancelCasting();
	EndCast(CutClip);
}

// ---- The queue

void BossHpView::OnFrame(float)
{
	if(!_waitingSkillUpdate || _shift.IsRunning() || (BossCastingAnimation && !BossCastingAnimation->IsPlaying(IdleClip)))
		return;
	// Cleared before the shift starts. A cast that ends during the tween sets it again, and the
	// check above holds that update back until the tween is over.
	_waitingSkillUpdate = false;
	ShiftSkills();
}

// Lists the skills in the order of their use, starting with the current one: index 2 of four
// skills gives 2, 3, 0, 1. A negative index counts as 0, and one beyond the list puts a 0, for no
// skill, in the first place.
std::vector<uint64_t> BossHpView::CollectBossSkills() const
{
	std::vector<uint64_t> skills;
	if(const SharedUnit *unit = Unit())
		for(size_t i = 0, next = size_t(std::max(unit->CurSkillIndex, 0)); i < unit->Skills.size(); ++i) {
			skills.push_back(next < unit->Skills.size() ? unit->Skills[next].uid : 0);
			next = (next + 1) % unit->Skills.size();
		}
	return skills;
}

void BossHpView::InvalidateSkills()
{
	const std::vector<uint64_t> skills = CollectBossSkills();
	for(size_t i = 0; i < SkillSlots.size(); ++i) {
		const uint64_t uid = i < skills.size() ? skills[i] : 0;
		// Slot 0 is never shown, as the casting indicator stands for its skill.
		SetActive(SkillSlots[i], uid && i > 0);
		if(uid && SkillSlots[i])
			SkillSlots[i]->SetBossSkill(uid);
	}
	if(!skills.empty() && skills[0])
		Fill(BossSkillCastingIndicator, skills[0]);
}

void BossHpView::ShiftSkills()
{
	BossSkillCastingCanvasGroup.If([](CanvasGroup &group) { group.Alpha = 0; });
	// The skill that was used queues up again.
	const uint64_t used = BossSkillCastingIndicator ? BossSkillCastingIndicator->Uid() : 0;
	// The first inactive slot takes the used skill and fades in during the slide. With five slots
	// and three skills, slots 1 and 2 are in use, so slot 3 takes it and moves to the place of
	// slot 2.
	for(size_t i = 1; used && i < SkillSlots.size(); ++i)
		if(const auto &slot = SkillSlots[i]; slot && !slot->Owner().IsActiveSelf()) {
			slot->Owner().SetActive(true);
			slot->SetBossSkill(used);
			slot->Owner().Alpha = 0;
			Tween::Alpha(slot->Owner(), 1, ShiftTime);
			break;
		}
	_shift = Tween::Value(*this, 0.f, 1.f, ShiftTime, [this](float share) { OnShiftSkillSlots(share); })
	             .SetEase(Ease::InCubic)
	             .OnComplete({this, [this] { OnCompleteShiftSkills(); }});
}

void BossHpView::OnShiftSkillSlots(float share)
{
	for(const auto &slot : SkillSlots)
		slot.If([=](UI::SkillSlot &present) { present.Owner().Offset.x = -share * SlotDistance; });
}

void BossHpView::OnCompleteShiftSkills()
{
	// After the slide slot 2 stands where slot 1 belongs. New contents and the offset of 0 are set
	// in the same call, so that the change of slots isn't seen.
	InvalidateSkills();
	BossSkillCastingCanvasGroup.If([](CanvasGroup &group) {
		group.Alpha = 1;
		group.Owner().Scale = {.85f, .85f};
		Tween::Scale(group.Owner(), 1, ShiftTime);
	});
	OnShiftSkillSlots(0);
}

// ---- Many bars

void WorldBossHpView::SetLevel(uint32_t level)
{
	SetText(LevelText, level ? std::to_string(level) : Lang("lang.common.unknown"));
}

void WorldBossHpView::InitHpStackCount()
{
	// The fight may not be there yet, so every change of health asks again while the count is
	// below 1.
	if(_hpStackCount < 1 && CombatSceneRoot::Instance && Unit())
		CombatSceneRoot::Instance->CombatViewManager().If(
		    [this](CombatViewManager &fight) { _hpStackCount = fight.GetBossHpStackCount(Unit()->uid); });
}

void WorldBossHpView::SetHpBar(int64_t currentHp, int64_t maxHp, int64_t shieldAmount)
{
	static constexpr Color HpBarColors[] = {{178, 33, 16}, {0, 144, 217}, {28, 188, 49}, {112, 32, 198}, {164, 162, 0}};
	InitHpStackCount();
	if(maxHp < 1)
		return Clear();
	// The shields lie over the whole of its health.
	UnitHpView::SetHpBar(currentHp, maxHp, shieldAmount);
	const auto [fullBars, fill] = StackHealth(currentHp, maxHp, _hpStackCount);
	SetText(HpBarStackCount, fullBars >= 1 ? "X" + std::to_string(fullBars) : "");
	SetColor(HpBarRawImage, HpBarColors[fullBars % 5]);
	// The bar behind has the colour that the front takes next; adding 4 steps back by one without
	// going below 0. With 3 full bars the front uses colour 3, the back colour 7 % 5 = 2, and the
	// text says "X3".
	SetColor(HpBackBarRawImage, HpBarColors[(fullBars + 4) % 5]);
	SetActive(HpBackBarRawImage, fullBars >= 1);
	if(HpBarRawImage)
		HpBarRawImage->Amount = fill;
}

} // namespace Tavro
