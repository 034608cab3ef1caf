#pragma once

#include "Client/UI/Draws/DrawSection.h"

namespace Tavro {

class BindingCubeSection;
class TaggedTabButton;

/// The tab on which binding stones are drawn.
class HallOfBindingSection : public DrawSection {
public:
	void Describe(Description &d) override;
	void OnEnable() override;

	void OnRateInfo();
	void OnInfo();
	void OnSKillLab();

protected:
	DrawTerms Terms() const override { return {"item.ticket.binding_stone", "config.binding_stone.gacha", "lang.binding.gacha"}; }
	void Request(bool ten, bool item) override;
};

/// The hall of binding, with a tab for drawing stones and one for the cube, which manages them.
///   PopUp<HallOfBindingPopup, UILayer::LowerLayer>();
class HallOfBindingPopup : public Component {
public:
	void Describe(Description &d) override;
	void OnEnable() override;
	void OnDisable() override { _around.Restore(); }

	void Invalidate();
	void OnTabHall(bool on);
	void OnTabBox(bool on);

	Ref<HallOfBindingSection> BindingSection;
	Ref<BindingCubeSection> CubeSection;
	Ref<TaggedTabButton> BindingToggle, CubeToggle;

private:
	Surroundings _around;
};

} // namespace Tavro
