/*
 * Answers questions about a unit from its id by joining three sources: the snapshot in the running
 * fight, the player's party records and the static data tables. Lookups start at GetUnit or
 * GetPartyMember, then use the unit's uid to find its table row. Where both know a unit, name,
 * level and model prefer the party record, while hit points prefer the fight. Nothing is cached
 * here between calls.
 */
#include "UnitReference.h"

#include "Client/Game/Combat/UnitModelView.h"
#include "Client/Game/Dungeon/DungeonManager.h"
#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/UI/Arena/ArenaPartyView.h"
#include "Client/UI/Combat/UnitHpView.h"
#include "Client/UI/Widgets/Text/TavroLangHelper.h"
#include "GameDataManager/Tables/GameDataManager.h"
#include "Rules/Characters.h"
#include "Utils/TavroLog.h"

#include <protocol.pb.h>

#include <algorithm>
#include <numeric>

using namespace Tavro::GameData;

namespace Tavro {

// A uid of 0 stands for no row and gives null without a lookup, so callers must check the result.
template <class T> static const T *Spec(uint64_t uid)
{
	return uid ? GameDataManager::GetData<T>(uid) : nullptr;
}

const SharedUnit *UnitReference::GetUnit(const ObjectId &unitId)
{
	return unitId ? DungeonManager::Instance().GetSharedUnit(unitId) : nullptr;
}

std::string UnitReference::GetDbId(const ObjectId &unitId)
{
	const SharedUnit *unit = GetUnit(unitId);
	return unit ? unit->dbId : "";
}

// A unit in the fight is matched by its dbId. An id that yields no dbId is tried as a character's
// id itself, but only when its class is Foreign; this is how a member outside the fight is found.
Record<DBCharacter> UnitReference::GetPartyMember(const ObjectId &unitId)
{
	const Ref<UserManager> user = UserManager::Instance();
	if(!unitId || !user)
		return nullptr;
	const std::string dbId = GetDbId(unitId);
	// Ids of the fight's own objects are nobody's character.
	if(!dbId.empty())
		return user->GetPartyCharacter(dbId);
	return unitId.Class() == ObjectClass::Foreign ? user->GetPartyCharacter(unitId.Text()) : nullptr;
}

// A party member who is not in the fight counts as not alive.
bool UnitReference::IsAlive(const ObjectId &unitId)
{
	const SharedUnit *unit = GetUnit(unitId);
	return unit && unit->IsLive();
}

/// The arena's opponents are characters that stand where monsters do.
static const SharedCharacterArena *AsOpponent(const SharedUnit *unit)
{
	return dynamic_cast<const SharedCharacterArena *>(unit);
}

// Tries the most specific name first: the member's nickname, the nickname of the arena target with
// the same dbId, the class name of other characters, and last the monster's name from its table
// row.
std::string UnitReference::GetUnitName(const ObjectId &unitId)
{
	if(const auto member = GetPartyMember(unitId))
		return member->Nickname();
	const SharedUnit *unit = GetUnit(unitId);
	if(!unit)
		return {};
	const DBCharacter *opponent = UserManager::Instance()->MyArenaTargetCharacter();
	if(opponent && opponent->Dbid() == unit->dbId)
		return opponent->Nickname();
	if(dynamic_cast<const SharedCharacter *>(unit) || AsOpponent(unit))
		return TavroLangHelper::GetClassName(GetClassType(unit->uid));
	if(dynamic_cast<const SharedMonster *>(unit)) {
		const auto *spec = Spec<MonsterInfoSpec>(unit->uid);
		return spec ? spec->Name() : "";
	}
	TavroLog::LogError("Can't get a UnitName " + unitId.Text());
	return {};
}

uint32_t UnitReference::GetUnitLevel(const ObjectId &unitId)
{
	if(const auto member = GetPartyMember(unitId))
		return uint32_t(member->Level());
	const SharedUnit *unit = GetUnit(unitId);
	return unit ? unit->Level : 0;
}

// Characters choose a model by uid and grade, monsters by uid alone. An arena opponent must be
// tested before SharedMonster, because it passes both casts but its uid belongs to the character
// data. `wanted` serves only the log message.
static const ArtModelInfoSpec *ModelOf(const ObjectId &unitId, const char *wanted)
{
	if(const auto member = UnitReference::GetPartyMember(unitId))
		return UnitReference::GetCharacterModelSpec(member->Uid(), uint32_t(member->Grade()));
	const SharedUnit *unit = UnitReference::GetUnit(unitId);
	if(!unit)
		return nullptr;
	if(const auto *character = dynamic_cast<const SharedCharacter *>(unit))
		return UnitReference::GetCharacterModelSpec(unit->uid, uint32_t(character->Grade));
	if(const auto *opponent = AsOpponent(unit))
		return UnitReference::GetCharacterModelSpec(unit->uid, uint32_t(opponent->Grade));
	if(dynamic_cast<const SharedMonster *>(unit))
		return UnitReference::GetMonsterModelSpec(unit->uid);
	TavroLog::LogError(std::string("Can't get a ") + wanted + " " + unitId.Text());
	return nullptr;
}

static std::string ModelName(const ArtModelInfoSpec *spec)
{
	return spec ? spec->ModelName() : "";
}
static std::string PortraitName(const ArtModelInfoSpec *spec)
{
	return spec ? spec->PortraitName() : "";
}

std::string UnitReference::GetUnitModel(const ObjectId &unitId)
{
	return ModelName(ModelOf(unitId, "modelName"));
}
std::string UnitReference::GetUnitPortrait(const ObjectId &unitId)
{
	return PortraitName(ModelOf(unitId, "PortraitName"));
}

const ArtModelInfoSpec *UnitReference::GetCharacterModelSpec(uint64_t uid, uint32_t grade)
{
	return GetCharacterModel(uid, int32_t(grade));
}

std::string UnitReference::GetCharacterModelName(uint64_t uid, uint32_t grade)
{
	return ModelName(GetCharacterModelSpec(uid, grade));
}
std::string UnitReference::GetCharacterPortraitName(uint64_t uid, uint32_t grade)
{
	return PortraitName(GetCharacterModelSpec(uid, grade));
}
// The empty check keeps a missing model from turning into the bare prefix, which would look like a
// real key.
std::string UnitReference::GetCharacterLobbyModelName(uint64_t uid, uint32_t grade)
{
	const std::string name = GetCharacterModelName(uid, grade);
	return name.empty() ? "" : "lobby." + name;
}

// Takes two lookups, as the monster's row holds only the uid of its model's row. If either is
// missing, the result is null.
const ArtModelInfoSpec *UnitReference::GetMonsterModelSpec(uint64_t uid)
{
	const auto *monster = Spec<MonsterInfoSpec>(uid);
	return monster ? Spec<ArtModelInfoSpec>(monster->ModelUid()) : nullptr;
}

std::string UnitReference::GetMonsterModelName(uint64_t uid)
{
	return ModelName(GetMonsterModelSpec(uid));
}
std::string UnitReference::GetMonsterPortraitName(uint64_t uid)
{
	return PortraitName(GetMonsterModelSpec(uid));
}

float UnitReference::GetUnitAttackRange(const ObjectId &unitId)
{
	const auto *character = dynamic_cast<const SharedCharacter *>(GetUnit(unitId));
	if(const auto *spec = character ? Spec<CharacterInfoSpec>(character->uid) : nullptr)
		return spec->AttackRange();
	const auto *monster = dynamic_cast<const SharedMonster *>(GetUnit(unitId));
	// An opponent is kept out of this lookup because its uid is a character's, so it ends at the
	// default of 1.
	const auto *spec = monster && !AsOpponent(monster) ? Spec<MonsterInfoSpec>(monster->uid) : nullptr;
	return spec ? spec->AttackRange() : 1;
}

int64_t UnitReference::GetCurHp(const ObjectId &unitId)
{
	if(const SharedUnit *unit = GetUnit(unitId))
		return unit->CurHP;
	// A member outside the fight counts as unhurt, so its maximum serves as the current value.
	const auto member = GetPartyMember(unitId);
	return member ? int64_t(member->STMaxHP()) : -1;
}

// The fallback works because, without a unit, GetCurHp gives the member's maximum: an STMaxHP of
// 500 gives 500 from both methods. An unknown id gives -1.
int64_t UnitReference::GetMaxHp(const ObjectId &unitId)
{
	const SharedUnit *unit = GetUnit(unitId);
	return unit ? unit->MaxHP : GetCurHp(unitId);
}

// Mana and barrier come from the fight alone, so a party member outside it gives -1, unlike with
// hit points.
int64_t UnitReference::GetCurMana(const ObjectId &unitId)
{
	const SharedUnit *unit = GetUnit(unitId);
	return unit ? unit->CurMana : -1;
}
int64_t UnitReference::GetMaxMana(const ObjectId &unitId)
{
	const SharedUnit *unit = GetUnit(unitId);
	return unit ? unit->MaxMana : -1;
}
int64_t UnitReference::GetBarrier(const ObjectId &unitId)
{
	const SharedUnit *unit = GetUnit(unitId);
	return unit ? unit->CurBarrier : -1;
}

bool UnitReference::IsCharacter(const ObjectId &unitId)
{
	return GetPartyMember(unitId) || dynamic_cast<const SharedCharacter *>(GetUnit(unitId));
}

// True also proves that GetUnit is not null; IsBossMonster and GetAttributeType rely on this when
// they read the uid.
bool UnitReference::IsMonster(const ObjectId &unitId)
{
	return !GetPartyMember(unitId) && dynamic_cast<const SharedMonster *>(GetUnit(unitId));
}

bool UnitReference::IsBossMonster(const ObjectId &unitId)
{
	const auto *spec = IsMonster(unitId) ? Spec<MonsterInfoSpec>(GetUnit(unitId)->uid) : nullptr;
	return spec && spec->MonsterGrade() == "boss";
}

int UnitReference::GetAttributeType(uint64_t uid, int &subAttributeType)
{
	subAttributeType = 0;
	const auto *spec = Spec<MonsterInfoSpec>(uid);
	if(!spec)
		return 0;
	// The result is a place in this array plus one, so its order must match the numbering of the
	// elements.
	const std::array values{spec->FireValue(),      spec->IceValue(),  spec->EarthValue(),
	                        spec->LightningValue(), spec->HolyValue(), spec->ShadowValue()};
	if(std::accumulate(values.begin(), values.end(), 0) < 1)
		return 0;
	auto sorted = values;
	std::ranges::sort(sorted, std::greater());
	// The second value is searched from the back and the strongest from the front, so a tie still
	// gives two different elements. Ice 3 and lightning 3 give 2 as the result and 4 as the sub
	// type. If the other values are all 0, the sub type stays 0.
	if(sorted[1] >= 1)
		subAttributeType = int(values.rend() - std::ranges::find(values.rbegin(), values.rend(), sorted[1]));
	return int(std::ranges::find(values, sorted[0]) - values.begin()) + 1;
}

int UnitReference::GetAttributeType(const ObjectId &unitId, int &subAttributeType)
{
	// Cleared here too, because the other overload is not reached for a unit that is no monster.
	subAttributeType = 0;
	return IsMonster(unitId) ? GetAttributeType(GetUnit(unitId)->uid, subAttributeType) : 0;
}

ClassType UnitReference::GetClassType(uint64_t uid)
{
	const auto *spec = Spec<CharacterInfoSpec>(uid);
	return spec ? spec->ClassType() : CT_None;
}

// Reads the fight only, so a member outside it gives CT_None. So does an arena opponent, as it
// counts as a monster.
ClassType UnitReference::GetClassType(const ObjectId &unitId)
{
	const SharedUnit *unit = GetUnit(unitId);
	return unit && !IsMonster(unitId) ? GetClassType(unit->uid) : CT_None;
}

const SharedSkill *UnitReference::GetUnitSkill(const ObjectId &unitId, const ObjectId &skillId)
{
	return DungeonManager::Instance().GetSharedSkill(unitId, skillId);
}

// `type` must be the one under which `View` is registered. An absent entry, or one of another
// class, gives null.
template <class View> static Ref<View> FindView(UnitReferenceType type, const ObjectId &unitId)
{
	return dynamic_cast<View *>(UnitReferenceManager::Instance().GetUnitReferenceComponent(type, unitId).Get());
}

Ref<UnitModelView> UnitReference::GetUnitModelView(const ObjectId &unitId)
{
	return FindView<UnitModelView>(UnitReferenceType::UnitModelView, unitId);
}
Ref<UnitHpView> UnitReference::GetUnitHpView(const ObjectId &unitId)
{
	return FindView<UnitHpView>(UnitReferenceType::UnitHpView, unitId);
}
Ref<ArenaUnitView> UnitReference::GetArenaUnitView(const ObjectId &unitId)
{
	return FindView<ArenaUnitView>(UnitReferenceType::ArenaUnitView, unitId);
}

} // namespace Tavro
