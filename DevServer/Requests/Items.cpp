#include "DevServer/Requests/Requests.h"

#include "DevServer/Requests/Draws.h"
#include "Rules/Possessions.h"
#include "Rules/Prices.h"
#include "Rules/Rewards.h"

#include <nlohmann/json.hpp>

namespace Tavro::StandIn {

using namespace Protocol;
using namespace GameData;

namespace {

/// The maximum number of items used in one request.
constexpr int64_t MostUses = 100;

/// What the large purse contains besides gold.
constexpr const char *Oddments[] = {"bluegem.10", "ancientcoin.50", "mithril.10", "soulstone.5",     "iron.3",
                                    "scroll.3",   "ticket.equip",   "equip.rare", "riftstone.fire.1"};

/// The reward in an item whose record doesn't name one; 0 for other items.
uint64_t GetPlainContent(uint64_t itemUid)
{
	static const std::map<uint64_t, uint64_t> contents = {{"item.ticket.equip"_uid, "reward.equip.rare"_uid},
	                                                      {"item.ticket.skill"_uid, "reward.book.holy.1"_uid},
	                                                      {"item.ticket.relic"_uid, "reward.relic.rare"_uid},
	                                                      {"item.purse.small"_uid, "reward.gold.10000"_uid},
	                                                      {"item.purse.large"_uid, "reward.gold.50000"_uid}};
	const auto content = contents.find(itemUid);
	return content == contents.end() ? 0 : content->second;
}

} // namespace

void AddItemRequests(GameServer &server)
{
	server.On<ReqItemList>(
	    [](Context &context, const auto &, ResItemList &answer) { *answer.MutableItems() = context.State().Items(); });
	server.On<ReqItemUse>([](Context &context, const ReqItemUse &request, auto &) {
		const auto *item = GameDataManager::GetData<ItemSpec>(request.ItemUid());
		const int64_t needed = item ? GetNeededCount(*item) : 0,
		              owned = GetHolding(context.State().Items(), request.ItemUid()).Count;
		if(needed < 1 || owned < needed)
			throw Refusal{ResponseInfo::ER_ITEM_NOT_ENOUGH};
		const int64_t times = request.UseAll() ? std::min(owned / needed, MostUses) : 1;
		context.Server.Gifts.AddItem(*context.Hero, request.ItemUid(), -times * needed);
		const auto use = nlohmann::json::parse(item->UseParameter(), nullptr, false);
		uint64_t rewardUid = GetPlainContent(item->Uid());
		if(use.is_object() && use.contains("rewardUid"))
			rewardUid =
			    use["rewardUid"].is_string() ? ReadUid(use["rewardUid"].get<std::string>()) : use["rewardUid"].get<uint64_t>();
		for(int64_t i = 0; i < times; ++i) {
			switch(item->itemtype()) {
			case Item_StageReward:
				// The item is worth some hours of adventure drops.
				context.Server.Gifts.AddDrop(*context.Hero, context.State().Party().StageUid(), NumberOf(item->Uid()) * 240);
				break;
			case Item_EquipSlotChoice:
			case Item_EquipSetChoice: {
				const auto *equip = context.Server.Gifts.Draw<EquipSpec>([&](const EquipSpec &spec) {
					return spec.ClassType() == ClassOf(context) && spec.EquipGrade() == GetChoiceGrade(item->Uid()) &&
					       (!request.equiptype() || spec.type() == request.equiptype()) &&
					       (item->itemtype() != Item_EquipSetChoice || !request.EquipSetUid() ||
					        spec.SetUid() == request.EquipSetUid());
				});
				context.Server.Gifts.AddEquip(*context.Hero, equip ? equip->Uid() : 0);
				break;
			}
			case Item_SkillAttributeChoice: {
				const auto *skill = context.Server.Gifts.Draw<SkillItemSpec>([&](const SkillItemSpec &spec) {
					const auto *info =
					    spec.ClassType() == ClassOf(context) ? GameDataManager::GetData<SkillInfoSpec>(spec.SkillUid()) : nullptr;
					return info && int(info->skillgrade()) == int(GetChoiceGrade(item->Uid())) &&
					       info->skillattribute() == request.skillattributetype();
				});
				context.Server.Gifts.AddSkill(*context.Hero, skill ? skill->Uid() : 0);
				break;
			}
			default:
				if(item->Uid() == "item.ticket.ancient_equip"_uid)
					DrawEquips(context, 1);
				else if(item->Uid() == "item.ticket.ancient_book"_uid)
					DrawSkills(context, 1);
				else if(item->Uid() == "item.ticket.binding_stone"_uid)
					DrawBindingStones(context, 1);
				context.Server.Gifts.AddReward(*context.Hero, rewardUid);
				if(item->Uid() == UidOf("item.purse.large"))
					for(const char *oddment : Oddments)
						context.Server.Gifts.AddReward(*context.Hero, UidOf("reward.", oddment));
			}
		}
	});
}

} // namespace Tavro::StandIn
