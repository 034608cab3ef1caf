/*
 * Turns a kind of thing and its uid into the icon, name, description and grade that slots show.
 * ThingInfo::Find first tries the table of currencies, which needs no uid, and otherwise reads the
 * game data table that belongs to the kind. The texts are copied into the result, except for a
 * relic's description, which is worked out from the uid when asked for. Grades are kept as plain
 * numbers, so ShowGrade and GetFrameTier look at the kind again to know which scale a number is
 * on. GetDataType leads from reward types to the kinds used here.
 */
#include "ThingInfo.h"

#include "Client/Game/User/Skills/TavroSkillHelper.h"
#include "Client/UI/Widgets/Text/GradeTag.h"
#include "GameDataManager/Tables/GameDataManager.h"
#include "GameDataManager/Tables/TextDataManager.h"
#include "Rules/Rewards.h"

#include <protocol.pb.h>

using namespace Tavro::GameData;

namespace Tavro {

using Protocol::ResourceChanges;

std::span<const CurrencyInfo> CurrencyInfo::All()
{
	using enum SlotDataType;
	// Static, so the span and the pointers that Find returns stay valid while the program runs.
	// The last lambda names its return type because a function pointer needs an exact match,
	// whatever type Delta has there.
	static constexpr CurrencyInfo ALL[] = {
	    {Gold, "icon_rewardGold", "lang.common.gold", "lang.common.desc.gold",
	     [](const ResourceChanges &c) { return c.Gold().Delta(); }},
	    {BlueGem, "icon_rewardBlueGem", "lang.common.bluegem", "lang.common.desc.bluegem",
	     [](const ResourceChanges &c) { return c.BlueGem().Delta(); }},
	    {RedGem, "icon_rewardRedGem", "lang.common.redgem", "lang.common.desc.redgem",
	     [](const ResourceChanges &c) { return c.RedGem().Delta(); }},
	    {AncientCoin, "icon_ancientCoin", "lang.item.ancient_coin.name", "lang.item.ancient_coin.desc",
	     [](const ResourceChanges &c) { return c.AncientCoin().Delta(); }},
	    {Mythril, "icon_rewardMythril", "lang.common.mithril.name", "lang.common.mithril.desc",
	     [](const ResourceChanges &c) { return c.Mithril().Delta(); }},
	    {SoulStone, "icon_rewardSoulstone", "lang.common.soulstone.name", "lang.common.soulstone.desc",
	     [](const ResourceChanges &c) { return c.SoulStone().Delta(); }},
	    {Exp, "icon_rewardEXP", "lang.common.exp", "lang.common.desc.exp",
	     [](const ResourceChanges &c) -> int64_t { return c.Character().Delta(); }},
	};
	return ALL;
}

const CurrencyInfo *CurrencyInfo::Find(SlotDataType type)
{
	for(const CurrencyInfo &currency : All())
		if(currency.DataType == type)
			return &currency;
	// Null tells ThingInfo::Find that the kind is no currency and has to be looked up as a record.
	return nullptr;
}

static std::string ItemTypeString(ItemType type)
{
	static constexpr struct {
		ItemType kind;
		Key key;
	} KINDS[] = {{Item_Scroll, "lang.item.type.item_scroll"},
	             {Item_Ticket, "lang.item.type.item_ticket"},
	             {Item_Fragment, "lang.item.type.fragment"},
	             {Item_StageReward, "lang.item.type.stage_reward"},
	             {Item_RewardItems, "lang.item.type.item_reward_items"},
	             {Item_Stone, "lang.item.type.item_stone"},
	             {Item_EquipSlotChoice, "lang.item.type.equip_set_choice"},
	             {Item_EquipSetChoice, "lang.item.type.equip_set_choice"},
	             {Item_SkillAttributeChoice, "lang.item.type.skill_attribute_choice"},
	             {Item_AncientCoin, "lang.common.goods"}};
	for(const auto &[kind, key] : KINDS)
		if(kind == type)
			return TextDataManager::GetText(key);
	// Item types without a row get the general word for an item; equipment gets an empty string
	// instead.
	return type == Item_Equip ? "" : TextDataManager::GetText("lang.common.item");
}

// Reads the one table that belongs to the kind. A uid which that table doesn't hold and a kind
// without a case, such as EquipSet or Jewell, both end in nullopt. Uid is left at 0 for the caller
// to fill in.
static std::optional<ThingInfo> FindRecord(SlotDataType type, uint64_t uid)
{
	const auto text = [](Key key) { return TextDataManager::GetText(key); };
	switch(type) {
	case SlotDataType::Equip:
		// The fields are filled by position, in the order in which ThingInfo declares them, so the
		// empty description has to stand before the grade.
		if(const auto *spec = GameDataManager::GetData<EquipSpec>(uid))
			return ThingInfo{type, spec->IconName(), spec->Name(), text("lang.common.equip"), "", uint32_t(spec->EquipGrade())};
		break;
	case SlotDataType::Skill:
		// The same uid is looked up twice: as a skill, for icon, grade and mana cost, and as a
		// book, which then decides name, kind and description. A negative cost becomes 0, since
		// the cast alone would turn -1 into 4294967295.
		if(const auto *spec = TavroSkillHelper::GetSkillInfo(uid)) {
			// The book of a skill has a name of its own.
			const auto *book = GameDataManager::GetData<SkillItemSpec>(uid);
			const std::string kind = book ? text("lang.common.skill.item") : text("lang.common.passive.skill");
			return ThingInfo{type,
			                 spec->IconName(),
			                 book ? book->Name() : spec->Name(),
			                 kind,
			                 book ? book->Desc() : "",
			                 uint32_t(spec->SkillGrade()),
			                 uint32_t(std::max(spec->ManaCost(), 0))};
		}
		break;
	case SlotDataType::Relic:
		// The description stays empty because GetDesc works it out for relics.
		if(const auto *spec = GameDataManager::GetData<RelicInfoSpec>(uid))
			return ThingInfo{type, spec->IconName(), spec->Name(), text("lang.common.relic"), "", uint32_t(spec->RelicGrade())};
		break;
	case SlotDataType::Antique:
		if(const auto *spec = GameDataManager::GetData<AntiqueInfoSpec>(uid))
			return ThingInfo{
			    type, spec->IconName(), spec->Name(), text("lang.common.antique"), spec->Desc(), uint32_t(spec->AntiqueGrade())};
		break;
	case SlotDataType::Item:
		// No grade is given, so it stays 0 and GetFrameTier returns 0 for items.
		if(const auto *spec = GameDataManager::GetData<ItemSpec>(uid))
			return ThingInfo{type, spec->IconName(), spec->Name(), ItemTypeString(spec->ItemType()), spec->Desc()};
		break;
	case SlotDataType::RiftStone:
		// The icon's name is built from the attribute's number, not read from the record.
		if(const auto *spec = GameDataManager::GetData<RiftStoneInfoSpec>(uid))
			return ThingInfo{type,         TavroString::Format("icon_riftStone{0:00}", int(spec->RiftAttribute())),
			                 spec->Name(), text("lang.item.type.riftstone"),
			                 spec->Desc(), uint32_t(spec->RiftGrade())};
		break;
	case SlotDataType::BindingStone:
		if(const auto *spec = GameDataManager::GetData<BindingStoneInfoSpec>(uid))
			return ThingInfo{type,         spec->IconName(),       spec->Name(), text("lang.item.type.bindingstone"),
			                 spec->Desc(), uint32_t(spec->Grade())};
		break;
	default:
		break;
	}
	return std::nullopt;
}

std::optional<ThingInfo> ThingInfo::Find(SlotDataType type, uint64_t uid)
{
	const auto text = [](std::string_view key) { return TextDataManager::GetText(key); };
	// Currencies come first and return at once: they are found even with uid 0, and a uid passed
	// along with one is not kept.
	if(const CurrencyInfo *currency = CurrencyInfo::Find(type))
		return ThingInfo{type, currency->Icon, text(currency->NameKey), text("lang.common.goods"), text(currency->DescKey)};
	// Any other kind needs a uid; with 0 no table is asked.
	std::optional<ThingInfo> thing = uid ? FindRecord(type, uid) : std::nullopt;
	if(thing)
		thing->Uid = uid;
	return thing;
}

std::string ThingInfo::GetDesc() const
{
	// Relies on Uid, which Find sets after the lookup; a relic's ThingInfo put together by hand
	// must set it too.
	return DataType == SlotDataType::Relic ? TavroSkillHelper::GetRelicDesc(Uid) : Desc;
}

void ThingInfo::ShowGrade(GradeTag &tag) const
{
	// Grade is a plain number, so the cast tells the tag which scale to read it on. The same
	// number may mean something else for a stone than for equipment.
	if(DataType == SlotDataType::RiftStone)
		tag.Invalidate(RiftGradeType(Grade));
	else if(DataType == SlotDataType::BindingStone)
		tag.Invalidate(BindingStoneGradeType(Grade));
	else
		tag.Invalidate(Grade);
}

// Rift stones start at frame 1, so grades 0 and 1 both give 1 and grade 2 gives 2. Binding stones
// start at frame 0: grades 0 and 1 give 0, grade 2 gives 1, and the check for 0 keeps the unsigned
// subtraction from wrapping round. Everything else pairs its grades, so 3 and 4 both give (3 + 1)
// / 2 = (4 + 1) / 2 = 2.
uint32_t GetFrameTier(const ThingInfo &thing)
{
	if(thing.DataType == SlotDataType::RiftStone)
		return std::max(thing.Grade, 1u);
	if(thing.DataType == SlotDataType::BindingStone)
		return thing.Grade ? thing.Grade - 1 : 0;
	return GradeTier(thing.Grade);
}

SlotDataType GetDataType(RewardType type)
{
	using enum SlotDataType;
	static constexpr std::pair<RewardType, SlotDataType> KINDS[] = {{Reward_Gold, Gold},
	                                                                {Reward_BlueGem, BlueGem},
	                                                                {Reward_RedGem, RedGem},
	                                                                {Reward_AncientCoin, AncientCoin},
	                                                                {Reward_Mithril, Mythril},
	                                                                {Reward_SoulStone, SoulStone},
	                                                                {Reward_Equip, Equip},
	                                                                {Reward_EquipSet, EquipSet},
	                                                                {Reward_SkillItem, Skill},
	                                                                {Reward_Relic, Relic},
	                                                                {Reward_Antique, Antique},
	                                                                {Reward_Jewell, Jewell},
	                                                                {Reward_Item, Item},
	                                                                {Reward_RiftStone, RiftStone},
	                                                                {Reward_BindingStone, BindingStone}};
	// The given type is reduced by GetPlainType before it is compared, so the rows have to name
	// plain types. A type without a row gives None.
	for(const auto &[reward, slot] : KINDS)
		if(reward == GetPlainType(type))
			return slot;
	return None;
}

} // namespace Tavro
