#include "Rules/Growth.h"

#include "Utils/Find.h"

#include <algorithm>

namespace Tavro {

using namespace GameData;

namespace {

int64_t ExpAt(uint32_t level)
{
	// All classes use the warrior's experience table.
	const auto *spec = GameDataManager::GetData<LevelInfoSpec>(UidOf("character_level.warrior.level.", level));
	return spec ? spec->Exp() : 0;
}

template <class T> const T *GetTalentOffer(std::string_view prefix, ClassType type, uint32_t spentPoints)
{
	return GameDataManager::GetData<T>(UidOf(prefix, TavroString::GetClassKeyword(type), ".", spentPoints % 10 + 1));
}

template <class L, class C> void AddMaterials(std::vector<Material> &sum, const L &uids, const C &counts)
{
	for(int i = 0; i < std::min(uids.size(), counts.size()); ++i) {
		const auto same = std::find_if(sum.begin(), sum.end(), [&](const Material &material) { return material.Uid == uids[i]; });
		if(same == sum.end())
			sum.push_back({uids[i], counts[i]});
		else
			same->Count += counts[i];
	}
}

} // namespace

int64_t GetExpBefore(uint32_t level)
{
	return level ? ExpAt(level - 1) : 0;
}

float GetExpProgress(uint32_t level, int64_t exp)
{
	const int64_t begin = GetExpBefore(level), end = ExpAt(level);
	return end > begin ? std::clamp(static_cast<float>(exp - begin) / static_cast<float>(end - begin), 0.f, 1.f) : 0;
}

const CharacterGradeInfoSpec *GetCharacterGrade(ClassType type, uint32_t grade)
{
	return GameDataManager::GetData<CharacterGradeInfoSpec>(
	    UidOf("character_grade.", TavroString::GetClassKeyword(type), ".", grade));
}

const CommonTalentInfoSpec *GetCommonTalentOffer(ClassType type, uint32_t spentPoints)
{
	return GetTalentOffer<CommonTalentInfoSpec>("common_talent.", type, spentPoints);
}

const ExpertTalentInfoSpec *GetExpertTalentOffer(ClassType type, uint32_t spentPoints)
{
	return GetTalentOffer<ExpertTalentInfoSpec>("expert_talent.", type, spentPoints);
}

uint32_t GetTalentStat(StatType type)
{
	for(const auto *talent : GameDataManager::GetDataList<CommonTalentStatInfoSpec>())
		if(talent->StatType() == type)
			return talent->StatValue();
	return 0;
}

const EquipEnhanceSpec *GetEquipEnhancement(uint32_t grade, uint32_t level)
{
	const auto *gradeSpec = GameDataManager::GetData<EquipGradeSpec>(UidOf("equip_grade.", grade));
	if(gradeSpec && level >= gradeSpec->MaxLevel())
		return nullptr;
	const auto *step = GameDataManager::GetData<EquipEnhanceSpec>(UidOf("equip_enhance.grade", grade, ".", level));
	const bool hasMaterial = step && !step->MaterialUids().empty() && !step->MaterialCounts().empty();
	return step && (hasMaterial || step->EnhanceMithrilCount()) ? step : nullptr;
}

std::optional<Decomposition> GetDecomposition(uint32_t grade, uint32_t level)
{
	const auto *step = GameDataManager::GetData<EquipEnhanceSpec>(UidOf("equip_enhance.grade", grade, ".", level));
	const auto *gradeSpec = GameDataManager::GetData<EquipGradeSpec>(UidOf("equip_grade.", grade));
	if(!step || !gradeSpec || step->MaterialUids().empty() || step->FuseMaterialCounts().empty())
		return std::nullopt;
	const uint64_t count = uint64_t{step->FuseMaterialCounts()[0]} + At(gradeSpec->FuseMaterialCounts(), 0);
	const uint64_t mithril = uint64_t{step->FuseMithrilCount()} + gradeSpec->FuseMithrilCount();
	return Decomposition{{step->MaterialUids()[0], count}, mithril, &step->ConsumeValue()};
}

const EquipSpec *GetNextEquip(const EquipSpec &equip)
{
	if(equip.EquipSoulType() == EquipSoulType_Soul)
		return nullptr;
	for(const auto *other : GameDataManager::GetDataList<EquipSpec>())
		if(other->BaseUid() == equip.BaseUid() && other->EquipGrade() == equip.EquipGrade() + 1 &&
		   other->EquipSoulType() != EquipSoulType_Soul)
			return other;
	return nullptr;
}

const EquipCraftingSpec *GetCrafting(uint32_t grade, uint32_t doneThisWeek)
{
	const EquipCraftingSpec *next = nullptr, *last = nullptr;
	for(const auto *crafting : GameDataManager::GetDataList<EquipCraftingSpec>()) {
		if(static_cast<uint32_t>(crafting->EquipGrade()) != grade)
			continue;
		// Of two rows with one number the later counts.
		if(crafting->Index() == doneThisWeek + uint64_t{1})
			next = crafting;
		if(!last || crafting->Index() >= last->Index())
			last = crafting;
	}
	return next ? next : last;
}

std::vector<Material> GetSkillMaterials(SkillAttributeType attribute, uint32_t fromLevel, uint32_t toLevel)
{
	std::vector<Material> sum;
	for(uint32_t level = fromLevel; level < toLevel; ++level) {
		const auto *step = GameDataManager::GetData<SkillEnhanceSpec>(UidOf("skill_enhance.", level));
		if(!step)
			continue;
		AddMaterials(sum, step->MaterialUids(), step->MaterialCounts());
		switch(attribute) {
		case SAT_Fire:
			AddMaterials(sum, step->FireMaterialUids(), step->FireMaterialCounts());
			break;
		case SAT_Ice:
			AddMaterials(sum, step->IceMaterialUids(), step->IceMaterialCounts());
			break;
		case SAT_Earth:
			AddMaterials(sum, step->EarthMaterialUids(), step->EarthMaterialCounts());
			break;
		case SAT_Lightning:
			AddMaterials(sum, step->LightningMaterialUids(), step->LightningMaterialCounts());
			break;
		case SAT_Holy:
			AddMaterials(sum, step->HolyMaterialUids(), step->HolyMaterialCounts());
			break;
		case SAT_Shadow:
			AddMaterials(sum, step->ShadowMaterialUids(), step->ShadowMaterialCounts());
			break;
		default:
			break;
		}
	}
	return sum;
}

uint64_t GetChromaticScrollUid(EquipGradeType grade)
{
	switch(grade) {
	case EGT_Uncommon:
		return "item.scroll.chromatic.uncommon"_uid;
	case EGT_Rare:
		return "item.scroll.chromatic.rare"_uid;
	case EGT_Epic:
		return "item.scroll.chromatic.epic"_uid;
	case EGT_Legendary:
		return "item.scroll.chromatic.legendary"_uid;
	case EGT_Transcendence:
		return "item.scroll.chromatic.transcendence"_uid;
	case EGT_Mythology:
		return "item.scroll.chromatic.mythology"_uid;
	default:
		return 0;
	}
}

uint32_t GetPromotionCount(const RelicInfoSpec &relic)
{
	const auto *grade = GameDataManager::GetData<RelicGradeInfoSpec>(UidOf("relic_grade.", int{relic.RelicGrade()}));
	const int birth = relic.BirthGrade();
	if(!grade || birth < EGT_Uncommon || birth > EGT_MythologyPlus)
		return 0;
	return birth <= EGT_UncommonPlus ? grade->UncommonPromote()
	       : birth <= EGT_RarePlus   ? grade->RarePromote()
	       : birth <= EGT_EpicPlus   ? grade->EpicPromote()
	                                 : grade->LegendaryPromote();
}

std::optional<uint32_t> GetBindingStoneCount(const BindingStoneInfoSpec &stone, uint32_t level)
{
	const auto *step = GameDataManager::GetData<BindingStoneLevelInfoSpec>(UidOf("binding_stone.level.", level));
	if(!step || static_cast<int64_t>(level) >= GameDataManager::GetConfigNumber("config.binding_stone.level.max", 99))
		return std::nullopt;
	switch(stone.Grade()) {
	case BindingStoneGrade_Uncommon:
		return step->CountUncommon();
	case BindingStoneGrade_Rare:
		return step->CountRare();
	case BindingStoneGrade_Epic:
		return step->CountEpic();
	case BindingStoneGrade_Legendary:
		return step->CountLegendary();
	case BindingStoneGrade_Transcendence:
		return step->CountTranscendence();
	case BindingStoneGrade_Mythology:
		return step->CountMythology();
	default:
		return step->CountNormal();
	}
}

const BindingStoneGradeInfoSpec *GetBindingStoneGrade(uint32_t grade)
{
	return GameDataManager::GetData<BindingStoneGradeInfoSpec>(UidOf("binding_stone.grade.", grade));
}

} // namespace Tavro
