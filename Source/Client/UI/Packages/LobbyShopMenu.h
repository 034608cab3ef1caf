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

	/// The callback runs when the offer has ended or is sold out.
	void Invalidate(const ConditionalPackageInfo &info, Callback<> callback);

	Ref<TavroImage> Banner;
	Ref<TavroText> Title, RemainTime;

private:
	/// The offers are rebuilt for each character, so this one is looked up by its uid each time.
	uint64_t _uid = 0;
	Callback<> _callback;
};

/// The town's shop button, and a button for each running offer.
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
