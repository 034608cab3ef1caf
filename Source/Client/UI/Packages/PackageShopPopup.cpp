#include "PackageShopPopup.h"

#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/Managers/QornSDKManager.h"
#include "Client/Managers/SoundManager.h"
#include "Client/UI/Packages/GemShopSection.h"
#include "Client/UI/Packages/MonthlyShopSection.h"
#include "Client/UI/Packages/PackageShopSection.h"
#include "Client/UI/Packages/PurchaseConfirmPopup.h"
#include "Client/UI/RedDot/RedDotWidget.h"
#include "Client/UI/Screens/Popups.h"
#include "Client/UI/Shop/GrowthRewardSection.h"
#include "Client/UI/Widgets/Layout/FitToChildText.h"
#include "GameDataManager/Tables/GameDataManager.h"

namespace Tavro {

using GameData::ShopGrowthPackageInfoSpec;

DESCRIBE(TabGrowthShop, Component, Caption, TabButton, Widget, Icon, OnToggle)
DESCRIBE(PackageShopPopup, TavroPopup, AlertBox, AlertIcon, AlertMessage, Desc, GemTab, PackageTab, MonthlyTab, TabContent,
         Prefab, GemSection, PackageSection, MonthlySection, GrowthSection, OnTabGem, OnTabPackage, OnTabMonthly, OnAlertButton,
         OnProbabilityInfo)

/// The red dot of a growth package; those beyond the last tag share the first.
static RedDotTag GetTag(uint32_t index)
{
	const int64_t tag = int64_t(RedDotTag::PackageLevelReward) + index;
	return tag <= int64_t(RedDotTag::PackageLevelRewardMax) ? RedDotTag(tag) : RedDotTag::PackageLevelReward;
}

void TabGrowthShop::Invalidate(const ShopGrowthPackageInfoSpec &spec, Callback<uint64_t, bool> callback)
{
	_uid = spec.Uid();
	_callback = std::move(callback);
	SetText(Caption, GetGrowthPackageName(spec.Index()));
	SetIcon(Icon, TavroString::Format("icon_packageShop_growpack{0:d2}", spec.Index() + 1));
	if(Widget)
		Widget->MonitorTag(GetTag(spec.Index()));
	if(TabButton)
		TabButton->SetIsOnWithoutNotify(false);
}

void PackageShopPopup::OpenShop(bool packageShop)
{
	Fill(UIManager::Instance()->OpenPopup<PackageShopPopup>(UILayer::LowerLayer, SceneType::None, true), packageShop);
}

void PackageShopPopup::OnStart()
{
	SoundManager::Instance().PlaySound("Snd_UI_Enter_Shop");
}

void PackageShopPopup::OnCreate()
{
	TavroPopup::OnCreate();
	PurchaseFlow::OnReceiptAccepted.Add({this, [this] { OnReceiptAccepted(); }});
	// A new day allows new purchases while the shop is open.
	UserManager::Instance()->OnPackageShopInfoUpdate.Add({this, [this] {
		                                                      if(PackageSection && PackageSection->Owner().IsActiveSelf())
			                                                      PackageSection->Invalidate(false);
	                                                      }});
}

void PackageShopPopup::OnReceiptAccepted()
{
	// An open confirmation may promise a bonus that the receipt has used up.
	UIManager::Instance()->GetModalOpened<PurchaseConfirmPopup>().If([](PurchaseConfirmPopup &popup) { popup.Close(); });
	const auto isShown = [](const auto &section) { return section && section->Owner().IsActiveSelf(); };
	if(isShown(GemSection))
		GemSection->Invalidate();
	if(isShown(PackageSection))
		PackageSection->Invalidate(false);
	if(isShown(MonthlySection))
		MonthlySection->Invalidate();
	if(isShown(GrowthSection))
		GrowthSection->OnElemUpdated();
}

void PackageShopPopup::Invalidate(bool packageShop)
{
	if(const Ref<Toggle> &tab = packageShop ? PackageTab : GemTab)
		tab->SetIsOnWithoutNotify(true);
	OnTabGem(!packageShop);
	OnTabPackage(packageShop);
	if(packageShop)
		Fill(PackageSection, true);
	UserManager::Instance()->CheckReceipt();
	InflateTabGrowthButtons();
	UpdateAlert();
}

void PackageShopPopup::InflateTabGrowthButtons()
{
	const auto packages = GameDataManager::GetDataList<ShopGrowthPackageInfoSpec>(
	    [](const ShopGrowthPackageInfoSpec &spec) { return spec.IsActive() && spec.PackageType() == "LevelGrowth"; });
	const auto fill = [this](TabGrowthShop &tab, const ShopGrowthPackageInfoSpec *spec) {
		tab.Invalidate(*spec, {this, [this](uint64_t uid, bool set) { OnTabGrowthButton(uid, set); }});
	};
	_tabObjects.Rebuild(Prefab, packages, fill, TabContent);
}

void PackageShopPopup::UpdateAlert()
{
	SetActive(AlertBox, PurchaseFlow::HasRefundPolicy());
	SetActive(AlertIcon, true);
	SetText(AlertMessage, Lang("lang.shop.desc.cancellation") + "\n" + Lang("lang.shop.cancellation.view"));
}

void PackageShopPopup::ShowSection(const Component *section, const std::string &title, Key desc)
{
	SetActive(GemSection, section == GemSection.Get());
	SetActive(PackageSection, section == PackageSection.Get());
	SetActive(MonthlySection, section == MonthlySection.Get());
	SetActive(GrowthSection, section == GrowthSection.Get());
	SetTitleText(title);
	SetLang(Desc, desc);
}

void PackageShopPopup::OnTabGem(bool set)
{
	if(!set)
		return;
	ShowSection(GemSection.Get(), Lang("lang.shop.gem_shop"), "lang.shop.desc.gemshop.info");
	Fill(GemSection);
}

void PackageShopPopup::OnTabPackage(bool set)
{
	if(!set)
		return;
	ShowSection(PackageSection.Get(), Lang("lang.shop.package_shop"), "lang.shop.desc.packageshop.info");
	Fill(PackageSection, false);
}

void PackageShopPopup::OnTabMonthly(bool set)
{
	if(!set)
		return;
	ShowSection(MonthlySection.Get(), Lang("lang.shop.monthly.package"), "lang.shop.desc.dailyshop.info");
	Fill(MonthlySection);
}

void PackageShopPopup::OnTabGrowthButton(uint64_t uid, bool set)
{
	if(!set)
		return;
	const auto *spec = GameDataManager::GetData<ShopGrowthPackageInfoSpec>(uid);
	ShowSection(GrowthSection.Get(), GetGrowthPackageName(spec ? spec->Index() : 0), "lang.shop.desc.growthshop.info");
	Fill(GrowthSection, uid);
}

void PackageShopPopup::OnAlertButton()
{
	if(PurchaseFlow::HasRefundPolicy())
		QornSDKManager::ShowPolicy();
}

void PackageShopPopup::OnProbabilityInfo()
{
	QornSDKManager::ShowShopProbabilityInfo();
}

} // namespace Tavro
