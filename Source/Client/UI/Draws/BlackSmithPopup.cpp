/*
 * Runs the forge's draw screen and a window for its results. The base class carries out the draw;
 * the screen supplies the request, the currency bar and the side buttons, and redraws when the
 * character or the items change. The result window keeps the answer until its OK button passes it
 * on.
 */
#include "BlackSmithPopup.h"

#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/Managers/QornSDKManager.h"
#include "Client/Managers/SoundManager.h"
#include "Client/UI/Forge/RefineryPopup.h"
#include "Client/UI/Rewards/Gains.h"
#include "Client/UI/Screens/Popups.h"
#include "Client/UI/Slots/EquipSlot.h"
#include "Client/UI/TopBar/GlobalTopInfoBar.h"

#include <protocol.pb.h>

namespace Tavro {

DESCRIBE(BlackSmithPopup, DrawSection, OnInfoButton, OnProbabilityInfo, RefineryShortcut, OnClose)
DESCRIBE(BlackSmithResultPopup, Component, Slots, OnOK)

void BlackSmithPopup::OnStart()
{
	SoundManager::Instance().PlaySound("Snd_UI_Enter_Forge");
	UserManager::Instance()->UpdatePartyMemberStatus(UserAction::BlackSmith);
}

void BlackSmithPopup::OnEnable()
{
	_around.HideNavigation().HidePortrait().ShowCurrency(GnbCurrencyType::BlackSmith);
	const auto redraw = [this](const auto &) {
		// `Invalidate` would take the cover off and bring back the buttons in the middle of a
		// draw; the end of the draw redraws anyway.
		if(!_crafting)
			Invalidate();
	};
	UserManager::Instance()->OnCharacterUpdate.Add({WhileEnabled(), redraw});
	UserManager::Instance()->OnItemUpdate.Add({WhileEnabled(), redraw});
	_offers.Begin(*this, "blacksmith", [this] { return _crafting; });
	// Gems or tickets may have been bought while the shop covered it.
	Invalidate();
}

void BlackSmithPopup::Request(bool ten, bool item)
{
	Send<Protocol::ReqEquipGacha2>(UserManager::Instance()->CharacterId, ten, item, &Protocol::ResEquipGacha2::equips,
	                               Lang("lang.equip.desc.reward.get"));
}

void BlackSmithPopup::OnInfoButton()
{
	ShowHelp("lang.shop.blacksmith.desc.info");
}

void BlackSmithPopup::OnProbabilityInfo()
{
	QornSDKManager::ShowEquipProbabilityInfo();
}

void BlackSmithPopup::RefineryShortcut()
{
	OnClose();
	PopUp<RefineryPopup, UILayer::LowerLayer>();
}

void BlackSmithPopup::OnClose()
{
	UIManager::Instance()->ClosePopup(*this);
}

void BlackSmithResultPopup::Invalidate(const Protocol::ResEquipGacha &res, Callback<const Protocol::ResEquipGacha &> callback)
{
	// The lambda holds its own copy of the answer, since `res` need not live until OK is pressed.
	_callback = {this, [res, callback] { callback(res); }};
	for(int i = 0; const Ref<EquipSlot> &slot : Slots) {
		// With 3 pieces and 10 slots, slots 0 to 2 are filled and the rest hidden; pieces beyond
		// the last slot are not shown.
		SetActive(slot, i < res.Equips().size());
		if(slot && i < res.Equips().size()) {
			slot->SetEquip(std::make_shared<DBEquip>(res.Equips()[i]), false);
			slot->EnableDefaultTooltip = true;
		}
		++i;
	}
}

void BlackSmithResultPopup::OnOK()
{
	// Emptied as it is called, so the answer is not handed on twice.
	std::exchange(_callback, {})();
	ClosePopupOf(*this);
}

} // namespace Tavro
