#include "DevServer/Requests/Requests.h"

#include "Rules/Growth.h"
#include "Rules/Possessions.h"
#include "Rules/Prices.h"
#include "Rules/Rewards.h"

#include <nlohmann/json.hpp>

namespace Tavro::StandIn {

using namespace Protocol;
using namespace GameData;

namespace {

/// More of a thing than this are not opened at once.
constexpr int64_t MostUses = 100;

void PayMaterials(Visit &visit, const std::vector<Material> &materials)
{
	for(const Material &material : materials) {
		if(GetHolding(visit.State().Items(), material.Uid).Count < int64_t(material.Count))
			throw Refusal{ResponseInfo::ER_ITEM_NOT_ENOUGH};
		visit.Server.Gifts.AddItem(*visit.Hero, material.Uid, -int64_t(material.Count));
	}
}

template <class List> void Remove(List &records, const std::string &id)
{
	if(!RemoveIf(records, [&](const auto &record) { return record.Dbid() == id; }))
		throw Refusal{ResponseInfo::ER_ITEM_NOT_ENOUGH};
}

/// One draw or ten, for tickets or for money, and the reward for those who keep drawing.
template <class Milestones, class F>
void DrawSome(Visit &visit, const auto &request, const char *ticket, const std::string &price, const char *mileage, F drawOne)
{
	const int count = request.Serial() ? 10 : 1;
	if(request.UseItem())
		PayMaterials(visit, {{UidOf(ticket), uint64_t(count)}});
	else if(const PriceList *list = GetConfigPrice(Key(price + (count > 1 ? "10" : ""))))
		Pay(visit, *list);
	for(int i = 0; i < count; ++i)
		drawOne();
	DBSchema::DBCharacter &character = visit.Character();
	const auto *field = character.GetDescriptor()->FindFieldByName(mileage);
	const int32_t before = character.GetReflection()->GetInt32(character, field);
	int32_t after = before + count;
	const auto milestones = GetMilestones<Milestones>();
	for(const Milestone &milestone : milestones)
		if(before < int32_t(milestone.Count) && after >= int32_t(milestone.Count))
			visit.Server.Gifts.AddReward(*visit.Hero, milestone.RewardItemUid);
	if(!milestones.empty() && after >= int32_t(milestones.back().Count))
		after -= int32_t(milestones.back().Count);
	character.GetReflection()->SetInt32(&character, field, after);
}

/// What is in things that don't say it themselves; 0 for everything else.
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

void PayForPractice(Visit &visit, bool useGold)
{
	const auto *cost =
	    GameDataManager::GetData<SkillMasteryCostSpec>(UidOf("skill_mastery_cost.level.", visit.Character().Level()));
	if(!cost)
		return;
	PriceList price;
	price.Add()->SetType(useGold ? Currency_Gold : Currency_Mithril);
	price[0].SetValue(useGold ? cost->GoldCount() : cost->MithrilCount());
	Pay(visit, price);
}

/// Each grade reaches up to a share of all that a place can learn.
const SkillMasteryGradeSpec *GetMasteryGrade(const DBSchema::DBSkillSlot &slot)
{
	for(const auto *grade : GameDataManager::GetDataList<SkillMasteryGradeSpec>())
		if(int64_t(slot.Mastery()) * 100 <= int64_t(slot.MaxMastery()) * grade->Percentage())
			return grade;
	return nullptr;
}

/// The same skill at another grade.
void SetGrade(DBSchema::DBSkill &skill, uint32_t grade)
{
	const auto *spec = GetSibling<SkillItemSpec>(skill.Uid(), grade);
	if(!spec)
		throw Refusal{ResponseInfo::ER_ITEM_LEVEL_MAX};
	skill.SetUid(spec->Uid());
	skill.SetGrade(grade);
}

} // namespace

ClassType ClassOf(const Visit &visit)
{
	const auto *info = GameDataManager::GetData<CharacterInfoSpec>(visit.Character().Uid());
	return info ? info->ClassType() : CT_None;
}

void AddThingRequests(GameServer &server)
{
	server.On<ReqEquipEnhance>([](Visit &visit, const ReqEquipEnhance &request, auto &) {
		DBSchema::DBEquip &equip = Find(*visit.State().MutableEquips(), request.EquipId());
		const bool isFirst = IsFirst(visit, request.FirstAction(), "equipEnhance");
		const uint32_t target = std::max(request.TargetLevel(), equip.Level() + 1);
		for(; equip.Level() < target; equip.SetLevel(equip.Level() + 1)) {
			const EquipEnhanceSpec *step = GetEquipEnhancement(equip.Grade(), equip.Level());
			if(!step)
				throw Refusal{ResponseInfo::ER_ITEM_LEVEL_MAX};
			if(isFirst)
				continue;
			if(!step->MaterialUids().empty() && !step->MaterialCounts().empty())
				PayMaterials(visit, {{step->MaterialUids()[0], step->MaterialCounts()[0]}});
			if(visit.Character().Mithril() < step->EnhanceMithrilCount())
				throw Refusal{ResponseInfo::ER_ITEM_NOT_ENOUGH};
			AddMoney(visit.Character(), Currency_Mithril, -int64_t(step->EnhanceMithrilCount()));
			Pay(visit, step->ConsumeValue().Currencies());
		}
	});
	server.On<ReqEquipFuse>([](Visit &visit, const ReqEquipFuse &request, auto &) {
		for(const std::string &id : request.EquipIds()) {
			const DBSchema::DBEquip equip = Find(visit.State().Equips(), id);
			const auto parts = GetDecomposition(equip.Grade(), equip.Level());
			if(!parts)
				throw Refusal{ResponseInfo::ER_EQUIP_USE_LOCK};
			Pay(visit, parts->Price->Currencies());
			visit.Server.Gifts.AddItem(*visit.Hero, parts->Item.Uid, int64_t(parts->Item.Count));
			AddMoney(visit.Character(), Currency_Mithril, int64_t(parts->Mithril));
			Remove(*visit.State().MutableEquips(), id);
		}
	});
	server.On<ReqEquipCompose>([](Visit &visit, const ReqEquipCompose &request, auto &) {
		if(IsFirst(visit, request.FirstAction(), "equipCompose")) {
			// The lesson shows two pieces that nobody owns; what comes of them is real.
			const std::string key =
			    "config.guide.compose.material.equip." + std::string(TavroString::GetClassKeyword(ClassOf(visit)));
			const auto *spec = GameDataManager::GetData<EquipSpec>(GameDataManager::GetConfigUid(Key(key), 0));
			const auto *next = spec ? GetNextEquip(*spec) : nullptr;
			visit.Server.Gifts.AddEquip(*visit.Hero, next ? next->Uid() : 0);
			return;
		}
		DBSchema::DBEquip &equip = Find(*visit.State().MutableEquips(), request.EquipId());
		const auto *spec = GetSpec(equip), *next = spec ? GetNextEquip(*spec) : nullptr;
		if(!next || request.SourceEquipId() == request.EquipId())
			throw Refusal{ResponseInfo::ER_ITEM_LEVEL_MAX};
		if(const auto *grade = GameDataManager::GetData<EquipGradeSpec>(UidOf("equip_grade.", equip.Grade())))
			Pay(visit, grade->ConsumeValue().Currencies());
		// A new piece in the old one's place.
		const std::string id = equip.Dbid();
		DBSchema::DBEquip made = *visit.Server.Gifts.AddEquip(*visit.Hero, next->Uid());
		visit.State().MutableEquips()->RemoveLast();
		made.SetDbid(id);
		Find(*visit.State().MutableEquips(), id) = made;
		Remove(*visit.State().MutableEquips(), request.SourceEquipId());
	});
	server.On<ReqEquipGacha2>([](Visit &visit, const ReqEquipGacha2 &request, auto &) {
		DrawSome<EquipMileageSpec>(visit, request, "item.ticket.ancient_equip", "config.equip.gacha", "mileageEquip", [&] {
			const auto *equip = visit.Server.Gifts.Draw<EquipSpec>([type = ClassOf(visit)](const EquipSpec &spec) {
				return spec.ClassType() == type ? double(spec.AncientWeight() ? spec.AncientWeight() : spec.ProductionWeight())
				                                : 0;
			});
			visit.Server.Gifts.AddEquip(*visit.Hero, equip ? equip->Uid() : 0);
		});
	});

	server.On<ReqSkillEnhance>([](Visit &visit, const ReqSkillEnhance &request, auto &) {
		DBSchema::DBSkill &skill = Find(*visit.State().MutableSkills(), request.SkillId());
		const auto *item = GameDataManager::GetData<SkillItemSpec>(skill.Uid());
		const auto *info = item ? GameDataManager::GetData<SkillInfoSpec>(item->SkillUid()) : nullptr;
		if(!info || IsAtMaxLevel(skill))
			throw Refusal{ResponseInfo::ER_ITEM_LEVEL_MAX};
		const uint32_t target = std::max(request.TargetLevel(), skill.Level() + 1);
		if(target > uint32_t(visit.Character().Level()))
			throw Refusal{ResponseInfo::ER_ITEM_LEVEL_MAX};
		if(!IsFirst(visit, request.FirstAction(), "skillEnhance")) {
			PayMaterials(visit, GetSkillMaterials(info->skillattribute(), skill.Level(), target));
			for(uint32_t level = skill.Level(); level < target; ++level)
				if(const auto *step = GameDataManager::GetData<SkillEnhanceSpec>(UidOf("skill_enhance.", level)))
					Pay(visit, step->ConsumeValue().Currencies());
		}
		skill.SetLevel(target);
	});
	server.On<ReqSkillEnhanceSlot>([](Visit &visit, const ReqSkillEnhanceSlot &request, ResSkillEnhanceSlot &answer) {
		DBSchema::DBSkillSlot &slot = Find(*visit.State().MutableSkillSlots(), request.SkillSlotId());
		if(slot.Mastery() >= slot.MaxMastery())
			throw Refusal{ResponseInfo::ER_ITEM_LEVEL_MAX};
		PayForPractice(visit, request.UseGold());
		const auto *grade = GetMasteryGrade(slot);
		const auto *quality = visit.Server.Gifts.Draw<SkillMasteryQualitySpec>([=](const SkillMasteryQualitySpec &spec) {
			const std::string &key = GameDataManager::GetStringByUid(spec.Uid());
			return !grade                   ? 0
			       : key.ends_with("fail")  ? grade->WeightFail()
			       : key.ends_with("great") ? grade->WeightGreat()
			                                : grade->WeightExcellent();
		});
		answer.SetQuality(quality ? quality->Uid() : 0);
		answer.SetIncrement(std::min(quality ? uint32_t(quality->Increment()) : 1, slot.MaxMastery() - slot.Mastery()));
		slot.SetMastery(slot.Mastery() + answer.Increment());
		if(const auto *reached = GetMasteryGrade(slot))
			slot.SetGrade(reached->Grade());
	});
	server.On<ReqSkillCompose>([](Visit &visit, const ReqSkillCompose &request, auto &) {
		if(IsFirst(visit, request.FirstAction(), "skillCompose")) {
			const std::string key =
			    "config.guide.compose.material.skill." + std::string(TavroString::GetClassKeyword(ClassOf(visit)));
			const auto *next = GetSibling<SkillItemSpec>(GameDataManager::GetConfigUid(Key(key), 0), 2);
			visit.Server.Gifts.AddSkill(*visit.Hero, next ? next->Uid() : 0);
			return;
		}
		for(const ComposeSkill &one : request.ComposeSkills()) {
			const uint32_t grade = Find(visit.State().Skills(), one.SkillId()).Grade();
			if(const auto *spec = GameDataManager::GetData<SkillGradeSpec>(UidOf("skill_grade.", grade)))
				Pay(visit, spec->ConsumeValue().Currencies());
			if(one.SourceItemUid())
				PayMaterials(visit, {{one.SourceItemUid(), 1}});
			for(const std::string &id : one.SourceSkillIds())
				Remove(*visit.State().MutableSkills(), id);
			SetGrade(Find(*visit.State().MutableSkills(), one.SkillId()), grade + 1);
		}
	});
	server.On<ReqSkillReset>([](Visit &visit, const ReqSkillReset &request, auto &) {
		DBSchema::DBSkill &skill = Find(*visit.State().MutableSkills(), request.SkillId());
		if(const PriceList *price = GetConfigPrice("config.skill.reset"))
			Pay(visit, *price);
		const auto *item = GameDataManager::GetData<SkillItemSpec>(skill.Uid());
		const auto *info = item ? GameDataManager::GetData<SkillInfoSpec>(item->SkillUid()) : nullptr;
		if(info)
			for(const Material &material : GetSkillMaterials(info->skillattribute(), 1, skill.Level()))
				visit.Server.Gifts.AddItem(*visit.Hero, material.Uid, int64_t(material.Count));
		skill.SetLevel(1);
	});
	server.On<ReqSkillAccession>([](Visit &visit, const ReqSkillAccession &request, auto &) {
		auto &skills = *visit.State().MutableSkills();
		const uint32_t level = Find(skills, request.SourceSkillId()).Level();
		Find(skills, request.SourceSkillId()).SetLevel(1);
		Find(skills, request.TargetSkillId()).SetLevel(level);
	});
	server.On<ReqSkillGacha>([](Visit &visit, const ReqSkillGacha &request, auto &) {
		DrawSome<SkillMileageSpec>(visit, request, "item.ticket.ancient_book", "config.skill.gacha", "mileageSkill", [&] {
			const auto *skill = visit.Server.Gifts.Draw<SkillItemSpec>([type = ClassOf(visit)](const SkillItemSpec &spec) {
				return spec.ClassType() == type
				           ? double(spec.AncientBookWeight() ? spec.AncientBookWeight() : spec.ResearchWeight())
				           : 0;
			});
			visit.Server.Gifts.AddSkill(*visit.Hero, skill ? skill->Uid() : 0);
		});
	});

	const auto research = [](Visit &visit, DBSchema::DBAntique &antique, int64_t count) {
		const auto *spec = GameDataManager::GetData<AntiqueInfoSpec>(antique.Uid());
		if(!spec || spec->Relics().empty() || antique.Count() < count)
			throw Refusal{ResponseInfo::ER_ITEM_NOT_ENOUGH};
		antique.SetCount(antique.Count() - count);
		antique.SetCountDelta(-count);
		for(int64_t i = 0; i < count; ++i)
			visit.Server.Gifts.AddRelic(*visit.Hero, spec->Relics()[int(i) % spec->Relics().size()], 1);
	};
	server.On<ReqRelicResearch>([=](Visit &visit, const ReqRelicResearch &request, auto &) {
		for(DBSchema::DBAntique &antique : *visit.State().MutableAntiques())
			if(antique.Uid() == request.AntiqueUid())
				return research(visit, antique, 1);
		throw Refusal{ResponseInfo::ER_ITEM_NOT_ENOUGH};
	});
	server.On<ReqRelicResearchAll>([=](Visit &visit, const auto &, auto &) {
		for(DBSchema::DBAntique &antique : *visit.State().MutableAntiques())
			research(visit, antique, antique.Count());
	});
	server.On<ReqRelicPromote>([](Visit &visit, const ReqRelicPromote &request, auto &) {
		const bool isFirst = IsFirst(visit, request.FirstAction(), "relicPromote");
		for(const uint64_t uid : request.RelicUids())
			for(DBSchema::DBRelic &relic : *visit.State().MutableRelics()) {
				const auto *spec = relic.Uid() == uid ? GameDataManager::GetData<RelicInfoSpec>(uid) : nullptr;
				const auto *next = spec ? GetSibling<RelicInfoSpec>(uid, NumberOf(uid) + 1) : nullptr;
				if(!next)
					continue;
				const int64_t count = isFirst ? 0 : GetPromotionCount(*spec);
				if(relic.Count() < count)
					throw Refusal{ResponseInfo::ER_ITEM_NOT_ENOUGH};
				const auto *grade = GameDataManager::GetData<RelicGradeInfoSpec>(UidOf("relic_grade.", int{spec->RelicGrade()}));
				if(grade && !isFirst)
					Pay(visit, grade->ConsumeValue().Currencies());
				relic.SetCount(relic.Count() - count);
				relic.SetCountDelta(-count);
				relic.SetUid(next->Uid());
				relic.SetGrade(uint32_t(next->relicgrade()));
				break;
			}
	});

	server.Show<ReqBindingstoneInfo>();
	server.On<ReqBindingstoneGacha>([](Visit &visit, const ReqBindingstoneGacha &request, auto &) {
		DrawSome<BindingStoneMileageInfoSpec>(
		    visit, request, "item.ticket.binding_stone", "config.binding_stone.gacha", "mileageBindingStone", [&] {
			    const auto *stone = visit.Server.Gifts.Draw<BindingStoneInfoSpec>([](const BindingStoneInfoSpec &spec) {
				    const auto *grade = GetBindingStoneGrade(spec.Grade());
				    return double(spec.ResearchWeight()) * (grade ? grade->ResearchWeight() : 1);
			    });
			    visit.Server.Gifts.AddBindingStone(*visit.Hero, stone ? stone->Uid() : 0, 1);
		    });
	});
	server.On<ReqBindingstonePromote>([](Visit &visit, const ReqBindingstonePromote &request, auto &) {
		for(const uint64_t uid : request.BindingStoneUids())
			for(DBSchema::DBBindingStone &stone : *visit.State().MutableBindingStones()) {
				const auto *spec = stone.Uid() == uid ? GameDataManager::GetData<BindingStoneInfoSpec>(uid) : nullptr;
				const auto count = spec ? GetBindingStoneCount(*spec, uint32_t(stone.Level())) : std::nullopt;
				if(!count || stone.Count() < *count)
					continue;
				const auto *grade = GetBindingStoneGrade(stone.Grade());
				const int64_t gold = grade ? grade->EnhanceGoldCount() : 0;
				if(visit.Character().Gold() < gold)
					throw Refusal{ResponseInfo::ER_ITEM_NOT_ENOUGH};
				AddMoney(visit.Character(), Currency_Gold, -gold);
				stone.SetCount(stone.Count() - *count);
				stone.SetCountDelta(-int64_t(*count));
				stone.SetLevel(stone.Level() + 1);
			}
	});
	server.On<ReqBindingstoneReward>([](Visit &visit, const auto &, auto &) {
		DBSchema::DBCharacter &character = visit.Character();
		const Domination domination = GetDomination(visit.State().BindingStones(), character);
		if(!domination.HasReward())
			throw Refusal{ResponseInfo::ER_ITEM_NOT_ENOUGH};
		character.SetDominationRewardLevel(character.DominationRewardLevel() + uint32_t(domination.Needed));
		visit.Server.Gifts.AddReward(*visit.Hero, GameDataManager::GetConfigUid("config.binding_stone.domination.rewardUid", 0));
	});
	server.On<ReqItemList>([](Visit &visit, const auto &, ResItemList &answer) {
		*answer.MutableItems() = visit.State().Items();
		for(DBSchema::DBItem &item : *answer.MutableItems())
			item.SetCountDelta(0);
	});
	server.On<ReqItemUse>([](Visit &visit, const ReqItemUse &request, auto &) {
		const auto *item = GameDataManager::GetData<ItemSpec>(request.ItemUid());
		const int64_t needed = item ? GetNeededCount(*item) : 0,
		              owned = GetHolding(visit.State().Items(), request.ItemUid()).Count;
		if(needed < 1 || owned < needed)
			throw Refusal{ResponseInfo::ER_ITEM_NOT_ENOUGH};
		const int64_t times = request.UseAll() ? std::min(owned / needed, MostUses) : 1;
		visit.Server.Gifts.AddItem(*visit.Hero, request.ItemUid(), -times * needed);
		const auto use = nlohmann::json::parse(item->UseParameter(), nullptr, false);
		uint64_t rewardUid = GetPlainContent(item->Uid());
		if(use.is_object() && use.contains("rewardUid"))
			rewardUid =
			    use["rewardUid"].is_string() ? ReadUid(use["rewardUid"].get<std::string>()) : use["rewardUid"].get<uint64_t>();
		for(int64_t i = 0; i < times; ++i) {
			switch(item->itemtype()) {
			case Item_StageReward:
				// Hours on the road.
				visit.Server.Gifts.AddDrop(*visit.Hero, visit.State().Party().StageUid(), NumberOf(item->Uid()) * 240);
				break;
			case Item_EquipSlotChoice:
			case Item_EquipSetChoice: {
				const auto *equip = visit.Server.Gifts.Draw<EquipSpec>([&](const EquipSpec &spec) {
					return spec.ClassType() == ClassOf(visit) && spec.EquipGrade() == GetChoiceGrade(item->Uid()) &&
					       (!request.equiptype() || spec.type() == request.equiptype()) &&
					       (item->itemtype() != Item_EquipSetChoice || !request.EquipSetUid() ||
					        spec.SetUid() == request.EquipSetUid());
				});
				visit.Server.Gifts.AddEquip(*visit.Hero, equip ? equip->Uid() : 0);
				break;
			}
			case Item_SkillAttributeChoice: {
				const auto *skill = visit.Server.Gifts.Draw<SkillItemSpec>([&](const SkillItemSpec &spec) {
					const auto *info =
					    spec.ClassType() == ClassOf(visit) ? GameDataManager::GetData<SkillInfoSpec>(spec.SkillUid()) : nullptr;
					return info && int(info->skillgrade()) == int(GetChoiceGrade(item->Uid())) &&
					       info->skillattribute() == request.skillattributetype();
				});
				visit.Server.Gifts.AddSkill(*visit.Hero, skill ? skill->Uid() : 0);
				break;
			}
			default:
				visit.Server.Gifts.AddReward(*visit.Hero, rewardUid);
			}
		}
	});
}

} // namespace Tavro::StandIn
