#include "CombatModelView.h"

#include "Client/Game/Combat/UnitModelResource.h"
#include "Client/Game/User/Loadouts/CombatSettingManager.h"
#include "Client/UI/Combat/UnitHpView.h"

#include <algorithm>

namespace Tavro {

DESCRIBE(CombatModelView, Component, CharacterModeViews, MonsterModelViews)

void CombatModelView::Each(const Views &views, const std::function<void(UnitModelView &)> &use)
{
	for(const Ref<UnitModelView> &view : views)
		view.If(use);
}

bool CombatModelView::All(const Views &views, const std::function<bool(UnitModelView &)> &holds)
{
	return std::ranges::all_of(views, [&](const Ref<UnitModelView> &view) { return !view || holds(*view); });
}

Ref<UnitModelView> CombatModelView::GetUnitModelView(const ObjectId &unitId) const
{
	for(const Views *views : {&CharacterModeViews, &MonsterModelViews})
		for(const Ref<UnitModelView> &view : *views)
			if(view && view->UnitId() == unitId)
				return view;
	return {};
}

int CombatModelView::GetCharacterIndex(const ObjectId &unitId) const
{
	for(size_t i = 0; i < CharacterModeViews.size(); ++i)
		if(CharacterModeViews[i] && CharacterModeViews[i]->UnitId() == unitId)
			return int(i);
	return -1;
}

bool CombatModelView::IsCharactersPartySetComplete() const
{
	return std::ranges::all_of(CombatSettingManager::Instance().PartyInfos, [this](const auto &member) {
		return !member || member->CharacterId.empty() ||
		       std::ranges::any_of(CharacterModeViews, [&](const Ref<UnitModelView> &view) {
			       const SharedUnit *unit = view ? view->Unit() : nullptr;
			       return unit && unit->dbId == member->CharacterId;
		       });
	});
}

// ---- Who stands here

void CombatModelView::Bind(const Views &views, const std::vector<const SharedUnit *> &units, const char *layer, bool hideBoss)
{
	size_t place = 0;
	Each(views, [&](UnitModelView &view) {
		const SharedUnit *unit = place < units.size() ? units[place] : nullptr;
		++place;
		view.SetModelLayer(layer);
		if(!unit || !view.BindUnit(unit->objectId)) {
			view.UnbindUnit();
			view.Hide();
		}
		else if(hideBoss && view.IsBossAppearAvailable)
			view.HideModelResource(false);
	});
}

void CombatModelView::SetCharacterList(const TavroList<SharedCharacter> *charList)
{
	std::vector<const SharedUnit *> units;
	if(charList)
		for(const SharedCharacter &character : *charList)
			units.push_back(&character);
	Bind(CharacterModeViews, units, "OutlineCharacter", false);
}

void CombatModelView::SetMonsterList(const std::vector<const SharedUnit *> &monList, bool hideBossOnLoad)
{
	monsterModelDict.clear();
	Bind(MonsterModelViews, monList, "OutlineMonster", hideBossOnLoad);
}

Ref<UnitModelView> CombatModelView::GetVacantModelView(bool isCharacter) const
{
	for(const Ref<UnitModelView> &view : isCharacter ? CharacterModeViews : MonsterModelViews)
		if(view && view->IsVacant()) {
			view->SetModelLayer(isCharacter ? "OutlineCharacter" : "OutlineMonster");
			return view;
		}
	return {};
}

void CombatModelView::SummonMinions(const std::vector<ObjectId> &minionIds, bool isCharacterMinions)
{
	for(const ObjectId &minion : minionIds)
		GetVacantModelView(isCharacterMinions).If([&](UnitModelView &view) { view.BindUnit(minion); });
}

void CombatModelView::ReleaseCharacters()
{
	Each(CharacterModeViews, [](UnitModelView &view) { view.UnbindUnit(); });
}
void CombatModelView::ReleaseMonsters()
{
	Each(MonsterModelViews, [](UnitModelView &view) { view.UnbindUnit(); });
}

void CombatModelView::SetCharacterModels(const std::vector<std::string> &modelKeys, const std::vector<Vec3> &positions)
{
	size_t place = 0;
	Each(CharacterModeViews, [&](UnitModelView &view) {
		if(place < modelKeys.size())
			view.SetupModel(modelKeys[place]);
		view.SetPosition(place < positions.size() ? positions[place] : Vec3());
		++place;
	});
}

// ---- Presentation

void CombatModelView::HideCharacterModelResource(bool hideHpView)
{
	Each(CharacterModeViews, [=](UnitModelView &view) { view.HideModelResource(hideHpView); });
}

void CombatModelView::CheckShowBossAppearance()
{
	for(const Ref<UnitModelView> &view : MonsterModelViews)
		if(view && view->IsBossAppearAvailable)
			return view->ShowBossAppear();
}
void CombatModelView::CheckHideBossAppearance()
{
	for(const Ref<UnitModelView> &view : MonsterModelViews)
		if(view && view->IsBossAppearing)
			return view->HideBossAppear();
}

void CombatModelView::HideMonsters()
{
	Each(MonsterModelViews, [](UnitModelView &view) { view.Hide(); });
}

void CombatModelView::ShowRiftBuffEffect(const std::string &unitDbid)
{
	Each(CharacterModeViews, [&](UnitModelView &view) {
		if(const SharedUnit *unit = view.Unit(); unit && unit->dbId == unitDbid)
			view.ShowRiftBuffEffect();
	});
}

void CombatModelView::ShowLevelUpEffect(const std::string &unitDbid)
{
	if(!unitDbid.empty())
		for(const Ref<UnitModelView> &view : CharacterModeViews)
			if(const SharedUnit *unit = view ? view->Unit() : nullptr; unit && unit->dbId == unitDbid)
				return view->ShowLevelUpEffect();
}

void CombatModelView::ShowWorldBossSummonEffect()
{
	Each(CharacterModeViews, [](UnitModelView &view) { view.ShowSummonEffect(); });
}
void CombatModelView::InvalidateCharacterState()
{
	Each(CharacterModeViews, [](UnitModelView &view) { view.InvalidateUnitState(); });
}
void CombatModelView::InvalidateMonstersState()
{
	Each(MonsterModelViews, [](UnitModelView &view) { view.InvalidateUnitState(); });
}

void CombatModelView::LayDownTheDead()
{
	for(const Views *views : {&CharacterModeViews, &MonsterModelViews})
		Each(*views, [](UnitModelView &view) {
			if(const SharedUnit *unit = view.Unit(); unit && !unit->IsLive())
				view.PlayDeadAnimation(false);
		});
}

void CombatModelView::TutorialPause()
{
	for(const Views *views : {&CharacterModeViews, &MonsterModelViews})
		Each(*views, [](UnitModelView &view) { view.PlayTutorialPauseAnimation(); });
}

// ---- From one stage to the next

void CombatModelView::ReadyToEnterStage()
{
	Each(MonsterModelViews, [](UnitModelView &view) { view.ReadyToEnterStage(); });
}

void CombatModelView::TransitMonstersToBg(Ref<Object> parent)
{
	if(parent)
		Each(MonsterModelViews, [&](UnitModelView &view) { view.SetParentOfModel(parent); });
}

void CombatModelView::ProgressToExploration()
{
	Each(MonsterModelViews, [](UnitModelView &view) {
		if(view.DeadAnimationState() == Alive)
			view.PlayDeadAnimation(true);
	});
}

bool CombatModelView::IsExplorationProgressible() const
{
	return All(MonsterModelViews, [](UnitModelView &view) {
		const int state = view.DeadAnimationState();
		return state == NoDeath || state > HasDied;
	});
}

void CombatModelView::DisappearMonsters()
{
	Each(MonsterModelViews, [](UnitModelView &view) {
		if(view.DeadAnimationState() > HasDied)
			return;
		view.PlayDissolveEffect({255, 255, 255}, 1.5f);
		view.HpView().If([](UnitHpView &bar) { bar.PerformDead(); });
	});
}

void CombatModelView::CheckUnitAlive()
{
	Each(CharacterModeViews, [](UnitModelView &view) {
		view.HpView().If([](UnitHpView &bar) {
			bar.ClearCastingBar();
			bar.CheckUnitAlive();
		});
	});
}

bool CombatModelView::IsDisappearingMonstersComplete() const
{
	return All(MonsterModelViews, [](UnitModelView &view) {
		const int state = view.DeadAnimationState();
		return state == NoDeath || state > Dissolving;
	});
}

void CombatModelView::ShiftMonsters()
{
	Each(MonsterModelViews, [](UnitModelView &view) { view.SetPosition({0, 0, 50}); });
}

void CombatModelView::CharactersRunForward()
{
	Each(CharacterModeViews, [](UnitModelView &view) {
		view.PlayUnitRunForwardAnimation();
		view.KeepRunning = true;
	});
}

bool CombatModelView::AllCharactersRunningInPlace() const
{
	return All(CharacterModeViews, [](UnitModelView &view) { return view.IsVacant() || view.KeepRunningInPlace(); });
}

void CombatModelView::CharactersStopForward()
{
	Each(CharacterModeViews, [](UnitModelView &view) {
		view.StopUnitRunForwardAnimation();
		view.KeepRunning = false;
		view.InitUnitAnimation(ActionType::Idle);
	});
}

void CombatModelView::CharactersVictory()
{
	Each(CharacterModeViews, [](UnitModelView &view) { view.PlayActionAnimation(ActionType::Victory); });
}

} // namespace Tavro
