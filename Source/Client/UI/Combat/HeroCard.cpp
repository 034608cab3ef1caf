#include "HeroCard.h"

#include "Client/UI/Combat/CombatHpView.h"
#include "Client/UI/Screens/Fill.h"

namespace Tavro {

DESCRIBE(HeroCard, UnitBaseView, Index, Body, Fallen, ManaFull, HpBar, HpDoubleBar, ShieldBar, ManaBar, ManaCastBar, HpText)

Ref<UnitHpView> HeroCard::FindBar() const
{
	const Ref<CombatHpView> bars = Owner().Above<CombatHpView>();
	return bars && bars->CharHpViewGroup ? bars->CharHpViewGroup->GetHpView(Index) : nullptr;
}

void HeroCard::OnLateFrame()
{
	const Ref<UnitHpView> bar = FindBar();
	const ObjectId unitId = bar ? bar->UnitId() : ObjectId();
	if(unitId != UnitId()) {
		_shown = {};
		if(unitId)
			BindUnit(unitId);
		else
			UnbindUnit();
	}
	SetActive(Body, bool(unitId));
	if(!unitId)
		return;
	// A fight's end restores everybody's health, but who has fallen lies there until his bar opens again.
	const bool isStanding = bar->IsOpen();
	const auto repeat = [=](const Ref<Image> &from, const Ref<Image> &to) {
		if(from && to) {
			to->Amount = isStanding ? from->Amount : 0;
			to->SetEnabled(from->IsEnabled());
		}
	};
	repeat(bar->HpBar, HpBar);
	repeat(bar->HpDoubleBar, HpDoubleBar);
	repeat(bar->ShieldBar, ShieldBar);
	repeat(bar->ManaBar, ManaBar);
	repeat(bar->ManaCastBar, ManaCastBar);
	SetActive(ManaFull, isStanding && bar->ManaFull && bar->ManaFull->IsActiveSelf());
	const int64_t hp = isStanding ? std::max<int64_t>(0, CurrentHp()) : 0;
	const Shown now{hp, UnitLevel()};
	if(std::exchange(_shown, now) == now)
		return;
	// The party recovers between stages without an event for the bars.
	bar->Invalidate();
	HpText.If([=](Label &label) { label.SetText(TavroString::Format("{0:N0}", hp)); });
	SetLevel(UnitLevel());
	SetActive(Fallen, !hp);
	Portrait.If([=](TavroImage &image) { image.Grey = hp ? 0 : 1; });
}

} // namespace Tavro
