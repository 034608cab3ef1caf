#pragma once

#include "Client/UI/Popup/TavroPopup.h"
#include "Client/UI/Screens/Rows.h"
#include "Client/UI/Screens/Surroundings.h"

namespace Tavro {

namespace GameData {
class ShopGrowthPackageInfoSpec;
}
class FitToChildText;
class GemShopSection;
class GrowthRewardSection;
class MonthlyShopSection;
class PackageShopSection;
class RedDotWidget;
class Toggle;

/// The tab of one growth package.
class TabGrowthShop : public Component {
public:
	void Describe(Description &d) override;

	/// The callback receives the package's uid, and whether it is selected.
	void Invalidate(const GameData::ShopGrowthPackageInfoSpec &spec, Callback<uint64_t, bool> callback);
	void OnToggle(bool set) { _callback(_uid, set); }

	Ref<TavroText> Caption;
	Ref<Toggle> TabButton;
	Ref<RedDotWidget> Widget;
	Ref<TavroImage> Icon;

private:
	uint64_t _uid = 0;
	Callback<uint64_t, bool> _callback;
};

/// The real-money shop: gems, packages, subscriptions, and a tab for each growth package. Undelivered purchases are restored
/// whenever it opens.
class PackageShopPopup : public TavroPopup {
public:
	void Describe(Description &d) override;
	void OnCreate() override;
	void OnStart() override;
	void OnEnable() override { _around.HideNavigation().HidePortrait(); }
	void OnDisable() override { _around.Restore(); }

	/// Opens the shop on its packages or on its gems. A shop that is already open comes to the top.
	static void OpenShop(bool packageShop);
	using TavroPopup::Invalidate;
	void Invalidate(bool packageShop);

	void OnTabGem(bool set);
	void OnTabPackage(bool set);
	void OnTabMonthly(bool set);
	void OnTabGrowthButton(uint64_t uid, bool set);
	void OnAlertButton();
	void OnProbabilityInfo();

	/// The notice about the right to cancel.
	Ref<Object> AlertBox, AlertIcon;
	Ref<FitToChildText> AlertMessage;
	Ref<TavroText> Desc;
	Ref<Toggle> GemTab, PackageTab, MonthlyTab;
	Ref<Object> TabContent;
	Ref<TabGrowthShop> Prefab;
	Ref<GemShopSection> GemSection;
	Ref<PackageShopSection> PackageSection;
	Ref<MonthlyShopSection> MonthlySection;
	Ref<GrowthRewardSection> GrowthSection;

private:
	void ShowSection(const Component *section, const std::string &title, Key desc);
	void InflateTabGrowthButtons();
	void UpdateAlert();
	void OnReceiptAccepted();

	Rows<TabGrowthShop> _tabObjects;
	Surroundings _around;
};

} // namespace Tavro
