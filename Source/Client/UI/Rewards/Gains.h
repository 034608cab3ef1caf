#pragma once

#include "Client/UI/Slots/CommonItem.h"
#include "GameDataManager/Tables/Key.h"
#include "Rules/Possessions.h"

namespace Tavro::Protocol {
class ResArenaFinishBattle;
class ResBindingstoneGacha;
class ResEquipGacha2;
class ResMissionMedalReward;
class ResCharacterLevelReward;
class ResShopBuyItem;
class ResSkillGacha;
} // namespace Tavro::Protocol

namespace Tavro {

/// Everything that an answer of the server has brought to the player. Each kind of answer spells it with the same fields;
/// whoever shows rewards takes any of them:
///   popup.Invalidate(answer);
/// It borrows the answer's records.
class Gains {
public:
	template <class A>
	requires requires(const A &answer) { answer.ResourceChange(); }
	Gains(const A &answer);
	Gains(const Protocol::ResourceChanges &changes) : Changes(&changes) {}
	/// Records of one kind, or a single one.
	template <class T>
	requires(DataTypeOf<T> != SlotDataType::None) Gains(const google::protobuf::RepeatedPtrField<T> &records)
	    : TitleKey(TitleOf<T>())
	{
		ListOf<T>() = records;
	}
	template <class T>
	requires(DataTypeOf<T> != SlotDataType::None) Gains(const T &record) : TitleKey(TitleOf<T>())
	{
		ListOf<T>().push_back(&record);
	}

	/// Whether there is anything to speak of. Mithril and soul stones come along with something else.
	bool HasReward() const;
	bool HasResourceChanges() const;
	/// One for each thing: first the amounts, then the records. What was only taken away, or merely changed, is none.
	std::vector<CommonItem> List() const;

	const Protocol::ResourceChanges *Changes = nullptr;
	Records<DBSkill> Skills;
	Records<DBEquip> Equips;
	Records<DBRelic> Relics;
	Records<DBItem> Items;
	Records<DBAntique> Antiques;
	Records<DBRiftStone> RiftStones;
	Records<DBBindingStone> BindingStones;
	Key TitleKey = "lang.popup.receive.reward";
	/// Lists write the names of skills and equipment below them.
	bool NamesAll = false;

private:
	template <class T> Records<T> &ListOf();
	template <class T> static Key TitleOf();
};

template <class T> Records<T> &Gains::ListOf()
{
	if constexpr(std::is_same_v<T, DBSkill>)
		return Skills;
	else if constexpr(std::is_same_v<T, DBEquip>)
		return Equips;
	else if constexpr(std::is_same_v<T, DBRelic>)
		return Relics;
	else if constexpr(std::is_same_v<T, DBItem>)
		return Items;
	else if constexpr(std::is_same_v<T, DBAntique>)
		return Antiques;
	else if constexpr(std::is_same_v<T, DBRiftStone>)
		return RiftStones;
	else
		return BindingStones;
}

template <class T> Key Gains::TitleOf()
{
	if constexpr(std::is_same_v<T, DBSkill>)
		return "lang.popup.receive.skill";
	else if constexpr(std::is_same_v<T, DBEquip>)
		return "lang.popup.receive.equip";
	else if constexpr(std::is_same_v<T, DBBindingStone>)
		return "lang.popup.receive.binding.reward";
	else
		return "lang.popup.receive.item";
}

template <class A>
requires requires(const A &answer)
{
	answer.ResourceChange();
}
Gains::Gains(const A &answer)
{
	if(answer.HasResourceChange())
		Changes = &answer.ResourceChange();
	// A gacha shows its draws itself; only the mileage rewards are listed here.
	constexpr bool isDraw = std::is_same_v<A, Protocol::ResSkillGacha> || std::is_same_v<A, Protocol::ResEquipGacha2> ||
	                        std::is_same_v<A, Protocol::ResBindingstoneGacha>;
	if constexpr(isDraw)
		TitleKey = "lang.tower.mileage.reward";
	else if constexpr(std::is_same_v<A, Protocol::ResShopBuyItem>)
		TitleKey = "lang.popup.receive.item";
	NamesAll = std::is_same_v<A, Protocol::ResCharacterLevelReward> || std::is_same_v<A, Protocol::ResMissionMedalReward>;

	if constexpr(requires { answer.Skills().begin(); } && !std::is_same_v<A, Protocol::ResSkillGacha>)
		Skills = answer.Skills();
	// Only the answer to a skill reset has a single skill.
	if constexpr(requires {
		             answer.Skill().Dbid();
		             answer.HasSkill();
	             }) {
		TitleKey = "lang.skill.skillreset.result";
		if(answer.HasSkill())
			Skills.push_back(&answer.Skill());
	}
	if constexpr(requires { answer.Equips().begin(); } && !std::is_same_v<A, Protocol::ResEquipGacha2>)
		Equips = answer.Equips();
	if constexpr(requires { answer.Relics().begin(); })
		Relics = answer.Relics();
	if constexpr(requires { answer.Items().begin(); })
		Items = answer.Items();
	if constexpr(requires { answer.Antiques().begin(); })
		Antiques = answer.Antiques();
	if constexpr(requires { answer.RiftStones().begin(); })
		RiftStones = answer.RiftStones();
	if constexpr(requires { answer.BindingStones().begin(); } && !std::is_same_v<A, Protocol::ResBindingstoneGacha>)
		BindingStones = answer.BindingStones();
}

} // namespace Tavro
