/*
 * Works out the stat lines and skills of a piece of equipment and their values at its level. Items
 * with general or fixed souls take their lines from the player's record, while items with souls
 * grown in the game take them from the soul tables. Both ways fill an EquipInfo and end in Finish,
 * which applies the formula that belongs to that source. Creating an item from a record first
 * looks up the item and its grade, then attaches the lines, and gives nothing if either step
 * fails. The soul readers address protobuf fields by number, so they depend on the numbering of
 * those messages.
 */
#include "GameLogic/Units/Equip.h"

#include "GameDataManager/Tables/GameDataManager.h"
#include "GameLogic/Definitions.h"
#include "GameLogic/Formulas.h"
#include "GameLogic/Log/Members.h"
#include "Utils/TavroCombatLog.h"
#include "Utils/TavroEnum.h"
#include "Utils/Trunc.h"

#include <cmath>

namespace Tavro {

namespace {

constexpr CombatErrorLog<CombatLogCategory::Equip> LogError{};

/// Converts the player's record to the combat protocol's form. Both list souls and stat lines in the same order.
SharedEquipInfo ToShared(const DBSchema::DBEquip &record)
{
	const auto &reflection = *record.GetReflection();
	const auto field = [&record](int number) { return record.GetDescriptor()->FindFieldByNumber(number); };
	SharedEquipInfo info;
	info.dbId = record.dbid();
	info.uid = record.uid();
	info.level = record.level();
	for(int i = 0; i < int(info.soulUids.size()); ++i)
		info.soulUids[i] = reflection.GetUInt64(record, field(DBSchema::DBEquip::kSoulUidMainFieldNumber + i));
	for(int i = 0; i < int(info.Stats.size()); ++i) {
		const int first = DBSchema::DBEquip::kMainStat1FieldNumber + 3 * i;
		info.Stats[i] = {reflection.GetString(record, field(first)), reflection.GetInt32(record, field(first + 1)),
		                 reflection.GetInt32(record, field(first + 2))};
	}
	return info;
}

/// Reads a line of a soul's record, which has three for each type of equipment: two that count when it is the item's main
/// soul, and one that counts when it is a sub soul.
StatStruct ReadSoulLine(const google::protobuf::Message &soul, uint64_t uid, GameData::EquipType type, int line,
                        float valueBonus = 0, float growthBonus = 0)
{
	// Other types have no block of fields, and the sum below would point at a field of something
	// else.
	if(type < GameData::ET_Weapon || type > GameData::ET_Boots)
		return {};
	const int first =
	    GameData::EquipDragonSoulSpec::kWeaponMainStat1TypeFieldNumber + 10 * (type - GameData::ET_Weapon) + 3 * line;
	const auto field = [&soul, first](int i) { return soul.GetDescriptor()->FindFieldByNumber(first + i); };
	// A bonus is a fraction to add, with the result cut to a whole number: 101 with 0.25 gives
	// 126. Without a bonus the integer is returned untouched, as a float could not hold large
	// values exactly.
	const auto number = [&](int i, float bonus) {
		const uint32_t value = soul.GetReflection()->GetUInt32(soul, field(i));
		return bonus ? TruncTo<uint32_t>(float(value) * (1 + bonus)) : value;
	};
	const int stat = soul.GetReflection()->GetEnumValue(soul, field(0));
	return {uid, StatOrNone(stat), number(1, valueBonus), number(2, growthBonus)};
}

void SetSkills(EquipInfo &info, const GameData::EquipDragonSoulSpec &soul, bool isSecondPair)
{
	info.MainSkillUid = isSecondPair ? soul.MainSkill2Uid() : soul.MainSkillUid();
	info.SubSkillUid = isSecondPair ? soul.SubSkill2Uid() : soul.SubSkillUid();
}

/// The factor of a class for a stat of its equipment.
float ClassFactor(GameData::StatType stat, GameData::ClassType classType)
{
	// An unknown class, or a stat without a factor of its own, counts as 1 and so leaves the value
	// as it is.
	const auto *spec = GameDataManager::GetData<GameData::CharacterInfoSpec>(UidOf("character.pc.", int(classType)));
	if(!spec)
		return 1;
	switch(stat) {
	case GameData::ST_MaxHP:
		return spec->StatHPFactor();
	case GameData::ST_AttackPower:
		return spec->StatAttackPowerFactor();
	case GameData::ST_Defence:
		return spec->StatDefenceFactor();
	case GameData::ST_Hit:
		return spec->StatHitFactor();
	case GameData::ST_Evasion:
		return spec->StatEvasionFactor();
	case GameData::ST_Crit:
		return spec->StatCritFactor();
	case GameData::ST_Resilience:
		return spec->StatResilienceFactor();
	default:
		return 1;
	}
}

/// Calculates the final values of all lines.
std::unique_ptr<EquipInfo> Finish(const EquipInfo &info, decltype(&Equip::CalcStatValue) calc, GameData::ClassType classType,
                                  uint32_t level)
{
	// Works on a copy, so the values of the caller's lines stay unset.
	auto done = std::make_unique<EquipInfo>(info);
	for(StatStruct &line : done->MainStats)
		line.StatFinal = calc(line, classType, level);
	for(StatStruct &line : done->SubStats)
		line.StatFinal = calc(line, classType, level);
	return done;
}

/// Lines that were rolled when the item was made.
std::unique_ptr<EquipInfo> LoadSoulsInternalNew(const GameData::EquipSpec &spec, const SharedEquipInfo &record)
{
	EquipInfo info;
	for(size_t i = 0; i < record.Stats.size(); ++i) {
		const bool isMain = i < info.MainStats.size();
		StatStruct &line = isMain ? info.MainStats[i] : info.SubStats[i - info.MainStats.size()];
		line = {record.soulUids[isMain ? 0 : i - 1],
		        StatOrNone(TavroEnum::ParseEnumPascal<GameData::StatType>(record.Stats[i].Stat)), uint32_t(record.Stats[i].Value),
		        uint32_t(record.Stats[i].PerLevel)};
	}
	// Only the main soul gives skills. If it is not in the table, the item has no skills but keeps
	// its lines.
	if(spec.EquipSoulType() == GameData::EquipSoulType_Soul)
		if(const auto *soul = GameDataManager::GetData<GameData::EquipDragonSoulSpec>(record.soulUids[0]))
			SetSkills(info, *soul, spec.EquipGrade() == GameData::EGT_LegendaryPlus);
	// Lines from a record need CalcStatValue2, which applies the class factor to the growth alone.
	return Finish(info, Equip::CalcStatValue2, spec.ClassType(), record.level);
}

/// Lines from the soul tables. The first uid is that of the main soul.
std::unique_ptr<EquipInfo> LoadSoulsInternal(const GameData::EquipSpec &spec, std::span<const uint64_t> soulUids, uint32_t level)
{
	if(spec.EquipSoulType() == GameData::EquipSoulType_None)
		return nullptr;
	const bool isPlus = spec.EquipGrade() == GameData::EGT_LegendaryPlus;
	EquipInfo info;
	// Soul 0 fills both main lines, and a later soul i fills sub line i - 1 from its third line.
	// There are four sub lines, so at most five souls may be passed.
	const auto set = [&](size_t i, const google::protobuf::Message &soul, uint64_t uid, const std::array<float, 2> &bonus = {}) {
		if(i) {
			info.SubStats[i - 1] = ReadSoulLine(soul, uid, spec.type(), 2, bonus[0], bonus[1]);
			return;
		}
		info.MainStats[0] = ReadSoulLine(soul, uid, spec.type(), 0, bonus[0], bonus[1]);
		info.MainStats[1] = ReadSoulLine(soul, uid, spec.type(), 1, bonus[0], bonus[1]);
	};
	for(size_t i = 0; i < soulUids.size(); ++i) {
		if(spec.EquipSoulType() == GameData::EquipSoulType_General) {
			// A soul that is not in the table leaves its lines empty, and the other souls are
			// still read.
			if(const auto *soul = GameDataManager::GetData<GameData::EquipMonsterSoulSpec>(soulUids[i]))
				set(i, *soul, soul->uid());
			else
				LogError("Invalid Monster Soul Uid {0}", soulUids[i]);
			continue;
		}
		const auto *soul = GameDataManager::GetData<GameData::EquipDragonSoulSpec>(soulUids[i]);
		if(!soul) {
			LogError("[Equip] Invalid Dragon Soul Uid {0}", soulUids[i]);
			continue;
		}
		if(spec.EquipSoulType() == GameData::EquipSoulType_Soul) {
			set(i, *soul, soul->uid());
			if(!i)
				SetSkills(info, *soul, false);
			continue;
		}
		// Souls grown in the game add to what the first of their kind gives.
		const auto *base = GameDataManager::GetData<GameData::EquipDragonSoulSpec>(soul->BaseUid());
		if(!base) {
			LogError("[Equip] Invalid Dragon Soul Uid {0}", soul->BaseUid());
			continue;
		}
		const CombatConfig &config = Definitions::Current()->Config();
		// A sub soul is read from its own record and gets a bonus only on a LegendaryPlus item.
		// The main soul takes its numbers from the base record, with a bonus at either grade, but
		// its lines carry the grown soul's uid and the skills are the grown soul's. With bonuses
		// of 0.25 and 0.5, a base value of 100 and growth of 10 become 125 and 15.
		if(i)
			set(i, *soul, soul->uid(), isPlus ? config.SynthesisPlus : std::array<float, 2>{});
		else {
			set(i, *base, soul->uid(), isPlus ? config.SynthesisPlus : config.Synthesis);
			SetSkills(info, *soul, isPlus);
		}
	}
	return Finish(info, Equip::CalcStatValue, spec.ClassType(), level);
}

} // namespace

bool EquipInfo::IsSame(const EquipInfo &other) const
{
	// Compares by position, so the same lines in another order differ. Soul uids, starting values
	// and skills are not compared.
	const auto isSame = [](const StatStruct &a, const StatStruct &b) { return a.IsSame(b); };
	return std::equal(MainStats.begin(), MainStats.end(), other.MainStats.begin(), isSame) &&
	       std::equal(SubStats.begin(), SubStats.end(), other.SubStats.begin(), isSame);
}

uint32_t Equip::Grade() const
{
	return uint32_t(Spec->EquipGrade());
}

std::shared_ptr<Equip> Equip::Create(uint64_t uid)
{
	const auto *spec = GameDataManager::GetData<GameData::EquipSpec>(uid);
	// The highest level comes from the grade's record, so an item whose grade is missing there
	// cannot be created.
	const auto *grade =
	    spec ? GameDataManager::GetData<GameData::EquipGradeSpec>(UidOf("equip_grade.", int(spec->EquipGrade()))) : nullptr;
	return grade ? std::make_shared<Equip>(Equip{{}, spec, 0, grade->MaxLevel(), {}}) : nullptr;
}

std::shared_ptr<Equip> Equip::Create(const DBSchema::DBEquip &record)
{
	return Create(ToShared(record));
}

std::shared_ptr<Equip> Equip::Create(const SharedEquipInfo &record)
{
	const std::shared_ptr<Equip> equip = Create(record.uid);
	// An item whose type has no souls gets no lines, so it can be created by uid but not from a
	// record.
	const auto info = equip ? LoadSouls(record) : nullptr;
	if(!info)
		return nullptr;
	equip->DbId = record.dbId;
	equip->Level = record.level;
	equip->Info = *info;
	return equip;
}

std::unique_ptr<EquipInfo> Equip::LoadSouls(const DBSchema::DBEquip &record)
{
	return LoadSouls(ToShared(record));
}

std::unique_ptr<EquipInfo> Equip::LoadSouls(const SharedEquipInfo &record)
{
	const auto *spec = GameDataManager::GetData<GameData::EquipSpec>(record.uid);
	if(!spec)
		return nullptr;
	switch(spec->EquipSoulType()) {
	case GameData::EquipSoulType_General:
	case GameData::EquipSoulType_Soul:
		return LoadSoulsInternalNew(*spec, record);
	case GameData::EquipSoulType_InGameSoul: {
		// The main soul is fixed by the item's table record and replaces whatever the player's
		// record names; only the sub souls come from the player. The array is copied because the
		// record is const.
		std::array<uint64_t, 5> soulUids = record.soulUids;
		soulUids[0] = spec->SoulUid();
		return LoadSoulsInternal(*spec, soulUids, record.level);
	}
	default:
		return nullptr;
	}
}

std::unique_ptr<EquipInfo> Equip::LoadSouls(uint64_t equipUid, uint32_t level)
{
	const auto *spec = GameDataManager::GetData<GameData::EquipSpec>(equipUid);
	// Only the main soul is known here, so the sub lines stay empty. The span may point at this
	// temporary array, which lives until the call returns.
	return spec ? LoadSoulsInternal(*spec, std::array{spec->SoulUid()}, level) : nullptr;
}

int64_t Equip::CalcStatValue(const StatStruct &line, GameData::ClassType classType, uint32_t level)
{
	// Level 1 has no growth yet, and level 0 is treated the same instead of wrapping below zero.
	const uint32_t steps = level ? level - 1 : 0;
	// Growth is a power that steepens with the level. For value 100, growth 2, level 11 and an
	// EquipFactors entry of 10, there are 10 steps, the exponent is 10 / 10 + 1 = 2, and 20
	// squared gives 400. A class factor of 1.5 then applies to the whole sum: 500 becomes 750.
	const double exponent = double(steps) / Definitions::Current()->Config().EquipFactors[StatOrNone(line.StatType)] + 1;
	const int64_t growth = TruncToInt64(std::pow(double(line.StatPerLevel * steps), exponent));
	return TruncToInt64(ClassFactor(line.StatType, classType) * float(line.StatValue + growth));
}

int64_t Equip::CalcStatValue2(const StatStruct &line, GameData::ClassType classType, uint32_t level)
{
	const uint32_t steps = level ? level - 1 : 0;
	// Linear growth, with the class factor on the growth only. Value 100, growth 2, level 11 and
	// factor 1.5 give 100 + 1.5 * 2 * 10 = 130.
	return TruncToInt64(float(line.StatValue) + ClassFactor(line.StatType, classType) * float(line.StatPerLevel) * float(steps));
}

bool Equip::IsBetterEquip(const DBSchema::DBEquip *current, const DBSchema::DBEquip *equip)
{
	// The grade decides first and the level only breaks a tie: grade 3 at level 1 beats grade 2 at
	// level 50. Equal items are not better, and neither is anything compared with an empty slot.
	return current && equip && std::pair(equip->grade(), equip->level()) > std::pair(current->grade(), current->level());
}

} // namespace Tavro
