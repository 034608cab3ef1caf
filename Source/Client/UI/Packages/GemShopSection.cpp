#include "GemShopSection.h"

#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/Managers/UIManager.h"
#include "Client/UI/RedDot/RedDotWidget.h"
#include "Client/UI/Rewards/RewardToastPopup.h"
#include "Client/UI/Screens/Popups.h"
#include "Client/UI/Widgets/Layout/FitToChildText.h"
#include "Rules/Shops.h"

namespace Tavro {

using GameData::ShopGemInfoSpec;

DESCRIBE(GemIconEffect, Component, Index, Icon)
DESCRIBE(GemGoodsItem, Component, Title, Additional, Price, Icon, Icons, BonusTag, OnetimeTag, PurchaseButton, AlreadyPurchased,
         RedDot, OnPurchase, OnAlreadyPurchase)
DESCRIBE(GemShopSection, Component, Content, NoItemAlert, Prefab)

static const DBPackageGemInfo &GemPurchases()
{
	const auto &info = UserManager::Instance()->PackageGemInfo;
	return info ? *info : DBPackageGemInfo::default_instance();
}

bool GemIconEffect::Invalidate(const ShopGemInfoSpec &spec)
{
	const bool isTheirs = spec.IconName() == TavroString::Format("icon_packageShopGem_{0:D2}", Index);
	Owner().SetActive(isTheirs);
	if(isTheirs)
		SetIcon(Icon, spec.IconName());
	return isTheirs;
}

void GemGoodsItem::OnCreate()
{
	// A new day brings new free gems while the shop is open.
	UserManager::Instance()->OnPackageShopInfoUpdate.Add({this, [this] {
		                                                      if(_spec)
			                                                      Invalidate(*_spec);
	                                                      }});
}

void GemGoodsItem::Invalidate(const ShopGemInfoSpec &spec)
{
	_spec = &spec;
	_firstBonus = !spec.IsFree() && HasFirstBonus(spec, GemPurchases());
	const bool glitters = std::ranges::count_if(Icons, [&](const auto &effect) { return effect && effect->Invalidate(spec); });
	SetActive(Icon, !glitters);
	SetIcon(Icon, spec.IconName());

	SetActive(BonusTag, _firstBonus);
	SetLang(BonusTag, "lang.shop.bonus", spec.FirstBonus() * 100);
	const uint32_t extra = _firstBonus ? GetGemAmount(spec, spec.BonusRedGem(), true) : 0;
	SetActive(Additional, extra > 0);
	SetLang(Additional, "lang.shop.bonus.redgem", extra);
	SetActive(RedDot, spec.IsFree());
	if(spec.IsFree())
		ShowFree();
	else
		ShowPaid();
}

void GemGoodsItem::ShowFree()
{
	const bool isTaken = GemPurchases().GemFreeDailyGet(), isThere = _spec->DailyReset() && !isTaken;
	SetLang(Title, "lang.package.gemshop.bluegem", _spec->BlueGem());
	SetLang(Price, "lang.shop.free");
	SetActive(OnetimeTag, isThere);
	SetLang(OnetimeTag, "lang.package.gemshop.once.a.day");
	SetActive(PurchaseButton, isThere);
	SetActive(AlreadyPurchased, _spec->DailyReset() && isTaken);
	if(RedDot)
		RedDot->ShowRedDot(isThere);
}

void GemGoodsItem::ShowPaid()
{
	const auto price = PurchaseFlow::PriceText(*_spec);
	SetLang(Title, "lang.package.gemshop.redgem", GetGemAmount(*_spec, _spec->RedGem(), _firstBonus));
	SetText(Price, price.value_or(""));
	SetActive(OnetimeTag, _firstBonus);
	SetLang(OnetimeTag, "lang.shop.limit", 1);
	SetActive(PurchaseButton, bool(price));
	SetActive(AlreadyPurchased, false);
}

void GemGoodsItem::OnPurchase()
{
	if(!_spec)
		return;
	if(_spec->IsFree())
		return Buy();
	PopUp<PurchaseConfirmPopup>(*_spec, _firstBonus, Callback<bool>(Keep(this), [this](bool isAgreed) {
		if(isAgreed)
			Buy();
	}));
}

void GemGoodsItem::Buy()
{
	const auto bought = [this, red = GetGemAmount(*_spec, _spec->RedGem() + _spec->BonusRedGem(), _firstBonus)](const auto &) {
		const auto toast = UIManager::Instance()->OpenPopup<RewardToastPopup>();
		if(_spec->IsFree())
			toast.If([this](RewardToastPopup &popup) { popup.InvalidateBlueGem(_spec->BlueGem()); });
		else {
			toast.If([=](RewardToastPopup &popup) { popup.InvalidateRedGem(red); });
			RedDotManager::Instance()->ForceCheckMail();
		}
		Invalidate(*_spec);
	};
	PurchaseFlow::Start(*_spec, {Keep(this), bought});
}

void GemGoodsItem::OnAlreadyPurchase()
{
	Toast("lang.error.desc.already.get.bluegem");
}

void GemShopSection::Invalidate()
{
	const auto fill = [](GemGoodsItem &item, const ShopGemInfoSpec *spec) { item.Invalidate(*spec); };
	_list.Rebuild(Prefab, GameDataManager::GetDataList<ShopGemInfoSpec>(), fill, Content);
	SetActive(NoItemAlert, _list.empty());
}

} // namespace Tavro
