#include "ArenaPartyView.h"

#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/UI/Screens/Fill.h"

namespace Tavro {

DESCRIBE(ArenaUnitView, UnitBaseView, DeathCover)
DESCRIBE(ArenaPartyView, Component, LeftUnitViews, RightUnitViews, TimeLabel)

void ArenaUnitView::Init()
{
	ShowDeathCover(false);
	Clear();
}

bool ArenaUnitView::BindUnit(const ObjectId &objectId)
{
	UnbindUnit();
	if(!UnitBaseView::BindUnit(objectId))
		return false;
	UnitReferenceManager::Instance().AddUnitReferenceComponent(UnitReferenceType::ArenaUnitView, *this);
	return true;
}

bool ArenaUnitView::UnbindUnit()
{
	UnitReferenceManager::Instance().RemoveUnitReferenceComponent(UnitReferenceType::ArenaUnitView, *this);
	Clear();
	return UnitBaseView::UnbindUnit();
}

bool ArenaUnitView::CheckUnitAlive()
{
	if(!Unit() || Unit()->IsLive())
		return true;
	PerformDead();
	return false;
}

void ArenaUnitView::ShowDeathCover(bool isDead)
{
	SetActive(DeathCover, isDead);
}

void ArenaPartyView::ForAll(const auto &operation)
{
	for(const auto *side : {&LeftUnitViews, &RightUnitViews})
		for(const Ref<ArenaUnitView> &view : *side)
			view.If(operation);
}

void ArenaPartyView::Init()
{
	ForAll([](ArenaUnitView &view) {
		view.Init();
		view.Hide();
	});
	SetTimeLabel(0);
}

static void Bind(const std::vector<Ref<ArenaUnitView>> &views, const std::vector<const SharedUnit *> &units)
{
	for(size_t place = 0; place < std::min(views.size(), units.size()); ++place)
		SetActive(views[place], views[place] && views[place]->BindUnit(units[place]->objectId));
}

void ArenaPartyView::InitCharacterList(const TavroList<SharedCharacter> *characters)
{
	if(!characters)
		return;
	std::vector<const SharedUnit *> party;
	for(const SharedCharacter &character : *characters)
		party.push_back(&character);
	std::ranges::stable_sort(
	    party, {}, [](const SharedUnit *unit) { return std::pair(!UserManager::Instance()->IsMe(unit->dbId), unit->dbId); });
	Bind(RightUnitViews, party);
}

void ArenaPartyView::InitEnemyList(const std::vector<const SharedUnit *> &enemies)
{
	Bind(LeftUnitViews, enemies);
}

void ArenaPartyView::SetTimeLabel(int seconds)
{
	SetText(TimeLabel, TavroString::Format("{0:d2}", seconds));
}

void ArenaPartyView::Invalidate()
{
	ForAll([](ArenaUnitView &view) { view.Invalidate(); });
}

void ArenaPartyView::Refresh()
{
	ForAll([](ArenaUnitView &view) { view.CheckUnitAlive(); });
}

} // namespace Tavro
