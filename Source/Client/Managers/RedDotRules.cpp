#include "Client/Managers/RedDotManager.h"

#include "Client/Game/User/Loadouts/CombatSettingManager.h"
#include "Client/Game/User/Skills/TavroSkillHelper.h"
#include "Client/Game/User/User.h"
#include "Client/UI/RedDot/AutoHuntingRedDot.h"
#include "GameLogic/Units/Equip.h"
#include "Rules/Archeology.h"
#include "Rules/Attendance.h"
#include "Rules/Growth.h"
#include "Rules/Possessions.h"
#include "Rules/Rewards.h"
#include "Rules/Shops.h"
#include "Utils/Find.h"

#include <nlohmann/json.hpp>
#include <protocol.pb.h>

// The red dots that follow from the player's own records.

using namespace Tavro::GameData;

namespace Tavro {

using std::ranges::any_of;

void RedDotManager::ListenToRecords()
{
	const auto follow = [this](auto &event, void (RedDotManager::*rule)()) {
		event.Add({this, [=, this](const auto &...) { (this->*rule)(); }});
	};
	UserManager &user = User();
	follow(user.OnCharacterUpdate, &RedDotManager::CheckCharacterScenes);
	follow(user.OnEquipUpdate, &RedDotManager::CheckCharacterScenes);
	follow(user.OnAchievementUpdated, &RedDotManager::CheckCharacterScenes);
	follow(user.OnItemUpdate, &RedDotManager::CheckWarehouse);
	follow(user.OnExplorationUpdate, &RedDotManager::CheckExplorations);
	follow(user.OnAntiqueUpdate, &RedDotManager::CheckExplorations);
	follow(user.OnRelicUpdate, &RedDotManager::CheckExplorations);
	follow(user.OnBindingStoneUpdate, &RedDotManager::CheckBindingStone);
	follow(user.OnInstanceProcessUpdate, &RedDotManager::CheckWorldmap);
	follow(user.OnAttendanceUpdate, &RedDotManager::OnAttendanceUpdate);
	follow(user.OnPackageShopInfoUpdate, &RedDotManager::CheckPackageShop);
	// The adventure's record, with the hunts of a new day, comes with the party's.
	follow(user.OnPartyUpdate, &RedDotManager::CheckCombatScenes);
	follow(user.OnEquipUpdate, &RedDotManager::UpdateAlmanac);
	follow(user.OnSkillUpdate, &RedDotManager::UpdateAlmanac);
	follow(user.OnRelicUpdate, &RedDotManager::UpdateAlmanac);
	user.OnSkillAdded.Add({this, [this](const DBSkill &skill) { CheckNewSkill(skill); }});
	user.OnResourceChanged.Add({this, [this](const Protocol::ResourceChanges &changes) {
		                            if(changes.Character().LevelUp() <= 0)
			                            return;
		                            CheckEquippedSkillEnhance();
		                            User().UpdateLevelGrowthInfo();
		                            CheckPackageShop();
	                            }});
}

void RedDotManager::CheckRecords()
{
	// The records came before the character counted as selected.
	UpdateTag(RedDotTag::Achievement, TagStatus(User().AchievementRewardAvailable));
	User().UpdateLevelGrowthInfo();
	CheckCharacterScenes();
	CheckWarehouse();
	CheckEquippedSkillEnhance();
	CheckExplorations();
	CheckBindingStone();
	CheckWorldmap();
	CheckCombatScenes();
	CheckPackageShop();
	OnAttendanceUpdate();
	OnAlmanacCollectionUpdate();
}

// ---- The character and what it owns

static bool CanRise(const DBCharacter &character)
{
	const auto *kind = GameDataManager::GetData<CharacterInfoSpec>(character.Uid());
	const auto *grade = kind ? GetCharacterGrade(kind->ClassType(), character.Grade()) : nullptr;
	// The highest grade has no condition.
	if(!grade || !grade->LevelCondition() || int64_t{character.Level()} < grade->LevelCondition())
		return false;
	for(int i = 0; i < grade->AchievementConditions().size(); ++i) {
		const auto done = User().GetAchievement(grade->AchievementConditions()[i]);
		if(!done || !done->Spec || done->Achievement->ProcessIndex() < int64_t{At(grade->AchievementConditionIndex(), size_t(i))})
			return false;
	}
	return true;
}

void RedDotManager::CheckCharacterScenes()
{
	const UserManager &user = User();
	Statuses statuses;
	_equips.Dump(user.Equips);
	for(const auto &[type, owned] : user.EquipInventory) {
		if(type < ET_Weapon || type > ET_Boots)
			continue;
		const Record<DBEquip> worn = user.GetCurrentEquipForSlot(type);
		const auto isBetter = [&](const auto &equip) {
			return GetSpec(*equip) && (!worn || Equip::IsBetterEquip(worn.get(), equip.get()));
		};
		statuses.insert(
		    {RedDotTag(int(RedDotTag::BetterWeapon) + type - ET_Weapon), {any_of(owned, isBetter), _equips.Timestamp}});
	}
	const Record<DBCharacter> character = user.CurrentCharacter();
	if(character) {
		// Income alone is no news.
		DBCharacter essence = *character;
		essence.SetGold(0);
		essence.SetBlueGem(0);
		essence.SetExp(0);
		essence.SetLevel(0);
		_character.Dump(essence);
	}
	statuses.insert({RedDotTag::NewStat, {character && character->CommonTalentPoint() > 0, _character.Timestamp}});
	statuses.insert({RedDotTag::NewCharacterUpgrade,
	                 {character && (character->ExpertTalentPoint() > 0 || CanRise(*character)), _character.Timestamp}});
	UpdateTags(statuses);
}

static bool IsWorthALook(const DBItem &item)
{
	const auto *spec = GameDataManager::GetData<ItemSpec>(item.Uid());
	switch(spec ? spec->ItemType() : Item_None) {
	case Item_Ticket:
	case Item_StageReward:
	case Item_RewardItems:
	case Item_EquipSlotChoice:
	case Item_SkillAttributeChoice:
		return item.CountDelta() >= 1 && item.CountDelta() >= item.Count();
	case Item_Fragment:
		return nlohmann::json::parse(spec->UseParameter(), nullptr, false).is_object() && item.Count() >= GetNeededCount(*spec);
	default:
		return false;
	}
}

void RedDotManager::CheckWarehouse()
{
	_items.Dump(User().Items);
	const bool isAny =
	    std::any_of(User().Items.begin(), User().Items.end(), [](const auto &entry) { return IsWorthALook(*entry.second); });
	UpdateTag(RedDotTag::Warehouse, {isAny, _items.Timestamp});
}

// The skill lab's pages clear these three dots when they are visited.

void RedDotManager::CheckNewSkill(const DBSkill &skill)
{
	Statuses statuses;
	if(TavroSkillHelper::GetSuccessionMaterial(&skill))
		statuses.insert({RedDotTag::SkillLabSuccession, TagStatus(true)});
	if(TavroSkillHelper::GetComposeMaterials(&skill))
		statuses.insert({RedDotTag::SkillLabCompound, TagStatus(true)});
	if(!statuses.empty())
		UpdateTags(statuses);
}

void RedDotManager::CheckEquippedSkillEnhance()
{
	if(User().CanEnhanceEquippedSkills())
		UpdateTag(RedDotTag::SkillLabEnhance, TagStatus(true));
}

void RedDotManager::CheckExplorations()
{
	const UserManager &user = User();
	if(!_explorations.Timestamp)
		_explorations.Dump(user.Explorations);
	int idle = 0, underWay = 0, finished = 0;
	for(const auto &exploration : user.Explorations) {
		const ExplorationState state = GetState(*exploration);
		const bool isOut = state == ExplorationState::UnderWay && exploration->EndTimestamp() > TavroTime::UtcNowULong();
		idle += state == ExplorationState::Ready;
		underWay += isOut;
		finished += state == ExplorationState::ToCollect || (state == ExplorationState::UnderWay && !isOut);
		if(isOut)
			CallAt(exploration->EndTimestamp(), {this, [this] { CheckExplorations(); }});
	}
	const auto own = CombatSettingManager::Instance().GetPartyInfo(user.CharacterId);
	if(own)
		_relics.Dump(own->Relics);
	const bool canPromote =
	    own && std::any_of(own->Relics.begin(), own->Relics.end(), [](const auto &entry) { return CanPromote(*entry.second); });
	UpdateTags(
	    {{RedDotTag::ExplorationReward, {finished > 0, _explorations.Timestamp}},
	     {RedDotTag::Exploration, {underWay + finished < idle, _explorations.Timestamp}},
	     {RedDotTag::NewAntique, TagStatus(any_of(user.Antiques, [](const auto &antique) { return antique->Count() > 0; }))},
	     {RedDotTag::UpgradableRelic, {canPromote, _relics.Timestamp}}});
}

void RedDotManager::CheckBindingStone()
{
	UpdateTag(RedDotTag::BindingStoneUpgradable,
	          TagStatus(any_of(User().BindingStones, [](const auto &stone) { return CanPromote(*stone); })));
}

// ---- Where there is something to do

void RedDotManager::CheckWorldmap()
{
	const UserManager &user = User();
	bool isOpen = false;
	if(!user.InstanceBastions.empty() && user.GetGameLockInfo("game_lock.test.24")) {
		const DBInstanceBastion &bastion = *user.InstanceBastions.front();
		const Record<DBInstanceProcess> run = user.GetDungeonProcess(bastion.Dbid());
		const auto *spec = GameDataManager::GetData<InstanceBastionInfoSpec>(run ? run->StageUid() : bastion.StageUid());
		isOpen = spec && spec->IsOpen() && !(run && run->Complete());
	}
	UpdateTag(RedDotTag::WorldInstanceBastion, TagStatus(isOpen));
	if(!isOpen)
		CheckWorldChapter();
}

/// What the dungeon of a chapter has to tell: that it can be opened, that it closes soon, or nothing.
template <class T> static RedDotTag GetNews(const RecordList<T> &settings, uint64_t chapterUid)
{
	constexpr uint64_t hour = 3'600'000;
	const uint64_t now = TavroTime::UtcNowULong();
	const auto found = std::ranges::find_if(settings, [=](const auto &setting) { return setting->ChapterUid() == chapterUid; });
	if(found == settings.end() || (*found)->EndTimestamp() < now)
		return RedDotTag::WorldInstanceChapter;
	const bool isUrgent = (*found)->EndTimestamp() - now < hour && !Contains((*found)->ClearMembers(), User().CharacterId);
	return isUrgent ? RedDotTag::WorldInstanceWithInOneHour : RedDotTag::None;
}

void RedDotManager::CheckWorldChapter()
{
	const UserManager &user = User();
	const auto chapters = GameDataManager::GetDataList<ChapterInfoSpec>();
	RedDotTag news = RedDotTag::None;
	for(size_t i = 0; i + 1 < user.AdventureChapterIndex(user.AdventureChapterUid) && news == RedDotTag::None; ++i) {
		const auto *dungeon = GameDataManager::GetData<InstanceDungeonInfoSpec>(chapters[i]->InstanceChapterUid());
		if(dungeon && dungeon->CriteriaType() == DCT_Chapter)
			news = GetNews(user.InstanceChapters, chapters[i]->Uid());
		else if(dungeon && dungeon->CriteriaType() == DCT_Mine)
			news = GetNews(user.InstanceMines, chapters[i]->Uid());
	}
	UpdateTags({{RedDotTag::WorldInstanceChapter, TagStatus(news == RedDotTag::WorldInstanceChapter)},
	            {RedDotTag::WorldInstanceWithInOneHour, TagStatus(news == RedDotTag::WorldInstanceWithInOneHour)}});
}

void RedDotManager::CheckCombatScenes()
{
	UpdateTag(RedDotTag::RapidCombatAvailable, TagStatus(AutoHuntingRedDot::IsNew()));
}

void RedDotManager::OnAttendanceUpdate()
{
	UpdateTag(RedDotTag::Attendance, TagStatus(HasNews(User().Attendance.get())));
}

// ---- What is on offer

void RedDotManager::CheckPackageShop()
{
	const UserManager &user = User();
	bool isFree = false, isNew = false, isMonthlyNew = false, canRenew = false;
	if(user.PackageInfo) {
		_packages.Dump(*user.PackageInfo);
		for(const auto *package : GameDataManager::GetDataList<ShopPackageInfoSpec>())
			if(!HasReachedLimit(*package, *user.PackageInfo)) {
				isFree |= package->IsFree();
				isNew |= package->IsNew();
			}
	}
	if(user.SubscriptionInfo)
		_subscriptions.Dump(*user.SubscriptionInfo);
	for(const auto *product : GameDataManager::GetDataList<ShopSubscriptionInfoSpec>()) {
		isMonthlyNew |= product->IsNew();
		canRenew |= user.SubscriptionInfo && GetDaysLeft(*user.SubscriptionInfo, product->Uid()) &&
		            CanSubscribe(*product, *user.SubscriptionInfo);
	}
	Statuses statuses{{RedDotTag::PackageGemFree, TagStatus(user.PackageGemInfo && !user.PackageGemInfo->GemFreeDailyGet())},
	                  {RedDotTag::PackageFree, TagStatus(isFree)},
	                  {RedDotTag::PackageNew, {isNew, _packages.Timestamp}},
	                  {RedDotTag::PackageMonthlyRefresh, {canRenew, _subscriptions.Timestamp}},
	                  {RedDotTag::PackageMonthlyNew, {isMonthlyNew, _subscriptions.Timestamp}}};
	constexpr int first = int(RedDotTag::PackageLevelReward);
	for(int tag = first; tag <= int(RedDotTag::PackageLevelRewardMax); ++tag)
		statuses.insert({RedDotTag(tag), TagStatus(user.LevelRewardAvailable(uint32_t(tag - first)))});
	UpdateTags(statuses);
}

} // namespace Tavro
