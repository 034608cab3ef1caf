#pragma once

#include "Client/UI/Packages/PurchaseConfirmPopup.h"

namespace Tavro {

class RedDotWidget;

/// A picture that glitters, for the gems whose icon has its number.
class GemIconEffect : public Component {
public:
	void Describe(Description &d) override;

	/// Shows the picture and returns true if the gem's icon has its number; hides it otherwise.
	bool Invalidate(const GameData::ShopGemInfoSpec &spec);

	int Index = 0;
	Ref<TavroImage> Icon;
};

/// A heap of red gems for money, or the blue ones that each day brings.
class GemGoodsItem : public Component {
public:
	void Describe(Description &d) override;
	void OnCreate() override;

	void Invalidate(const GameData::ShopGemInfoSpec &spec);
	void OnPurchase();
	void OnAlreadyPurchase();

	Ref<TavroText> Title, Additional, Price;
	Ref<TavroImage> Icon;
	std::vector<Ref<GemIconEffect>> Icons;
	Ref<FitToChildText> BonusTag, OnetimeTag;
	Ref<Object> PurchaseButton, AlreadyPurchased;
	Ref<RedDotWidget> RedDot;

private:
	void ShowFree();
	void ShowPaid();
	void Buy();

	const GameData::ShopGemInfoSpec *_spec = nullptr;
	bool _firstBonus = false;
};

class GemShopSection : public Component {
public:
	void Describe(Description &d) override;

	void Invalidate();

	Ref<Object> Content, NoItemAlert;
	Ref<GemGoodsItem> Prefab;

private:
	Rows<GemGoodsItem> _list;
};

} // namespace Tavro
