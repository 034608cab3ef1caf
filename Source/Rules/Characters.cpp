#include "Rules/Characters.h"

#include "GameDataManager/Tables/GameDataManager.h"
#include "GameDataManager/Tables/TextDataManager.h"
#include "Rules/Growth.h"
#include "Utils/TavroLog.h"
#include "Utils/TavroTime.h"

namespace Tavro {

using namespace DBSchema;
using namespace GameData;
using namespace std::chrono_literals;

const std::string &GetWornId(const DBCharacter &character, EquipType slot)
{
	static const std::string none;
	switch(slot) {
	case ET_Weapon:
		return character.WeaponId();
	case ET_Armor:
		return character.ArmorId();
	case ET_Helmet:
		return character.HelmetId();
	case ET_Cloak:
		return character.CloakId();
	case ET_Gauntlet:
		return character.GauntletId();
	case ET_Boots:
		return character.BootsId();
	default:
		return none;
	}
}

bool IsWorn(const DBCharacter &character, std::string_view equipId)
{
	if(equipId.empty())
		return false;
	for(int slot = ET_Weapon; slot <= ET_Boots; ++slot)
		if(GetWornId(character, static_cast<EquipType>(slot)) == equipId)
			return true;
	return false;
}

const GameData::ArtModelInfoSpec *GetCharacterModel(uint64_t characterUid, int32_t grade)
{
	const auto *character = GameDataManager::GetData<GameData::CharacterInfoSpec>(characterUid);
	if(!character)
		return nullptr;
	const std::string key = TavroString::Format("{0}.{1}", character->GradePrefix(), grade);
	const auto *look = GameDataManager::GetData<GameData::CharacterGradeInfoSpec>(key);
	if(!look) {
		TavroLog::LogError("invalid grade info {0}", key);
		return nullptr;
	}
	const auto *model = GameDataManager::GetData<GameData::ArtModelInfoSpec>(look->ModelUid());
	if(!model)
		TavroLog::LogError("invalid model info {0}", look->ModelUid());
	return model;
}

bool IsAtMaxLevel(const DBCharacter &character)
{
	return character.Level() >= GameDataManager::GetConfigNumber("config.character.level.max", 200);
}

uint32_t GetBaseStat(const DBCharacter &character, StatType stat)
{
	const auto *spec = GameDataManager::GetData<CharacterInfoSpec>(character.Uid());
	const std::string key = TavroString::Format(
	    "character_level.{0}.level.{1}", TavroString::GetClassKeyword(spec ? spec->ClassType() : CT_None), character.Level());
	const auto *level = GameDataManager::GetData<LevelInfoSpec>(Key(key));
	if(!level) {
		TavroLog::LogError("Invalid level info " + key);
		return 0;
	}
	const uint32_t talents = uint32_t(GetTalentPoints(character, stat)) * GetTalentStat(stat);
	switch(stat) {
	case ST_MaxHP:
		return level->MaxHP() + talents;
	case ST_AttackSpeed:
		return level->AttackSpeed();
	case ST_AttackPower:
		return level->AttackPower() + talents;
	case ST_Defence:
		return level->Defence() + talents;
	case ST_Hit:
		return level->Hit() + talents;
	case ST_Evasion:
		return level->Evasion() + talents;
	case ST_Crit:
		return level->Crit() + talents;
	case ST_Resilience:
		return level->Resilience() + talents;
	case ST_CritDmg:
		return talents;
	default:
		return 0;
	}
}

int GetTalentPoints(const DBCharacter &character, StatType stat)
{
	if(stat < ST_MaxHP || stat > ST_CritDmg)
		return 0;
	// The counters stand in the order of the stats.
	const int number = DBCharacter::kSTMaxHPFieldNumber + int{stat} - ST_MaxHP;
	return character.GetReflection()->GetInt32(character, character.GetDescriptor()->FindFieldByNumber(number));
}

int GetSpentTalentPoints(const DBCharacter &character)
{
	int sum = 0;
	for(int stat = ST_MaxHP; stat <= ST_CritDmg; ++stat)
		sum += stat == ST_AttackSpeed ? 0 : GetTalentPoints(character, static_cast<StatType>(stat));
	return sum;
}

TalentResetPrice GetTalentResetPrice(std::string_view kind, int resetCount)
{
	const std::string prefix = "config.character.talent." + std::string(kind);
	if(resetCount < GameDataManager::GetConfigNumber(prefix + ".free_count", 0))
		return {.IsFree = true};
	const PriceList *price = GetConfigPrice(prefix + ".reset");
	if(!price)
		TavroLog::LogError("Fail to get {0}.reset", prefix);
	return {.Price = price};
}

uint32_t GetCraftCount(const DBCharacter &character, EquipGradeType grade)
{
	for(const CraftingWeeklyCount &count : character.CraftingWeeklyCounts())
		if(count.Grade() == grade)
			return count.Index();
	return 0;
}

Presence GetPresence(bool isActive, uint64_t activeTimestamp)
{
	if(!isActive || !activeTimestamp)
		return {TextDataManager::GetText("lang.party.status.user.disabled")};
	const std::chrono::milliseconds away(ElapsedMs(TavroTime::UtcNowULong(), activeTimestamp));
	if(away < 5min)
		return {TextDataManager::GetText("lang.party.status.user.online"), true};
	if(away < 1h)
		return {TextDataManager::GetText("lang.party.status.user.justnow")};
	if(away < 24h)
		return {TavroString::Format(TextDataManager::GetText("lang.mail.receive.time.hr"), away / 1h)};
	return {TavroString::Format(TextDataManager::GetText("lang.mail.receive.time.day"), away / 24h)};
}

bool IsFirstTime(const DBCharacter &character, std::string_view action)
{
	const auto &done = character.FirstActions();
	return std::find(done.begin(), done.end(), action) == done.end();
}

} // namespace Tavro
