/*
 * Draws an item, antique or currency from its type, uid and amount. SetThing does the work for the
 * other setters: it clears the slot, stores the three values and looks up the icon and grade.
 * Whatever a setter adds, such as ItemId or a prefix, therefore has to come after it. ItemId ties
 * the slot to a record of the player, which Shown and OpenTooltip look up again when asked.
 */
#include "ItemSlot.h"

#include "Client/Game/Dungeon/DungeonManager.h"
#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/SceneManagement/TavroSceneManager.h"
#include "Client/UI/Screens/Fill.h"
#include "Client/UI/Slots/ThingInfo.h"
#include "Client/UI/Tooltip/ItemTooltip.h"
#include "Client/UI/Widgets/Images/TavroSpriteHelper.h"

namespace Tavro {

DESCRIBE(ItemSlot, BaseSlot, ItemText, MythrilBonus, Equipped)

void ItemSlot::Clear()
{
	BaseSlot::Clear();
	ItemId.clear();
	_amount = 0;
	Uid = 0;
	ItemText.If([](TavroText &text) { text.SetText(""); });
	Equipped.If([](Image &mark) { mark.SetEnabled(false); });
	SetActive(MythrilBonus, false);
	SlotBg.If([](TavroImage &frame) { frame.SetSprite(TavroSpriteHelper::GetSlotBgSpriteInfoWithTier(0)); });
}

/// The bonus applies to what is mined in a dungeon, so only there the amount is marked.
static bool HasMythrilBonus()
{
	return UserManager::Instance()->MythrilMiningBonus() > 0 && TavroSceneManager::Instance().IsBaseCombatScene() &&
	       DungeonManager::Instance().CurDungeonType() == DungeonType::Instance;
}

void ItemSlot::SetThing(SlotDataType type, uint64_t uid, int64_t amount)
{
	Clear();
	DataType = type;
	Uid = uid;
	_amount = amount;
	const auto thing = ThingInfo::Find(type, uid);
	// The type, uid and amount are kept even for an unknown thing, but nothing is drawn.
	if(!thing)
		return;
	SetIcon(thing->Icon);
	// Gold of 0 reads "0", as it has no uid; an item with a count of 0 gets no number.
	if(!uid || amount > 0)
		ItemText.If([=](TavroText &text) { text.SetNumber(amount); });
	// Without a grade the frame keeps tier 0 from Clear.
	if(thing->Grade)
		SlotBg.If([&](TavroImage &frame) {
			frame.SetSprite(TavroSpriteHelper::GetSlotBgSpriteInfoWithTier(int(GetFrameTier(*thing))));
		});
	// The managers are asked only if there is a mark to show.
	if(type == SlotDataType::Mythril)
		SetActive(MythrilBonus, MythrilBonus && HasMythrilBonus());
}

void ItemSlot::AddTexts(const std::string &prefixText, const std::string &postfixText)
{
	ItemText.If([&](TavroText &text) {
		text.AddPrefix(prefixText);
		text.AddPostfix(postfixText);
	});
}

void ItemSlot::SetGold(uint64_t gold, const std::string &prefixText, const std::string &postfixText)
{
	SetThing(SlotDataType::Gold, 0, int64_t(gold));
	AddTexts(prefixText, postfixText);
}

void ItemSlot::SetExp(uint64_t exp, const std::string &prefixText, const std::string &postfixText)
{
	SetThing(SlotDataType::Exp, 0, int64_t(exp));
	AddTexts(prefixText, postfixText);
}

void ItemSlot::SetDbItem(const Record<DBItem> &item)
{
	// A null record leaves the slot as it was; it does not clear it.
	if(!item)
		return;
	SetItem(item->Uid(), item->Count());
	// SetItem has just emptied ItemId through Clear, so it is set last.
	ItemId = item->Dbid();
}

void ItemSlot::SetDbAntique(const Record<DBAntique> &antique)
{
	if(!antique)
		return;
	SetAntique(antique->Uid(), antique->Count());
	ItemId = antique->Dbid();
}

void ItemSlot::SetRequirement(uint64_t uid, uint64_t requirement, uint64_t own)
{
	// The 1 is only a placeholder that gets the icon drawn; the amount and text are replaced by
	// the owned and required numbers.
	SetItem(uid, 1);
	_amount = int64_t(own);
	ItemText.If([=](TavroText &text) { text.SetRequirement(requirement, own); });
}

void ItemSlot::EmptySlot()
{
	Clear();
	ItemText.If([](TavroText &text) { text.SetLangKey("lang.debug.empty.slot"); });
}

CommonItem ItemSlot::Shown() const
{
	// What was used up meanwhile has nothing left to tell.
	if(!ItemId.empty() && !(DataType == SlotDataType::Antique ? bool(UserManager::Instance()->GetAntique(ItemId))
	                                                          : bool(UserManager::Instance()->GetItem(ItemId))))
		return {};
	return {DataType, Uid, _amount};
}

Ref<ItemTooltip> ItemSlot::OpenTooltip()
{
	const Ref<ItemTooltip> tooltip = ItemTooltip::Open(Shown(), Layer);
	// Only an item with a record gets this second step, which hands the tooltip the player's
	// stack.
	if(tooltip && DataType == SlotDataType::Item && !ItemId.empty())
		tooltip->Invalidate(UserManager::Instance()->GetItem(ItemId), true);
	return tooltip;
}

} // namespace Tavro
