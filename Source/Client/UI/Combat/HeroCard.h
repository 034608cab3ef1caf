#pragma once

#include "Client/UI/Combat/UnitBaseView.h"

namespace Tavro {

class UnitHpView;

/// A party member's card at the bottom of the screen. It mirrors the member's HP bar.
class HeroCard : public UnitBaseView {
public:
	void Describe(Description &d) override;
	void OnLateFrame() override;

	/// The member's index in the party.
	int Index = 0;
	Ref<Object> Body, Fallen, ManaFull;
	Ref<Image> HpBar, HpDoubleBar, ShieldBar, ManaBar, ManaCastBar;
	Ref<Label> HpText;

private:
	Ref<UnitHpView> FindBar() const;

	struct Shown {
		int64_t Hp = -1;
		uint32_t Level = 0;
		bool operator==(const Shown &) const = default;
	};
	Shown _shown;
};

} // namespace Tavro
