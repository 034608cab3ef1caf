#include "DevServer/Requests/Requests.h"

#include "DevServer/Requests/Draws.h"
#include "Rules/Growth.h"
#include "Rules/Possessions.h"

namespace Tavro::StandIn {

using namespace Protocol;
using namespace GameData;

void AddEquipmentRequests(GameServer &server)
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
			// The guide composes two sample pieces that the character doesn't own, but the result is added.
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
		// The new piece replaces the old record and keeps its id.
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
}

} // namespace Tavro::StandIn
