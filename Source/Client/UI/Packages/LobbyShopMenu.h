#pragma once

#include "Engine/Objects/Object.h"
#include "Utils/Callback.h"

namespace Tavro {

class ConditionalPackageInfo;
class SubMenuButton;
class TavroImage;
class TavroText;

/// An offer that stands for a while, with the time that is left.
class ConditionalPackageShopButton : public Component {
public:
	void Describe(Description &d) override;
	void OnFixedStep() override;

	/// The callback runs when it can't be bought any more.
	void Invalidate(const ConditionalPackageInfo &info, Callback<> callback);

	Ref<TavroImage> Banner;
	Ref<TavroText> Title, RemainTime;

private:
	/// Offers are made anew with each character, so it is looked up every time.
	uint64_t _uid = 0;
	Callback<> _callback;
};

/// The way from the town to the shop, and the offers of the moment.
class LobbyShopMenu : public Component {
public:
	void Describe(Description &d) override;
	void OnCreate() override;

	void Invalidate();
	void OnOpenSubMenu() { ShowOpen(true); }
	void OnCloseSubMenu() { ShowOpen(false); }
	void OnPackageSetting();
	void OnConditionalPackageShop();

	Ref<Object> SubMenuOpen, SubMenuClosed;
	Ref<SubMenuButton> PackageShopButton;
	std::vector<Ref<ConditionalPackageShopButton>> ConditionalButtons;

private:
	void ShowOpen(bool open);
};

} // namespace Tavro
