#include "LobbyShopMenu.h"

#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/UI/Packages/PackageShopPopup.h"
#include "Client/UI/Packages/PackageShopSection.h"
#include "Client/UI/Screens/Fill.h"
#include "Client/UI/Widgets/Buttons/SubMenuButton.h"
#include "GameDataManager/Tables/GameDataManager.h"
#include "HttpConnection/AppVersionInfo.h"

namespace Tavro {

DESCRIBE(ConditionalPackageShopButton, Component, Banner, Title, RemainTime)
DESCRIBE(LobbyShopMenu, Component, SubMenuOpen, SubMenuClosed, PackageShopButton, ConditionalButtons, OnOpenSubMenu,
         OnCloseSubMenu, OnPackageSetting, OnConditionalPackageShop)

void ConditionalPackageShopButton::Invalidate(const ConditionalPackageInfo &info, Callback<> callback)
{
	const auto *spec = GameDataManager::GetData<GameData::ShopPackageInfoSpec>(info.Uid);
	Owner().SetActive(spec);
	if(!spec)
		return TavroLog::LogError("Cannot get spec for uid {0}", info.Uid);
	_uid = info.Uid;
	_callback = std::move(callback);
	SetIcon(Banner, spec->BannerName());
	SetText(Title, TextDataManager::GetText(spec->UidBannerText()));
	SetText(RemainTime, GetOfferClock(info.CloseTime).value_or(""));
}

void ConditionalPackageShopButton::OnFixedStep()
{
	const ConditionalPackageInfo *info = UserManager::Instance()->GetConditionalPackage(_uid);
	if(const auto clock = info && info->CountAvailable() ? GetOfferClock(info->CloseTime) : std::nullopt)
		return SetText(RemainTime, *clock);
	Owner().SetActive(false);
	std::exchange(_callback, {})();
}

static bool HasShop()
{
	return AppVersionInfo::GetMode() != ServerMode::Xarn;
}

void LobbyShopMenu::OnCreate()
{
	if(!HasShop())
		Owner().SetActive(false);
	for(const auto &button : ConditionalButtons)
		SetActive(button, false);
}

void LobbyShopMenu::Invalidate()
{
	UserManager &user = *UserManager::Instance();
	user.UpdateConditionalPackageItems("");
	const auto offers = user.GetOpenedConditionalPackages();
	for(size_t place = 0; place < ConditionalButtons.size(); ++place)
		if(place < offers.size())
			Fill(ConditionalButtons[place], *offers[place], Callback<>(this, [this] { Invalidate(); }));
		else
			SetActive(ConditionalButtons[place], false);
}

void LobbyShopMenu::ShowOpen(bool open)
{
	SetActive(SubMenuOpen, open);
	SetActive(SubMenuClosed, !open);
}

void LobbyShopMenu::OnPackageSetting()
{
	if(HasShop())
		PackageShopPopup::OpenShop(false);
}

void LobbyShopMenu::OnConditionalPackageShop()
{
	PackageShopPopup::OpenShop(true);
}

} // namespace Tavro
