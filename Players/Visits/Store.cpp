/*
 * Plays the shop for packages and the settings menu, from the first screen to the questions and
 * results behind the buttons. Both visits call Phone before Arrive and then reach the territory
 * through GoHome or EnterFacility. Purchases are confirmed, but the deletion of the account is
 * declined, because the visit goes on to the credits.
 */
#include "Players/Visits/Town.h"

#include "Client/UI/Packages/ConditionalPurchasePopup.h"
#include "Client/UI/Screens/Popups.h"

namespace Tavro {

VISIT(Store)
{
	player.Phone();
	player.Arrive();
	GoHome(player);
	player.Look("menu");
	player.Tap("PackageShopButton");
	player.Look("gems");
	player.Tap("PurchaseButton", 2);
	player.Look("gems-question");
	player.Tap("YesButton");
	player.Look("gems-bought", 1);
	player.Tap("PackageTab");
	player.Tap("PurchaseButton", 2);
	player.Look("package-question");
	player.Tap("YesButton");
	player.Run(3);
	player.Look("packages-bought");
	player.Drag({540, 1000}, {540, 1400});
	player.Look("packages", 1);
	player.Tap("MonthlyTab");
	player.Tap("PurchaseButton");
	player.Look("subscription-question");
	player.Tap("YesButton");
	player.Look("subscribed", 3);
	player.Tap("Prefab");
	player.Look("growth");
	player.Tap("PurchaseButton");
	player.Look("growth-question");
	player.Tap("YesButton");
	player.Look("growth-bought", 1);
	player.Tap("CloseButton");
	// Opens the offer from code with a fixed package, after the shop has been closed.
	PopUp<ConditionalPurchasePopup>(UidOf("shop_package.level50"));
	player.Look("offer", 2);
}

VISIT(Settings)
{
	player.Phone();
	player.Arrive();
	EnterFacility(player, "SettingButton");
	player.Look("system");
	player.Tap("InformationTab");
	player.Look("account");
	player.Tap("DeleteAccount");
	player.Look("deletion");
	player.Tap("BtnDualNo");
	player.Tap("CreditButton");
	// The credits are a scene of their own, so the visit waits for the change on the way in and
	// again on the way back.
	player.WaitForScene(SceneType::StaffRoll);
	player.Look("credits", 4);
	player.Look("credits-later", 16);
	player.Tap("BgButton");
	player.Look("credits-question");
	player.Tap("BtnDualYes");
	player.WaitForScene(SceneType::Lobby);
	player.Look("home", 2);
}

} // namespace Tavro
