#include "Client/Game/User/Loadouts/CombatSettingManager.h"
#include "Client/Game/User/UserManager.h"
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

// ---- Joining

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

/// The skills that were never raised and are of the kind that this one is joined with; it may be among them itself.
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
	const uint64_t scroll = useChromaticScroll ? GetChromaticScroll(EquipGradeType(GetGrade(dbSkill))) : 0;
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

// ---- Handing a level on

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

// ---- Orders. Each is a row of keys, of which the first that differs decides; the lower one comes first.

static std::tuple<uint64_t, std::string_view> BaseKeys(const auto &record)
{
	return {record.BaseUid(), record.Dbid()};
}

static int64_t Descending(uint32_t number)
{
	return -int64_t(number);
}

/// Last when the data doesn't know it.
static int AttributeKey(const DBSkill &skill)
{
	const auto *info = Helper::GetSkillInfo(&skill);
	return info ? info->SkillAttribute() : std::numeric_limits<int>::max();
}

static auto ShelfKeys(const DBSkill &skill, bool isFinished)
{
	return std::tuple<bool, bool, int64_t, int64_t, int, std::tuple<uint64_t, std::string_view>>(
	    !Helper::IsEquipped(&skill), isFinished, Descending(skill.Level()), Descending(skill.Grade()), AttributeKey(skill),
	    BaseKeys(skill));
}

static auto ComposeKeys(const DBSkill &skill)
{
	return std::pair(!Helper::CanComposeNow(&skill, true), ShelfKeys(skill, Helper::IsMaxGrade(&skill)));
}

static auto EnhanceKeys(const DBSkill &skill)
{
	return ShelfKeys(skill, Helper::IsMaxLevel(&skill));
}

template <class T> static int Compare(const T &x, const T &y, auto keysOf)
{
	const auto order = keysOf(x) <=> keysOf(y);
	return (order > 0) - (order < 0);
}

int Helper::SortingRuleSkillEnhance(const DBSkill &x, const DBSkill &y)
{
	return Compare(x, y, EnhanceKeys);
}

int Helper::SortingRuleSkillCompose(const DBSkill &x, const DBSkill &y)
{
	return Compare(x, y, ComposeKeys);
}

int Helper::SortingRuleSkillChange(const DBSkill &x, const DBSkill &y)
{
	return Compare(x, y, [](const DBSkill &s) { return std::tuple(Descending(s.Grade()), Descending(s.Level()), BaseKeys(s)); });
}

int Helper::SortingRuleSkillSuccession(const DBSkill &x, const DBSkill &y)
{
	return Compare(x, y, [](const DBSkill &s) { return std::tuple(Descending(s.Grade()), AttributeKey(s), BaseKeys(s)); });
}

int Helper::SortingRuleRelicChange(const DBRelic &x, const DBRelic &y)
{
	return ComesBefore(y, x) - ComesBefore(x, y);
}

/// For keys that are dear to work out: once for each skill, not for each comparison.
static void SortByKeys(RecordList<DBSkill> &skills, auto keysOf)
{
	std::vector<std::pair<decltype(keysOf(*skills[0])), Record<DBSkill>>> keyed;
	for(const auto &skill : skills)
		keyed.emplace_back(keysOf(*skill), skill);
	std::sort(keyed.begin(), keyed.end());
	std::ranges::transform(keyed, skills.begin(), [](const auto &entry) { return entry.second; });
}

RecordList<DBSkill> Helper::GetOwnSkills(SortingRule rule)
{
	RecordList<DBSkill> skills;
	if(const auto own = Own())
		for(const auto &[id, skill] : own->Skills)
			skills.push_back(skill);
	if(rule == SortingRuleSkillCompose)
		SortByKeys(skills, ComposeKeys);
	else if(rule == SortingRuleSkillEnhance || rule == SortingRuleSkillReset)
		SortByKeys(skills, EnhanceKeys);
	else
		std::ranges::sort(skills, [=](const auto &x, const auto &y) { return rule(*x, *y) < 0; });
	return skills;
}

} // namespace Tavro
