#include "ShopItemPopup.h"

#include "Client/Game/User/Skills/TavroSkillHelper.h"
#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/Managers/SoundManager.h"
#include "Client/UI/Currency/CurrencyButton.h"
#include "Client/UI/Rewards/Gains.h"
#include "Client/UI/Rewards/RewardDetailPopup.h"
#include "Client/UI/Screens/OwnRequest.h"
#include "Client/UI/Screens/Popups.h"
#include "Client/UI/Skills/SetInfoElem.h"
#include "Client/UI/Skills/SkillTypeTag.h"
#include "Client/UI/Slots/TavroEquipHelper.h"
#include "Client/UI/Slots/ThingInfo.h"
#include "Client/UI/Widgets/Images/TavroSpriteHelper.h"
#include "Rules/Rewards.h"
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
	// Nothing is sold that cannot be shown.
	if(!reward) {
		if(_shopSpec)
			TavroLog::LogError("Fail to get RewardItemInfoSpec for uid {0}", _shopSpec->RewardItemUid());
		else
			TavroLog::LogError("Fail to get ShopInfoSpec for uid {0}", shopItem.Uid());
		return Close();
	}
	SetLang(RemainCount, "lang.shop.left.count", GetLeft(shopItem));
	Fill(BuyButton, "", _shopSpec->ConsumeValue().Currencies(),
	     TavroType::FunctionBoolParam(this, [this](bool use) { OnBuy(use); }));
	ShowReward(*reward);
}

/// The line under the title.
static std::string GetKindLine(const ThingInfo &thing)
{
	switch(thing.DataType) {
	case SlotDataType::Equip:
	case SlotDataType::Relic:
	case SlotDataType::Antique:
	case SlotDataType::Item:
		return "<color=#B56714>" + thing.Kind + "</color>";
	default:
		return thing.Kind;
	}
}

/// The title of a reward that has no record.
static std::string GetPlainTitle(RewardType type)
{
	if(type == Reward_None)
		return Lang("lang.debug.item.not_sale");
	return type == Reward_EquipSet ? Lang("lang.common.equip.set") : "";
}

void ShopItemPopup::ShowReward(const RewardItemInfoSpec &reward)
{
	using enum SlotDataType;
	const CommonItem item = RewardSlot::GetRewardItem(reward);
	const auto *skill = item.DataType == Skill ? TavroSkillHelper::GetSkillInfo(item.Uid) : nullptr;
	if(item.DataType == Skill && !skill)
		return Close();
	const bool hasRecord = item.DataType != EquipSet && item.DataType != Jewell;
	const std::optional<ThingInfo> thing = hasRecord ? ThingInfo::Find(item.DataType, item.Uid) : std::nullopt;
	if(item.DataType == Equip && !thing) {
		const std::string key = GameDataManager::GetStringByUid(RewardSlot::GetRewardUid(reward));
		TavroLog::LogError("Cannot get EquipSpec for uid {0}.{1}", TavroEquipHelper::GetBaseUidPrefix(key),
		                   GetRewardGrade(reward));
	}

	std::string title = thing ? thing->Name : GetPlainTitle(reward.RewardType()), kind, text;
	if(skill) {
		title = skill->Name();
		kind = TextDataManager::GetSkillAttrText(skill->SkillAttribute());
		text = TavroSkillHelper::GetSkillDesc(skill->Uid(), 1);
	}
	else if(thing && item.DataType != Gold && item.DataType != BlueGem && item.DataType != RedGem) {
		kind = GetKindLine(*thing);
		text = thing->GetDesc();
	}
	Fill(RewardItem, &reward);
	SetTitleText(title);
	SetText(ItemType, kind);
	SetText(Description, text);
	SetActive(Description, !text.empty());
	SetActive(Grade, false);
	if(thing && Grade)
		thing->ShowGrade(*Grade);
	const std::string stats = item.DataType == Equip ? RewardDetailPopup::GetStatsText(item) : "";
	SetText(StatValue, stats);
	SetActive(StatObject, !stats.empty());
	ShowSkill(skill);
}

void ShopItemPopup::ShowSkill(const SkillInfoSpec *skill)
{
	SetActive(SkillTypeTag, skill);
	SetActive(AttributeIcon, skill);
	SetActive(ImmuneTag, skill && skill->IsImmune());
	SetSkillContinuousInfos(skill ? skill->Uid() : 0);
	if(!skill)
		return;
	Fill(SkillTypeTag, skill->SkillType());
	AttributeIcon.If(
	    [=](TavroImage &icon) { icon.SetSprite(TavroSpriteHelper::GetSkillAttributeSpriteInfo(skill->SkillAttribute())); });
}

void ShopItemPopup::SetSkillContinuousInfos(uint64_t skillUid)
{
	_skillPassiveList.Clear(SkillPassiveInfoElem);
	if(!skillUid)
		return;
	for(const SkillContinuousInfoSpec *effect : TavroSkillHelper::GetSkillContinuousInfos(skillUid))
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
	auto request = OwnRequest<Protocol::ReqShopBuyItem>();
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
