#include "DevServer/Gifts.h"

#include "GameLogic/Units/Equip.h"
#include "Rules/Growth.h"
#include "Rules/Rewards.h"
#include "Utils/TavroTime.h"

#include <cmath>
#include <numeric>

namespace Tavro::StandIn {

using namespace GameData;

namespace {

const google::protobuf::FieldDescriptor *MoneyField(CurrencyType type)
{
	static const std::map<CurrencyType, const char *> names = {
	    {Currency_Gold, "gold"},       {Currency_BlueGem, "blueGem"},
	    {Currency_RedGem, "redGem"},   {Currency_AncientCoin, "ancientCoin"},
	    {Currency_Mithril, "mithril"}, {Currency_SoulStone, "soulStone"}};
	const auto name = names.find(type);
	return name == names.end() ? nullptr : DBSchema::DBCharacter::descriptor()->FindFieldByName(name->second);
}

/// Selects an index by weight. `chance` is a random number between 0 and 1; the result is 0 when all weights are.
size_t Pick(const google::protobuf::RepeatedField<uint32_t> &weights, float chance)
{
	const double sum = std::accumulate(weights.begin(), weights.end(), 0.);
	double left = sum * chance;
	for(int i = 0; i < weights.size(); ++i)
		if((left -= weights[i]) < 0)
			return size_t(i);
	return 0;
}

} // namespace

CurrencyType MoneyOf(RewardType type)
{
	switch(type) {
	case Reward_Gold:
		return Currency_Gold;
	case Reward_BlueGem:
		return Currency_BlueGem;
	case Reward_RedGem:
		return Currency_RedGem;
	case Reward_AncientCoin:
		return Currency_AncientCoin;
	case Reward_Mithril:
		return Currency_Mithril;
	case Reward_SoulStone:
		return Currency_SoulStone;
	default:
		return Currency_None;
	}
}

uint32_t NumberOf(uint64_t uid)
{
	const std::string &key = GameDataManager::GetStrByUid(uid);
	return uint32_t(std::atoi(key.c_str() + key.rfind('.') + 1));
}

int64_t GetMoney(const DBSchema::DBCharacter &character, CurrencyType type)
{
	const auto *field = MoneyField(type);
	return field ? character.GetReflection()->GetInt64(character, field) : 0;
}

void AddMoney(DBSchema::DBCharacter &character, CurrencyType type, int64_t amount)
{
	if(const auto *field = MoneyField(type))
		character.GetReflection()->SetInt64(&character, field, std::max<int64_t>(GetMoney(character, type) + amount, 0));
}

void Gifts::AddSkill(Hero &hero, uint64_t skillItemUid)
{
	const auto *spec = GameDataManager::GetData<SkillItemSpec>(skillItemUid);
	if(!spec)
		return;
	DBSchema::DBSkill &skill = *hero.State.AddSkills();
	skill.SetProc("load");
	skill.SetDbid(_ledger.NewId("S"));
	skill.SetCharacterId(hero.Id());
	skill.SetUid(skillItemUid);
	skill.SetBaseUid(spec->BaseUid());
	skill.SetLevel(1);
	skill.SetGrade(NumberOf(skillItemUid));
	skill.SetCt(TavroTime::UtcNowULong());
}

void SetStats(DBSchema::DBEquip &equip)
{
	if(const auto info = Equip::LoadSouls(equip.Uid(), 1)) {
		const auto &[first, second] = info->MainStats;
		equip.SetMainStat1(StatType_Name(first.StatType));
		equip.SetMainStat1Value(int32_t(first.StatFinal));
		equip.SetMainStat1PerLevel(int32_t(first.StatPerLevel));
		equip.SetMainStat2(StatType_Name(second.StatType));
		equip.SetMainStat2Value(int32_t(second.StatFinal));
		equip.SetMainStat2PerLevel(int32_t(second.StatPerLevel));
	}
}

DBSchema::DBEquip *Gifts::AddEquip(Hero &hero, uint64_t equipUid)
{
	const auto *spec = GameDataManager::GetData<EquipSpec>(equipUid);
	if(!spec)
		return nullptr;
	DBSchema::DBEquip &equip = *hero.State.AddEquips();
	equip.SetProc("load");
	equip.SetDbid(_ledger.NewId("E"));
	equip.SetUid(equipUid);
	equip.SetSoulUidMain(spec->SoulUid());
	if(spec->EquipSoulType() == GameData::EquipSoulType_Soul)
		equip.SetSoulEnergyLimit(GameDataManager::GetConfigNumber("config.equip.soul.select.mutation.probability", 5));
	equip.SetLevel(1);
	equip.SetGrade(uint32_t(spec->EquipGrade()));
	equip.SetCt(TavroTime::UtcNowULong());
	SetStats(equip);
	return &equip;
}

template <class T> T &Gifts::Stack(google::protobuf::RepeatedPtrField<T> &records, uint64_t uid, int64_t count)
{
	for(T &record : records)
		if(record.Uid() == uid) {
			const int64_t change = std::max(count, -record.Count());
			record.SetCount(record.Count() + change);
			record.SetCountDelta(record.CountDelta() + change);
			return record;
		}
	T &record = *records.Add();
	record.SetProc("load");
	record.SetDbid(_ledger.NewId("I"));
	record.SetUid(uid);
	record.SetCt(TavroTime::UtcNowULong());
	record.SetCount(std::max<int64_t>(count, 0));
	record.SetCountDelta(record.Count());
	return record;
}

void Gifts::AddItem(Hero &hero, uint64_t itemUid, int64_t count)
{
	if(GameDataManager::GetData<ItemSpec>(itemUid))
		Stack(*hero.State.MutableItems(), itemUid, count);
	else if(GameDataManager::GetData<RiftStoneInfoSpec>(itemUid))
		Stack(*hero.State.MutableRiftStones(), itemUid, count);
}

void Gifts::AddRelic(Hero &hero, uint64_t relicUid, int64_t count)
{
	const auto *spec = GameDataManager::GetData<RelicInfoSpec>(relicUid);
	if(!spec)
		return;
	// A character has one record for each relic. Copies of other grades are added to it, and the best grade counts.
	auto &relics = *hero.State.MutableRelics();
	const auto held = std::ranges::find(relics, spec->BaseUid(), &DBSchema::DBRelic::BaseUid);
	DBSchema::DBRelic &relic = Stack(relics, held == relics.end() ? relicUid : held->Uid(), count);
	relic.SetCharacterId(hero.Id());
	relic.SetBaseUid(spec->BaseUid());
	if(const auto grade = uint32_t(spec->relicgrade()); grade > relic.Grade()) {
		relic.SetUid(relicUid);
		relic.SetGrade(grade);
	}
}

void Gifts::AddBindingStone(Hero &hero, uint64_t stoneUid, int64_t count)
{
	const auto *spec = GameDataManager::GetData<BindingStoneInfoSpec>(stoneUid);
	if(!spec)
		return;
	DBSchema::DBBindingStone &stone = Stack(*hero.State.MutableBindingStones(), stoneUid, count);
	stone.SetCharacterId(hero.Id());
	stone.SetBaseUid(spec->BaseUid());
	stone.SetGrade(uint32_t(spec->grade()));
	stone.SetTotalCount(stone.TotalCount() + std::max<int64_t>(count, 0));
	stone.SetLevel(std::max(stone.Level(), 1));
}

void Gifts::AddAntique(Hero &hero, uint64_t antiqueUid, int64_t count)
{
	if(GameDataManager::GetData<AntiqueInfoSpec>(antiqueUid))
		Stack(*hero.State.MutableAntiques(), antiqueUid, count);
}

void Gifts::AddExp(Hero &hero, int64_t exp)
{
	DBSchema::DBCharacter &character = *hero.State.MutableCharacter();
	character.SetExp(character.Exp() + exp);
	const int highest = GameDataManager::GetConfigNumber("config.character.level.max", 200);
	while(character.Level() < highest && GetExpProgress(uint32_t(character.Level()), character.Exp()) >= 1) {
		character.SetLevel(character.Level() + 1);
		character.SetCommonTalentPoint(character.CommonTalentPoint() + 1);
	}
	for(DBSchema::DBSkillSlot &slot : *hero.State.MutableSkillSlots())
		slot.SetMaxMastery(GetMaxMastery(character));
}

uint32_t GetMaxMastery(const DBSchema::DBCharacter &character)
{
	// Practice beyond the highest level of a skill has no effect.
	int highest = 0;
	for(const auto *grade : GameDataManager::GetDataList<SkillGradeSpec>())
		highest = std::max(highest, int(grade->MaxLevel()));
	return uint32_t(std::min(character.Level(), highest) *
	                GameDataManager::GetConfigNumber("config.skill_slot.mastery.level", 1));
}

void Gifts::AddReward(Hero &hero, uint64_t rewardItemUid)
{
	const auto *reward = GameDataManager::GetData<RewardItemInfoSpec>(rewardItemUid);
	if(!reward)
		return;
	Protocol::ResCharacterSelect &state = hero.State;
	const RewardType type = GetPlainType(reward->RewardType());
	if(const CurrencyType money = MoneyOf(type); money != Currency_None)
		return AddMoney(*state.MutableCharacter(), money, reward->RewardValue());
	const auto *info = GameDataManager::GetData<CharacterInfoSpec>(state.Character().Uid());
	const auto &things = GetRewardUids(*reward, info ? info->ClassType() : CT_None);
	if(things.empty())
		return;
	uint64_t uid = things[_random.Range(0, things.size())];
	const uint32_t grade =
	    reward->RewardGradeWeights().empty() ? 0 : uint32_t(Pick(reward->RewardGradeWeights(), _random.Prob())) + 1;
	const size_t choice = Pick(reward->RewardWeights(), _random.Prob());
	const int64_t count = int(choice) < reward->RewardCounts().size() ? reward->RewardCounts()[int(choice)] : 1;
	switch(type) {
	case Reward_Equip:
		if(const EquipSpec *graded = GetSibling<EquipSpec>(uid, grade))
			uid = graded->Uid();
		for(int64_t i = 0; i < count; ++i)
			AddEquip(hero, uid);
		break;
	case Reward_SkillItem:
		for(int64_t i = 0; i < count; ++i)
			AddSkill(hero, uid);
		break;
	case Reward_Item:
		return AddItem(hero, uid, count);
	case Reward_Relic:
		return AddRelic(hero, uid, count);
	case Reward_Antique:
		return AddAntique(hero, uid, count);
	case Reward_RiftStone:
		Stack(*state.MutableRiftStones(), uid, count);
		break;
	case Reward_BindingStone:
		return AddBindingStone(hero, uid, count);
	default:
		break;
	}
}

void Gifts::AddDrop(Hero &hero, uint64_t stageUid, float quarters)
{
	const auto *stage = GameDataManager::GetData<AdventureStageInfoSpec>(stageUid);
	const auto *drop = stage ? GameDataManager::GetData<RewardDropInfoSpec>(stage->RewardUid()) : nullptr;
	if(!drop)
		return;
	AddExp(hero, std::llround(quarters * double(drop->RewardExp())));
	AddMoney(*hero.State.MutableCharacter(), Currency_Gold, std::llround(quarters * double(drop->RewardGold())));
	for(int i = 0; i < std::min(drop->RewardProbs().size(), drop->RewardItemUids().size()); ++i) {
		// Grant the expected count, and roll only for its fraction.
		const float expected = quarters * drop->RewardProbs()[i];
		for(int count = int(expected) + (_random.Prob() < expected - std::floor(expected)); count > 0; --count)
			AddReward(hero, drop->RewardItemUids()[i]);
	}
}

} // namespace Tavro::StandIn
