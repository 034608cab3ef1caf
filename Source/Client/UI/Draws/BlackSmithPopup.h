#pragma once

#include "Client/Game/User/Records.h"
#include "Client/UI/Draws/DrawSection.h"

namespace Tavro {

namespace Protocol {
class ResEquipGacha;
}
class EquipSlot;

/// The forge, where equipment is drawn.
///   PopUp<BlackSmithPopup, UILayer::LowerLayer>();
class BlackSmithPopup : public DrawSection {
public:
	void Describe(Description &d) override;
	void OnStart() override;
	void OnEnable() override;

	void OnInfoButton();
	void OnProbabilityInfo();
	void RefineryShortcut();
	void OnClose();

protected:
	DrawTerms Terms() const override { return {"item.ticket.ancient_equip", "config.equip.gacha", "lang.blacksmith.gacha"}; }
	void Request(bool ten, bool item) override;

private:
	OfferWatch _offers;
};

/// What a draw brought, in as many slots as there are.
class BlackSmithResultPopup : public Component {
public:
	void Describe(Description &d) override;

	void Invalidate(const Protocol::ResEquipGacha &res, Callback<const Protocol::ResEquipGacha &> callback);
	void OnOK();

	std::vector<Ref<EquipSlot>> Slots;

private:
	Callback<> _callback;
};

} // namespace Tavro
