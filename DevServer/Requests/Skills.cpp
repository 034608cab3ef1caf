#include "DevServer/Requests/Requests.h"

#include "DevServer/Deeds.h"
#include "DevServer/Requests/Draws.h"
#include "Rules/Growth.h"
#include "Rules/Possessions.h"

namespace Tavro::StandIn {

using namespace Protocol;
using namespace GameData;

namespace {

void PayForPractice(Context &context, bool useGold)
{
	const auto *cost =
	    GameDataManager::GetData<SkillMasteryCostSpec>(UidOf("skill_mastery_cost.level.", context.Character().Level()));
	if(!cost)
		return;
	PriceList price;
	price.Add()->SetType(useGold ? Currency_Gold : Currency_Mithril);
	price[0].SetValue(useGold ? cost->GoldCount() : cost->MithrilCount());
	Pay(context, price);
}

/// The mastery grade of a slot, which depends on the part of its maximum mastery that is reached.
const SkillMasteryGradeSpec *GetMasteryGrade(const DBSchema::DBSkillSlot &slot)
{
	for(const auto *grade : GameDataManager::GetDataList<SkillMasteryGradeSpec>())
		if(int64_t(slot.Mastery()) * 100 <= int64_t(slot.MaxMastery()) * grade->Percentage())
			return grade;
	return nullptr;
}

/// Changes the skill to the record of another grade.
void SetGrade(DBSchema::DBSkill &skill, uint32_t grade)
{
	const auto *spec = GetSibling<SkillItemSpec>(skill.Uid(), grade);
	if(!spec)
		throw Refusal{ResponseInfo::ER_ITEM_LEVEL_MAX};
	skill.SetUid(spec->Uid());
	skill.SetGrade(grade);
}

} // namespace

void DrawSkills(Context &context, int count)
{
	DrawSome<SkillMileageSpec>(context, count, "mileageSkill", [&] {
		const auto *skill = context.Server.Gifts.Draw<SkillItemSpec>([type = ClassOf(context)](const SkillItemSpec &spec) {
			return spec.ClassType() == type ? double(spec.AncientBookWeight() ? spec.AncientBookWeight() : spec.ResearchWeight())
			                                : 0;
		});
		context.Server.Gifts.AddSkill(*context.Hero, skill ? skill->Uid() : 0);
	});
}

void AddSkillRequests(GameServer &server)
{
	server.On<ReqSkillEnhance>([](Context &context, const ReqSkillEnhance &request, auto &) {
		DBSchema::DBSkill &skill = Find(*context.State().MutableSkills(), request.SkillId());
		const auto *item = GameDataManager::GetData<SkillItemSpec>(skill.Uid());
		const auto *info = item ? GameDataManager::GetData<SkillInfoSpec>(item->SkillUid()) : nullptr;
		if(!info || IsAtMaxLevel(skill))
			throw Refusal{ResponseInfo::ER_ITEM_LEVEL_MAX};
		const uint32_t target = std::max(request.TargetLevel(), skill.Level() + 1);
		if(target > uint32_t(context.Character().Level()))
			throw Refusal{ResponseInfo::ER_ITEM_LEVEL_MAX};
		if(!IsFirst(context, request.FirstAction(), "skillEnhance")) {
			PayMaterials(context, GetSkillMaterials(info->skillattribute(), skill.Level(), target));
			for(uint32_t level = skill.Level(); level < target; ++level)
				if(const auto *step = GameDataManager::GetData<SkillEnhanceSpec>(UidOf("skill_enhance.", level)))
					Pay(context, step->ConsumeValue().Currencies());
		}
		for(; skill.Level() < target; skill.SetLevel(skill.Level() + 1))
			CountDeed(context.State(), Achieve_SkillEnhance);
	});
	server.On<ReqSkillEnhanceSlot>([](Context &context, const ReqSkillEnhanceSlot &request, ResSkillEnhanceSlot &answer) {
		DBSchema::DBSkillSlot &slot = Find(*context.State().MutableSkillSlots(), request.SkillSlotId());
		if(slot.Mastery() >= slot.MaxMastery())
			throw Refusal{ResponseInfo::ER_ITEM_LEVEL_MAX};
		PayForPractice(context, request.UseGold());
		const auto *grade = GetMasteryGrade(slot);
		const auto *quality = context.Server.Gifts.Draw<SkillMasteryQualitySpec>([=](const SkillMasteryQualitySpec &spec) {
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
	server.On<ReqSkillCompose>([](Context &context, const ReqSkillCompose &request, auto &) {
		if(IsFirst(context, request.FirstAction(), "skillCompose")) {
			const std::string key =
			    "config.guide.compose.material.skill." + std::string(TavroString::GetClassKeyword(ClassOf(context)));
			const auto *next = GetSibling<SkillItemSpec>(GameDataManager::GetConfigUid(Key(key), 0), 2);
			context.Server.Gifts.AddSkill(*context.Hero, next ? next->Uid() : 0);
			return CountDeed(context.State(), Achieve_SkillCompose);
		}
		UpdateBook(context);
		for(const ComposeSkill &one : request.ComposeSkills()) {
			const uint32_t grade = Find(context.State().Skills(), one.SkillId()).Grade();
			if(const auto *spec = GameDataManager::GetData<SkillGradeSpec>(UidOf("skill_grade.", grade)))
				Pay(context, spec->ConsumeValue().Currencies());
			if(one.SourceItemUid())
				PayMaterials(context, {{one.SourceItemUid(), 1}});
			for(const std::string &id : one.SourceSkillIds())
				Remove(*context.State().MutableSkills(), id);
			SetGrade(Find(*context.State().MutableSkills(), one.SkillId()), grade + 1);
			CountDeed(context.State(), Achieve_SkillCompose);
		}
	});
	server.On<ReqSkillReset>([](Context &context, const ReqSkillReset &request, auto &) {
		DBSchema::DBSkill &skill = Find(*context.State().MutableSkills(), request.SkillId());
		if(const PriceList *price = GetConfigPrice("config.skill.reset"))
			Pay(context, *price);
		const auto *item = GameDataManager::GetData<SkillItemSpec>(skill.Uid());
		const auto *info = item ? GameDataManager::GetData<SkillInfoSpec>(item->SkillUid()) : nullptr;
		if(info)
			for(const Material &material : GetSkillMaterials(info->skillattribute(), 1, skill.Level()))
				context.Server.Gifts.AddItem(*context.Hero, material.Uid, int64_t(material.Count));
		skill.SetLevel(1);
	});
	server.On<ReqSkillAccession>([](Context &context, const ReqSkillAccession &request, auto &) {
		auto &skills = *context.State().MutableSkills();
		const uint32_t level = Find(skills, request.SourceSkillId()).Level();
		Find(skills, request.SourceSkillId()).SetLevel(1);
		Find(skills, request.TargetSkillId()).SetLevel(level);
	});
	server.On<ReqSkillGacha>([](Context &context, const ReqSkillGacha &request, auto &) {
		DrawSkills(context, PayDraws(context, request, "item.ticket.ancient_book", "config.skill.gacha"));
	});
}

} // namespace Tavro::StandIn
