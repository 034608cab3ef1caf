#include "ShopItemPopup.h"

#include "Client/Game/User/Skills/TavroSkillHelper.h"
#include "Client/Game/User/UserManager.h"
#include "Client/Managers/SoundManager.h"
#include "Client/UI/Currency/CurrencyButton.h"
#include "Client/UI/Rewards/Gains.h"
#include "Client/UI/Rewards/RewardDetailPopup.h"
#include "Client/UI/Screens/Popups.h"
#include "Client/UI/Skills/SetInfoElem.h"
#include "Client/UI/Skills/SkillTypeTag.h"
#include "Client/UI/Slots/ThingInfo.h"
#include "Client/UI/Widgets/Images/TavroSpriteHelper.h"
#include "Rules/Shops.h"

#include <protocol.pb.h>

using namespace Tavro::GameData;

namespace Tavro {

DESCRIBE(ShopItemPopup, TavroPopup, RewardItem, RemainCount, ItemType, Description, StatValue, AttributeIcon, Grade, SkillTypeTag,
         ImmuneTag, StatObject, SkillPassiveInfoElem, BuyButton, OnBuyCanceled)

void ShopItemPopup::Invalidate(const DBShopItem &shopItem, Callback<> callback)
{
	_shopItemId = shopItem.Dbid();
	_callback = std::move(callback);
	_shopSpec = GameDataManager::GetData<ShopInfoSpec>(shopItem.Uid());
	const auto *reward = _shopSpec ? GameDataManager::GetData<RewardItemInfoSpec>(_shopSpec->RewardItemUid()) : nullptr;
	// Nobody is asked to pay for what can't be shown.
	if(!reward) {
		if(_shopSpec)
			TavroLog::LogError("Fail to get RewardItemInfoSpec for uid {0}", _shopSpec->RewardItemUid());
		else
			TavroLog::LogError("Fail to get ShopInfoSpec for uid {0}", shopItem.Uid());
		return Close();
	}
	SetLang(RemainCount, "lang.shop.left.count", GetLeft(shopItem));
	Fill(BuyButton, Lang("lang.shop.buy"), _shopSpec->ConsumeValue().Currencies(),
	     TavroType::FunctionBoolParam(this, [this](bool use) { OnBuy(use); }));
	ShowReward(*reward);
}

void ShopItemPopup::ShowReward(const RewardItemInfoSpec &reward)
{
	const CommonItem item = RewardSlot::GetRewardItem(reward);
	const std::optional<ThingInfo> thing = ThingInfo::Find(item.DataType, item.Uid);
	const auto *skill = item.DataType == SlotDataType::Skill ? TavroSkillHelper::GetSkillInfo(item.Uid) : nullptr;
	if(item.DataType == SlotDataType::Skill && !skill)
		return Close();
	Fill(RewardItem, &reward);
	SetTitleText(thing ? thing->Name
	                   : Lang(reward.RewardType() == Reward_EquipSet ? "lang.common.equip.set" : "lang.debug.item.not_sale"));
	SetActive(Grade, false);
	if(thing && Grade)
		thing->ShowGrade(*Grade);
	SetText(ItemType, skill ? TextDataManager::GetSkillAttrText(skill->SkillAttribute()) : thing ? thing->Kind : "");
	const std::string text = skill ? TavroSkillHelper::GetSkillDesc(skill->Uid(), 1) : thing ? thing->GetDesc() : "";
	SetText(Description, text);
	SetActive(Description, !text.empty());
	const std::string stats = item.DataType == SlotDataType::Equip ? RewardDetailPopup::GetStatsText(item) : "";
	SetText(StatValue, stats);
	SetActive(StatObject, !stats.empty());
	ShowSkill(skill);
}

void ShopItemPopup::ShowSkill(const SkillInfoSpec *skill)
{
	SetActive(SkillTypeTag, skill);
	SetActive(AttributeIcon, skill);
	SetActive(ImmuneTag, skill && skill->IsImmune());
	_skillPassiveList.Clear(SkillPassiveInfoElem);
	if(!skill)
		return;
	Fill(SkillTypeTag, skill->SkillType());
	AttributeIcon.If(
	    [=](TavroImage &icon) { icon.SetSprite(TavroSpriteHelper::GetSkillAttributeSpriteInfo(skill->SkillAttribute())); });
	for(const SkillContinuousInfoSpec *effect : TavroSkillHelper::GetSkillContinuousInfos(skill->Uid()))
		Fill(_skillPassiveList.Add(SkillPassiveInfoElem), effect->Name(), effect->Desc());
}

std::string ShopItemPopup::CurrencyString(const PriceList &price)
{
	const int64_t blueGems = UserManager::Instance()->CurrentBlueGem();
	const Currency *paid = ChoosePrice(price, blueGems);
	if(paid && paid->Type() == Currency_BlueGem && blueGems > paid->Value())
		return Lang("lang.shop.desc.buy.bluegem.ask", paid->Value());
	return paid && paid->Type() == Currency_RedGem ? Lang("lang.shop.desc.buy.redgem.ask", paid->Value()) : "";
}

bool ShopItemPopup::UseMythril() const
{
	return _shopSpec && GetAmount(_shopSpec->ConsumeValue(), Currency_Mithril);
}

void ShopItemPopup::OnBuy(bool use)
{
	if(!use)
		return Close();
	const std::string question = CurrencyString(_shopSpec->ConsumeValue().Currencies());
	if(question.empty())
		DoBuy();
	else
		Confirm(Lang("lang.shop.buy"), question, {this, [this] { DoBuy(); }});
}

void ShopItemPopup::DoBuy()
{
	Protocol::ReqShopBuyItem request;
	request.SetCharacterId(UserManager::Instance()->CharacterId);
	request.SetShopItemId(_shopItemId);
	_purchase.Send(request, [this](const Protocol::ResShopBuyItem &answer) { OnBought(answer); });
}

void ShopItemPopup::OnBought(const Protocol::ResShopBuyItem &answer)
{
	SoundManager::Instance().PlaySound("Snd_UI_Item_Purchase");
	SoundManager::Instance().PlayVoice("Voice_Shop", 4, 0, true);
	ShowAcquired(answer);
	_callback();
	Close();
	if(std::ranges::any_of(answer.Skills(),
	                       [](const DBSkill &skill) { return bool(TavroSkillHelper::GetSuccessionMaterial(&skill)); }))
		Toast("lang.toast.skill.succession.info");
	if(UseMythril())
		UserManager::Instance()->SendAnalyticEvent(AnalyticEvent::FirstMithrilPurchase);
}

} // namespace Tavro
