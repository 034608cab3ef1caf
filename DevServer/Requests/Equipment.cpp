#include "DevServer/Requests/Requests.h"

#include "DevServer/Deeds.h"
#include "DevServer/Requests/Draws.h"
#include "Rules/Growth.h"
#include "Rules/Possessions.h"

namespace Tavro::StandIn {

using namespace Protocol;
using namespace GameData;

void DrawEquips(Context &context, int count)
{
	DrawSome<EquipMileageSpec>(context, count, "mileageEquip", [&] {
		const auto *equip = context.Server.Gifts.Draw<EquipSpec>([type = ClassOf(context)](const EquipSpec &spec) {
			return spec.ClassType() == type ? double(spec.AncientWeight() ? spec.AncientWeight() : spec.ProductionWeight()) : 0;
		});
		context.Server.Gifts.AddEquip(*context.Hero, equip ? equip->Uid() : 0);
	});
}

void AddEquipmentRequests(GameServer &server)
{
	server.On<ReqEquipEnhance>([](Context &context, const ReqEquipEnhance &request, auto &) {
		DBSchema::DBEquip &equip = Find(*context.State().MutableEquips(), request.EquipId());
		const bool isFirst = IsFirst(context, request.FirstAction(), "equipEnhance");
		const uint32_t target = std::max(request.TargetLevel(), equip.Level() + 1);
		for(; equip.Level() < target; equip.SetLevel(equip.Level() + 1)) {
			const EquipEnhanceSpec *step = GetEquipEnhancement(equip.Grade(), equip.Level());
			if(!step)
				throw Refusal{ResponseInfo::ER_ITEM_LEVEL_MAX};
			CountDeed(context.State(), Achieve_EquipEnhance);
			if(isFirst)
				continue;
			if(!step->MaterialUids().empty() && !step->MaterialCounts().empty())
				PayMaterials(context, {{step->MaterialUids()[0], step->MaterialCounts()[0]}});
			if(context.Character().Mithril() < step->EnhanceMithrilCount())
				throw Refusal{ResponseInfo::ER_ITEM_NOT_ENOUGH};
			AddMoney(context.Character(), Currency_Mithril, -int64_t(step->EnhanceMithrilCount()));
			Pay(context, step->ConsumeValue().Currencies());
		}
	});
	server.On<ReqEquipFuse>([](Context &context, const ReqEquipFuse &request, auto &) {
		UpdateBook(context);
		for(const std::string &id : request.EquipIds()) {
			const DBSchema::DBEquip equip = Find(context.State().Equips(), id);
			const auto parts = GetDecomposition(equip.Grade(), equip.Level());
			if(!parts)
				throw Refusal{ResponseInfo::ER_EQUIP_USE_LOCK};
			Pay(context, parts->Price->Currencies());
			context.Server.Gifts.AddItem(*context.Hero, parts->Item.Uid, int64_t(parts->Item.Count));
			AddMoney(context.Character(), Currency_Mithril, int64_t(parts->Mithril));
			Remove(*context.State().MutableEquips(), id);
		}
	});
	server.On<ReqEquipCompose>([](Context &context, const ReqEquipCompose &request, auto &) {
		if(IsFirst(context, request.FirstAction(), "equipCompose")) {
			// The guide composes two sample pieces that the character doesn't own, but the result is added.
			const std::string key =
			    "config.guide.compose.material.equip." + std::string(TavroString::GetClassKeyword(ClassOf(context)));
			const auto *spec = GameDataManager::GetData<EquipSpec>(GameDataManager::GetConfigUid(Key(key), 0));
			const auto *next = spec ? GetNextEquip(*spec) : nullptr;
			context.Server.Gifts.AddEquip(*context.Hero, next ? next->Uid() : 0);
			return;
		}
		UpdateBook(context);
		DBSchema::DBEquip &equip = Find(*context.State().MutableEquips(), request.EquipId());
		const auto *spec = GetSpec(equip), *next = spec ? GetNextEquip(*spec) : nullptr;
		if(!next || request.SourceEquipId() == request.EquipId())
			throw Refusal{ResponseInfo::ER_ITEM_LEVEL_MAX};
		if(const auto *grade = GameDataManager::GetData<EquipGradeSpec>(UidOf("equip_grade.", equip.Grade())))
			Pay(context, grade->ConsumeValue().Currencies());
		// The new piece replaces the old record and keeps its id.
		const std::string id = equip.Dbid();
		DBSchema::DBEquip made = *context.Server.Gifts.AddEquip(*context.Hero, next->Uid());
		context.State().MutableEquips()->RemoveLast();
		made.SetDbid(id);
		Find(*context.State().MutableEquips(), id) = made;
		Remove(*context.State().MutableEquips(), request.SourceEquipId());
	});
	server.On<ReqEquipGacha2>([](Context &context, const ReqEquipGacha2 &request, auto &) {
		DrawEquips(context, PayDraws(context, request, "item.ticket.ancient_equip", "config.equip.gacha"));
	});
}

} // namespace Tavro::StandIn
