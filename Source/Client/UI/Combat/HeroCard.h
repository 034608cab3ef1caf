#pragma once

#include "Client/UI/Combat/UnitBaseView.h"

namespace Tavro {

class UnitHpView;

/// One of the party at the lower edge of the screen, where he can be found whatever happens on the field. It repeats what
/// his bar over there says.
class HeroCard : public UnitBaseView {
public:
	void Describe(Description &d) override;
	void OnLateFrame() override;

	/// Which one of the party.
	int Index = 0;
	Ref<Object> Body, Fallen;
	Ref<Image> HpBar, HpDoubleBar, ShieldBar, ManaBar, ManaCastBar;
	Ref<Label> HpText;

private:
	Ref<UnitHpView> FindBar() const;

	int64_t _shownHp = -1;
};

} // namespace Tavro
