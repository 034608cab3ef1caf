#pragma once

#include "DevServer/Ledger.h"
#include "GameDataManager/Tables/GameDataManager.h"
#include "Utils/CombatRandom.h"

namespace Tavro::StandIn {

/// Gives characters what they earn, as the tables say. Whatever the tables don't know is not given.
class Gifts {
public:
	explicit Gifts(Ledger &ledger) : _ledger(ledger) {}

	void AddSkill(Hero &hero, uint64_t skillItemUid);
	/// With the stats that its soul gives a new piece; none for an unknown one.
	DBSchema::DBEquip *AddEquip(Hero &hero, uint64_t equipUid);
	/// Things that lie in stacks: items, relics, antiques, rift stones, binding stones. A negative count takes away, down
	/// to nothing.
	void AddItem(Hero &hero, uint64_t itemUid, int64_t count);
	void AddExp(Hero &hero, int64_t exp);
	/// One of the things that may be given: an amount of money, or something that suits the class.
	void AddReward(Hero &hero, uint64_t rewardItemUid);
	/// One record of a table, by weight; null when nothing weighs anything.
	template <class Spec> const Spec *Draw(const auto &weightOf)
	{
		std::vector<std::pair<const Spec *, double>> candidates;
		double sum = 0;
		for(const Spec *spec : GameDataManager::GetDataList<Spec>())
			if(const double weight = weightOf(*spec); weight > 0)
				candidates.emplace_back(spec, sum += weight);
		const double point = sum * double(_random.Prob());
		for(const auto &[spec, end] : candidates)
			if(point < end)
				return spec;
		return nullptr;
	}
	void AddRelic(Hero &hero, uint64_t relicUid, int64_t count);
	void AddBindingStone(Hero &hero, uint64_t stoneUid, int64_t count);
	void AddAntique(Hero &hero, uint64_t antiqueUid, int64_t count);
	/// What won fights of the adventure yield.
	void AddDrop(Hero &hero, uint64_t stageUid, uint32_t fights = 1);

private:
	template <class T> T &Stack(google::protobuf::RepeatedPtrField<T> &records, uint64_t uid, int64_t count);

	Ledger &_ledger;
	CombatRandom _random;
};

/// How far the places of a character's loadout can be practised at its level.
uint32_t GetMaxMastery(const DBSchema::DBCharacter &character);
/// The number at the end of a record's key: its grade, or its place in a row.
uint32_t NumberOf(uint64_t uid);
/// The currency that a price or a reward names; null for none.
int64_t GetMoney(const DBSchema::DBCharacter &character, GameData::CurrencyType type);
void AddMoney(DBSchema::DBCharacter &character, GameData::CurrencyType type, int64_t amount);

} // namespace Tavro::StandIn
