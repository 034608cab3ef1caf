#include "CombatHpView.h"

#include "Client/UI/ShortCut/TavroShortCut.h"
#include "Client/UI/Widgets/Layout/TavroUIExtension.h"
#include "Engine/Animation/ClipPlayer.h"
#include "Utils/TavroLog.h"

#include <algorithm>

namespace Tavro {

DESCRIBE(UnitHpViewGroup, Aligner)
DESCRIBE(CharacterHpViewGroup, UnitHpViewGroup)
DESCRIBE(MonsterHpViewGroup, UnitHpViewGroup)
DESCRIBE(CombatHpView, Component, CharHpViewGroup, MonHpViewGroup, BossHpView, UpperEdge)

// ---- One side

void UnitHpViewGroup::OnInitComplete()
{
	Aligner::OnInitComplete();
	// A smaller party leaves unused bars behind.
	ReleaseAll();
	_views = GetAlignees<UnitHpViewFollow>();
	for(const auto &view : _views) {
		view->Init();
		view->Hide();
	}
	// Only the first ones have a place in the grid.
	_views.resize(std::min(_views.size(), size_t(MaxCount())));
	if(!_views.empty())
		AddShortCut(*_views[0]);
}

void UnitHpViewGroup::ReleaseAll()
{
	for(const auto &view : _views)
		view.If([](UnitHpViewFollow &bar) {
			bar.UnbindUnit();
			bar.Hide();
		});
}

void UnitHpViewGroup::ScaleAll(float scale)
{
	Aligner::ScaleAll(scale);
	for(const auto &view : _views)
		view.If([=](UnitHpViewFollow &bar) { bar.Offset = bar.InitialOffset() * scale; });
}

void UnitHpViewGroup::InvalidateNow()
{
	Aligner::InvalidateNow();
	for(const auto &view : _views)
		view.If([](UnitHpViewFollow &bar) { bar.Invalidate(); });
}

void UnitHpViewGroup::Refresh()
{
	for(const auto &view : _views)
		if(view && view->CheckUnitAlive())
			view->Refresh();
}

Ref<UnitHpView> UnitHpViewGroup::GetVacantHpView() const
{
	return GetUnitHpView({});
}

Ref<UnitHpView> UnitHpViewGroup::GetUnitHpView(const ObjectId &unitId) const
{
	const auto found = std::ranges::find_if(_views, [&](const auto &view) { return view && view->UnitId() == unitId; });
	return found == _views.end() ? nullptr : Ref<UnitHpView>(*found);
}

Ref<UnitHud> UnitHpViewGroup::GetUnitHud(const ObjectId &unitId) const
{
	const Ref<UnitHpView> view = GetUnitHpView(unitId);
	return view ? view->UnitHud : nullptr;
}

void UnitHpViewGroup::SetCurrentActionUnit(const ObjectId &unitId)
{
	for(const auto &view : _views)
		view.If([&](UnitHpViewFollow &bar) { bar.SetCurrentActionUnit(bar.UnitId() == unitId); });
}

Ref<CharacterHpView> CharacterHpViewGroup::GetCharacterHpView(int index) const
{
	return dynamic_cast<CharacterHpView *>(GetHpView(index).Get());
}

void CharacterHpViewGroup::AddShortCut(UnitHpViewFollow &first)
{
	if(auto *bar = dynamic_cast<CharacterHpView *>(&first))
		bar->SetHighlightShortCut("combat_characterhpview0");
}

void CharacterHpViewGroup::SetCharacterList(const TavroList<SharedCharacter> &characters)
{
	int index = 0;
	for(const auto &character : characters)
		if(const auto view = GetHpView(index)) {
			view->BindUnitReserve(character.objectId);
			++index;
		}
}

void CharacterHpViewGroup::EnableTalk(bool enable)
{
	for(int i = 0; i < int(HpViews().size()); ++i)
		GetCharacterHpView(i).If([=](CharacterHpView &bar) { bar.EnableTalk(enable); });
}

Ref<MonsterHpView> MonsterHpViewGroup::GetMonsterHpView(int index) const
{
	return dynamic_cast<MonsterHpView *>(GetHpView(index).Get());
}

void MonsterHpViewGroup::AddShortCut(UnitHpViewFollow &first)
{
	TavroUIExtension::AddShortCut<TavroTutorialShortCut>(first.Owner(), "combat_monsterhpview0");
}

void MonsterHpViewGroup::SetMonsterList(const std::vector<const SharedUnit *> &monsters)
{
	int index = 0;
	for(const SharedUnit *monster : monsters) {
		const auto view = GetHpView(index);
		if(!view)
			TavroLog::LogError("A monsterHpView is insufficient. : " + std::to_string(index));
		else if(monster) {
			if(monster->IsLive())
				view->BindUnitReserve(monster->objectId);
			++index;
		}
	}
}

// ---- All

/// A dead unit's bar stays until it has closed and its last floating number is gone.
static bool IsSpent(const UnitHpView &bar)
{
	return bar.IsVacant() && bar.Owner().IsActive() && !(bar.RootAnimation && bar.RootAnimation->IsPlaying()) &&
	       !(bar.UnitHud && bar.UnitHud->MessageCount());
}

void CombatHpView::OnLateFrame()
{
	struct Bar {
		Object *object;
		Vec2 at;
		float width, height;
	};
	static thread_local std::vector<Bar> bars;
	bars.clear();
	const float top = Layout::Screen.At({0, UpperEdge}).y;
	for(const Ref<UnitHpViewGroup> &group : {Ref<UnitHpViewGroup>(CharHpViewGroup), Ref<UnitHpViewGroup>(MonHpViewGroup)})
		if(group)
			for(const auto &view : group->HpViews()) {
				if(view && view->FollowingModel && view->IsOpen()) {
					// The camera and the fighter have moved since the bar's own step.
					if(view->IsValid())
						view->Follow(view->TargetTransform());
					Object &bar = view->Owner();
					const float tooHigh = std::max(0.f, bar.Position().y - top);
					bars.push_back({&bar, bar.Offset - Vec2{0, tooHigh}, view->Width(), view->Height()});
				}
				if(view && IsSpent(*view))
					view->Hide();
			}
	std::ranges::sort(bars, {}, [](const Bar &bar) { return bar.at.y; });
	const float edge = Layout::Screen.w / 2;
	for(size_t i = 0; i < bars.size(); ++i) {
		Bar &bar = bars[i];
		// Keep the bar of a unit at the screen's edge fully visible.
		const float most = edge - bar.width / 2 - 6;
		if(std::abs(bar.at.x) < edge + 60)
			bar.at.x = std::clamp(bar.at.x, -most, most);
		for(size_t below = 0; below < i; ++below)
			if(std::abs(bar.at.x - bars[below].at.x) < (bar.width + bars[below].width) / 2)
				bar.at.y = std::max(bar.at.y, bars[below].at.y + bars[below].height);
		bar.object->Offset = bar.at;
	}
}

void CombatHpView::ShowCanvas(bool show)
{
	Owner().Get<Canvas>().If([=](Canvas &canvas) { canvas.SetEnabled(show); });
}

void CombatHpView::InitCharacterList(const TavroList<SharedCharacter> *characters)
{
	if(!characters || !CharHpViewGroup)
		return;
	CharHpViewGroup->Init(int(characters->size()), 1);
	CharHpViewGroup->SetCharacterList(*characters);
}

void CombatHpView::InitMonsterList(const std::vector<const SharedUnit *> &monsters, uint64_t bossUid)
{
	if(!MonHpViewGroup)
		return;
	MonHpViewGroup->Init(10, 1);
	std::vector<const SharedUnit *> others = monsters;
	if(bossUid)
		std::erase_if(others, [&](const SharedUnit *monster) {
			if(monster && monster->uid == bossUid)
				BossHpView.If([&](UnitHpView &bar) {
					bar.BindUnit(monster->objectId);
					bar.Show();
				});
			return !monster || monster->uid == bossUid;
		});
	MonHpViewGroup->SetMonsterList(others);
}

Ref<UnitHpView> CombatHpView::GetVacantHpView(bool isCharacter) const
{
	if(isCharacter)
		return CharHpViewGroup ? CharHpViewGroup->GetVacantHpView() : nullptr;
	return MonHpViewGroup ? MonHpViewGroup->GetVacantHpView() : nullptr;
}

void CombatHpView::SummonMinions(const std::vector<ObjectId> &minionIds, bool isCharacterMinions)
{
	for(const ObjectId &id : minionIds)
		GetVacantHpView(isCharacterMinions).If([&](UnitHpView &bar) {
			bar.Init();
			bar.BindUnitReserve(id);
		});
}

void CombatHpView::SetAffixList(const std::vector<uint64_t> &affixes)
{
	BossHpView.If([&](UnitHpView &bar) { bar.SetAffixList(affixes); });
}

void CombatHpView::ReleaseCharacters()
{
	CharHpViewGroup.If([](UnitHpViewGroup &group) { group.ReleaseAll(); });
}

void CombatHpView::ReleaseMonsters()
{
	MonHpViewGroup.If([](UnitHpViewGroup &group) { group.ReleaseAll(); });
	BossHpView.If([](UnitHpView &bar) {
		bar.UnbindUnit();
		bar.Hide();
	});
}

void CombatHpView::SetCurrentActionUnit(const ObjectId &unitId)
{
	CharHpViewGroup.If([&](UnitHpViewGroup &group) { group.SetCurrentActionUnit(unitId); });
	MonHpViewGroup.If([&](UnitHpViewGroup &group) { group.SetCurrentActionUnit(unitId); });
}

void CombatHpView::SetCharacterHpViewScale(float scale)
{
	CharHpViewGroup.If([=](UnitHpViewGroup &group) { group.ScaleAll(scale); });
}

void CombatHpView::SetMonsterHpViewScale(float scale)
{
	MonHpViewGroup.If([=](UnitHpViewGroup &group) { group.ScaleAll(scale); });
}

void CombatHpView::Invalidate()
{
	CharHpViewGroup.If([](UnitHpViewGroup &group) { group.Invalidate(); });
	MonHpViewGroup.If([](UnitHpViewGroup &group) { group.Invalidate(); });
	BossHpView.If([](UnitHpView &bar) { bar.Invalidate(); });
}

void CombatHpView::InvalidateNow()
{
	CharHpViewGroup.If([](UnitHpViewGroup &group) { group.InvalidateNow(); });
	MonHpViewGroup.If([](UnitHpViewGroup &group) { group.InvalidateNow(); });
	BossHpView.If([](UnitHpView &bar) { bar.Invalidate(); });
}

void CombatHpView::Refresh()
{
	CharHpViewGroup.If([](UnitHpViewGroup &group) { group.Refresh(); });
	MonHpViewGroup.If([](UnitHpViewGroup &group) { group.Refresh(); });
	BossHpView.If([](UnitHpView &bar) { bar.Refresh(); });
}

void CombatHpView::EnableTalk(bool enable)
{
	CharHpViewGroup.If([=](CharacterHpViewGroup &group) { group.EnableTalk(enable); });
}

} // namespace Tavro
