#include "Client/Game/User/Loadouts/CombatSettingManager.h"
#include "Client/Game/User/UserManager/UserManager.h"
#include "GameDataManager/Tables/GameDataManager.h"
#include "Rules/Growth.h"
#include "Rules/Possessions.h"
#include "TavroSkillHelper.h"

#include <algorithm>

using namespace Tavro::GameData;

namespace Tavro {

using Helper = TavroSkillHelper;

static std::shared_ptr<Managers::PartyMemberInfo> Own()
{
	return CombatSettingManager::Instance().MyPartyMemberInfo();
}

// ---- Composition

const SkillGradeSpec *Helper::GetSkillGradeSpec(const DBSkill *dbSkill)
{
	return dbSkill ? GameDataManager::GetData<SkillGradeSpec>(UidOf("skill_grade.", GetGrade(dbSkill))) : nullptr;
}

SkillComposeType Helper::GetSkillComposeType(const DBSkill *dbSkill)
{
	const auto *grade = GetSkillGradeSpec(dbSkill);
	return grade ? grade->ComposeType() : SCT_None;
}

bool Helper::IsTopBaseUidSkill(const DBSkill *dbSkill)
{
	const auto own = Own();
	const auto top = dbSkill && own ? own->GetSkillMapSkill(dbSkill->BaseUid()) : nullptr;
	return top && top->Dbid() == dbSkill->Dbid();
}

/// The skills that were never enhanced and could be materials for this one; it may be among them itself.
static std::vector<const DBSkill *> GetFreshPeers(const DBSkill &skill, SkillComposeType type)
{
	std::vector<const DBSkill *> peers;
	const auto take = [&](const RecordList<DBSkill> &copies) {
		for(const auto &copy : copies)
			if(copy->Level() <= 1)
				peers.push_back(copy.get());
	};
	const auto own = Own();
	if(own && type == SCT_SameAttribute)
		for(const auto &[baseUid, copies] : own->GetAttributeGradeMap(Helper::GetAttribute(&skill), Helper::GetGrade(&skill)))
			take(copies);
	else if(const auto *copies = own && type == SCT_SameSkill ? own->GetUidMapSkills(skill.Uid()) : nullptr)
		take(*copies);
	return peers;
}

static bool IsSpare(const DBSkill &peer, const DBSkill &target)
{
	return peer.Dbid() != target.Dbid() && !Helper::IsTopBaseUidSkill(&peer);
}

bool Helper::HasEnoughComposeMaterials(const DBSkill *dbSkill, bool useChromaticScroll)
{
	const auto *grade = GetSkillGradeSpec(dbSkill);
	if(!grade || !Own())
		return false;
	const auto peers = GetFreshPeers(*dbSkill, grade->ComposeType());
	if(grade->ComposeType() != SCT_SameSkill)
		return std::ranges::count_if(peers, [=](const DBSkill *peer) { return IsSpare(*peer, *dbSkill); }) >
		       grade->ComposeCount();
	const uint64_t scroll = useChromaticScroll ? GetChromaticScrollUid(EquipGradeType(GetGrade(dbSkill))) : 0;
	return peers.size() > grade->ComposeCount() ||
	       (scroll && UserManager::Instance()->GetItemCount(scroll) > grade->ComposeCount());
}

bool Helper::CanComposeNow(const DBSkill *dbSkill, bool useChromaticScroll)
{
	return !IsMaxGrade(dbSkill) && HasEnoughComposeMaterials(dbSkill, useChromaticScroll);
}

std::optional<std::vector<std::string>> Helper::GetComposeMaterials(const DBSkill *dbSkill,
                                                                    const std::set<std::string> &reservedSkills)
{
	const auto *grade = GetSkillGradeSpec(dbSkill);
	if(!grade || IsMaxGrade(dbSkill) || !Own())
		return {};
	std::vector<std::string> ids;
	for(const DBSkill *peer : GetFreshPeers(*dbSkill, grade->ComposeType()))
		if(ids.size() < grade->ComposeCount() && !reservedSkills.contains(peer->Dbid()) && IsSpare(*peer, *dbSkill))
			ids.push_back(peer->Dbid());
	if(ids.size() < grade->ComposeCount())
		return {};
	return ids;
}

// ---- Succession

Record<DBSkill> Helper::GetSuccessionMaterial(const DBSkill *skill)
{
	const auto own = Own();
	const auto *family = skill && skill->Level() <= 1 && own ? own->GetBaseUidMapSkills(skill->BaseUid()) : nullptr;
	if(!family)
		return {};
	Record<DBSkill> best;
	for(const auto &copy : *family)
		if(copy->Level() > (best ? best->Level() : skill->Level()) && GetGrade(copy.get()) < GetGrade(skill))
			best = copy;
	return best;
}

bool Helper::IsSuccessionAvailable(std::string_view skillId)
{
	return bool(GetSuccessionMaterial(CombatSettingManager::Instance().GetSkill(skillId).get()));
}

// ---- Sort orders

/// Ascending; false before true.
static int Compare(const auto &x, const auto &y)
{
	const auto order = x <=> y;
	return (order > 0) - (order < 0);
}

static std::pair<uint64_t, std::string_view> BaseKeys(const auto &record)
{
	return {record.BaseUid(), record.Dbid()};
}

int Helper::CompareSkillEquipped(const DBSkill &x, const DBSkill &y)
{
	return Compare(!IsEquipped(&x), !IsEquipped(&y));
}

int Helper::CompareSkillCanComposeNow(const DBSkill &x, const DBSkill &y)
{
	return Compare(!CanComposeNow(&x, true), !CanComposeNow(&y, true));
}

int Helper::CompareSkillNoMaxLevel(const DBSkill &x, const DBSkill &y)
{
	return Compare(IsMaxLevel(&x), IsMaxLevel(&y));
}

int Helper::CompareSkillNoMaxGrade(const DBSkill &x, const DBSkill &y)
{
	return Compare(IsMaxGrade(&x), IsMaxGrade(&y));
}

int Helper::CompareSkillLevelAsc(const DBSkill &x, const DBSkill &y)
{
	return Compare(x.Level(), y.Level());
}

int Helper::CompareSkillGradeAsc(const DBSkill &x, const DBSkill &y)
{
	return Compare(x.Grade(), y.Grade());
}

int Helper::CompareSkillAttributeAsc(const DBSkill &x, const DBSkill &y)
{
	return CompareSkillAttributeAsc(GetSkillInfo(&x), GetSkillInfo(&y));
}

int Helper::CompareSkillAttributeAsc(const SkillInfoSpec *x, const SkillInfoSpec *y)
{
	return x && y ? Compare(x->SkillAttribute(), y->SkillAttribute()) : Compare(!x, !y);
}

int Helper::CompareRelicGradeDesc(const DBRelic &x, const DBRelic &y)
{
	return Compare(y.Grade(), x.Grade());
}

int Helper::CompareSkillBase(const DBSkill &x, const DBSkill &y)
{
	return Compare(BaseKeys(x), BaseKeys(y));
}

int Helper::CompareRelicBase(const DBRelic &x, const DBRelic &y)
{
	return Compare(BaseKeys(x), BaseKeys(y));
}

/// The first step that tells the two apart decides.
template <class T>
static int CompareBy(const T &x, const T &y, std::type_identity_t<std::initializer_list<int (*)(const T &, const T &)>> steps)
{
	for(const auto step : steps)
		if(const int order = step(x, y))
			return order;
	return 0;
}

int Helper::SortingRuleSkillEnhance(const DBSkill &x, const DBSkill &y)
{
	return CompareBy(x, y,
	                 {CompareSkillEquipped, CompareSkillNoMaxLevel, CompareSkillLevelDesc, CompareSkillGradeDesc,
	                  CompareSkillAttributeAsc, CompareSkillBase});
}

static int CompareEquallyComposable(const DBSkill &x, const DBSkill &y)
{
	return CompareBy(x, y,
	                 {Helper::CompareSkillEquipped, Helper::CompareSkillNoMaxGrade, Helper::CompareSkillLevelDesc,
	                  Helper::CompareSkillGradeDesc, Helper::CompareSkillAttributeAsc, Helper::CompareSkillBase});
}

int Helper::SortingRuleSkillCompose(const DBSkill &x, const DBSkill &y)
{
	return CompareBy(x, y, {CompareSkillCanComposeNow, CompareEquallyComposable});
}

int Helper::SortingRuleSkillChange(const DBSkill &x, const DBSkill &y)
{
	return CompareBy(x, y, {CompareSkillGradeDesc, CompareSkillLevelDesc, CompareSkillBase});
}

int Helper::SortingRuleSkillSuccession(const DBSkill &x, const DBSkill &y)
{
	return CompareBy(x, y, {CompareSkillGradeDesc, CompareSkillAttributeAsc, CompareSkillBase});
}

int Helper::SortingRuleRelicChange(const DBRelic &x, const DBRelic &y)
{
	return ComesBefore(y, x) - ComesBefore(x, y);
}

RecordList<DBSkill> Helper::GetOwnSkills(SortingRule rule)
{
	RecordList<DBSkill> skills;
	if(const auto own = Own())
		for(const auto &[id, skill] : own->Skills)
			skills.push_back(skill);
	// `CanComposeNow` walks the player's skills, so it is asked once for each skill, not for each comparison.
	const bool isForComposing = rule == SortingRuleSkillCompose;
	const SortingRule order = isForComposing ? CompareEquallyComposable : rule;
	std::ranges::sort(skills, [=](const auto &x, const auto &y) { return order(*x, *y) < 0; });
	if(isForComposing)
		std::stable_partition(skills.begin(), skills.end(), [](const auto &skill) { return CanComposeNow(skill.get(), true); });
	return skills;
}

} // namespace Tavro
