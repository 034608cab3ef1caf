#include "EndToEnd/Visits/Visit.h"

#include "Client/Game/User/UserManager.h"
#include "Client/UI/Packages/ConditionalPurchasePopup.h"
#include "Client/UI/Screens/Popups.h"
#include "Client/UI/Settings/GameSettingPopup.h"

namespace Tavro {

VISIT(Store)
{
	player.Phone();
	player.Arrive();
	UserManager::Instance()->UpdateConditionalPackageItems("");
	UIManager::Instance()->OpenGemShop();
	player.Look("gems");
	player.Tap("PurchaseButton", 2);
	player.Look("gems-question");
	player.Tap("YesButton");
	player.Look("gems-bought", 1);
	player.Tap("PackageTab");
	player.Look("packages", 2);
	player.Tap("PurchaseButton", 2);
	player.Look("package-question");
	player.Tap("NoButton");
	player.Tap("MonthlyTab");
	player.Tap("PurchaseButton");
	player.Look("subscription-question");
	player.Tap("YesButton");
	player.Look("subscribed", 3);
	player.Tap("CloseButton");
	Open<ConditionalPurchasePopup>(UidOf("shop_package.level50"));
	player.Look("offer");
}

VISIT(Settings)
{
	player.Phone();
	player.Arrive();
	Open<GameSettingPopup>();
	player.Look("system");
	player.Tap("InformationTab");
	player.Look("account");
	player.Tap("DeleteAccount");
	player.Look("deletion");
	player.Tap("BtnDualNo");
	player.Tap("CreditButton");
	player.WaitForScene(SceneType::StaffRoll);
	player.Look("credits", 4);
	player.Look("credits-later", 16);
	player.Tap("BgButton");
	player.Look("credits-question");
}

} // namespace Tavro
