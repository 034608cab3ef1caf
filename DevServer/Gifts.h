#pragma once

#include "DevServer/Ledger.h"
#include "GameDataManager/Tables/GameDataManager.h"
#include "Utils/CombatRandom.h"

namespace Tavro::StandIn {

/// Grants rewards to characters, as the tables define them. Unknown uids are ignored.
class Gifts {
public:
	explicit Gifts(Ledger &ledger) : _ledger(ledger) {}

	void AddSkill(Hero &hero, uint64_t skillItemUid);
	/// Adds a new piece with the stats of its soul; null for an unknown uid.
	DBSchema::DBEquip *AddEquip(Hero &hero, uint64_t equipUid);
	/// Adds to a stack of items, relics, antiques, rift stones or binding stones. A negative count removes, down to zero.
	void AddItem(Hero &hero, uint64_t itemUid, int64_t count);
	void AddExp(Hero &hero, int64_t exp);
	/// Grants one reward item: an amount of money, or something that suits the class.
	void AddReward(Hero &hero, uint64_t rewardItemUid);
	/// Picks a random record of a table by weight; null when all weights are 0.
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
	/// Grants what fighting at a stage of the adventure yields in so many quarters of a minute.
	void AddDrop(Hero &hero, uint64_t stageUid, float quarters = 1);

private:
	template <class T> T &Stack(google::protobuf::RepeatedPtrField<T> &records, uint64_t uid, int64_t count);

	Ledger &_ledger;
	CombatRandom _random;
};

/// Gives a piece of equipment the stats of its soul.
void SetStats(DBSchema::DBEquip &equip);

/// The highest mastery of a skill slot at the character's level.
uint32_t GetMaxMastery(const DBSchema::DBCharacter &character);
/// The number at the end of a record's key: its grade, or its index in a series.
uint32_t NumberOf(uint64_t uid);
/// The currency that a reward consists of; none for things.
GameData::CurrencyType MoneyOf(GameData::RewardType type);
/// The character's amount of a currency; 0 for a currency that characters don't have.
int64_t GetMoney(const DBSchema::DBCharacter &character, GameData::CurrencyType type);
void AddMoney(DBSchema::DBCharacter &character, GameData::CurrencyType type, int64_t amount);

} // namespace Tavro::StandIn
