#include "UserRecords.h"

#include "Client/Game/User/Loadouts/CombatSettingManager.h"
#include "Client/Managers/GuideManager.h"
#include "Client/Managers/QornSDKManager.h"
#include "Client/Managers/RedDotManager.h"
#include "Client/Managers/SoundManager.h"
#include "Client/Managers/UIManager.h"
#include "HttpConnection/NetworkManager.h"
#include "Rules/Archeology.h"
#include "Rules/Parties.h"

#include <unordered_set>

namespace Tavro {

using google::protobuf::RepeatedPtrField;

template <class T, class F> void UserRecords::Receive(F apply) const
{
	NetworkManager &network = NetworkManager::Instance();
	network.RegisterRecordHandler<T>({&_user, [apply, &user = _user](const T &record) {
		                                  const T *const one = &record;
		                                  apply(user, Arrived<T>{std::span(&one, 1), false});
	                                  }});
	network.RegisterRecordHandler<RepeatedPtrField<T>>({&_user, [apply, &user = _user](const RepeatedPtrField<T> &list) {
		                                                    apply(user, Arrived<T>{{list.data(), size_t(list.size())}, true});
	                                                    }});
}

template <class T> void UserRecords::One(Record<T> UserManager::*held, After after) const
{
	NetworkManager::Instance().RegisterRecordHandler<T>({&_user, [held, after, &user = _user](const T &record) {
		                                                     user.*held = std::make_shared<T>(record);
		                                                     if(after)
			                                                     after(user);
	                                                     }});
}

template <class T> void UserRecords::List(RecordList<T> UserManager::*held, After after, int rules) const
{
	Receive<T>([held, after, rules](UserManager &user, const Arrived<T> &records) {
		Merge(user.*held, records, rules);
		if(after)
			after(user);
	});
}

/// New and changed records go to the end. Of several with one id the last counts.
template <class T> void UserRecords::Merge(RecordList<T> &held, std::span<const T *const> records, int rules)
{
	std::unordered_map<std::string_view, const T *> last;
	for(const T *record : records)
		if(!(rules & NeedsId) || !record->Dbid().empty())
			last[record->Dbid()] = record;
	std::erase_if(held, [&last](const Record<T> &old) { return last.contains(old->Dbid()); });
	for(const T *record : records) {
		const auto found = last.find(record->Dbid());
		const bool isDeleted = rules & ExactDelete ? record->Proc() == "delete" : HasProc(*record, "delete");
		if(!isDeleted && (found == last.end() || found->second == record))
			held.push_back(std::make_shared<T>(*record));
	}
}

void UserRecords::Register() const
{
	NetworkManager &network = NetworkManager::Instance();
	const auto receive = [this, &network]<class T>(void (UserRecords::*operation)(const T &) const) {
		network.RegisterRecordHandler<T>(
		    {&_user, [operation, &user = _user](const T &record) { (UserRecords(user).*operation)(record); }});
	};
	receive(&UserRecords::OnPacketDbUpdateUser);
	receive(&UserRecords::OnPacketDbUpdateParty);
	receive(&UserRecords::OnPacketDbUpdateMemberInfo);
	receive(&UserRecords::OnPacketDbUpdateResourceChanges);
	receive(&UserRecords::OnPacketDbUpdateTutorialProcess);
	receive(&UserRecords::OnPacketDbUpdateCharacterCombatPointChange);
	network.RegisterPacketHandler(&_user, &UserManager::OnPacketDbUpdateCombatServerInfo);
	Receive<DBCharacter>([](UserManager &user, const auto &records) {
		for(const DBCharacter *record : records)
			UserRecords(user).OnPacketDbUpdateCharacter(*record);
	});
	// Before the records of a selected character: missions ask the setting items whether they were announced, and a second
	// selection brings all antiques anew.
	network.RegisterRecordHandler<Protocol::ResCharacterSelect>(
	    {&_user, [&user = _user](const Protocol::ResCharacterSelect &answer) {
		     user.UpdateSettingItems(answer.SettingItems());
		     user.Antiques.clear();
	     }});

	// What the character owns
	Receive<DBEquip>([](UserManager &user, const auto &records) {
		Merge(user.Equips, records);
		user.InvalidateEquipInventory();
		user.UpdateSetInfo();
		if(!std::all_of(records.begin(), records.end(), [](const DBEquip *record) { return HasProc(*record, "delete"); }))
			RedDotManager::Instance()->UpdateAlmanac();
		user.OnEquipUpdate(user.Equips);
	});
	Receive<DBItem>([](UserManager &user, const auto &records) {
		for(const DBItem *record : records)
			if(HasProc(*record, "delete"))
				user.Items.Remove(record->Dbid());
			else
				user.Items[record->Dbid()] = std::make_shared<DBItem>(*record);
		user.InvalidateItemInventory();
		RecordList<DBItem> items;
		for(const auto &[id, item] : user.Items)
			items.push_back(item);
		user.OnItemUpdate(items);
	});
	List(&UserManager::Antiques, [](UserManager &user) { user.OnAntiqueUpdate(user.Antiques); });
	List(&UserManager::RiftStones);
	List(&UserManager::BindingStones, [](UserManager &user) { user.OnBindingStoneUpdate(user.BindingStones); });
	One(&UserManager::AlmanacStat);
	Receive<DBAlmanacCollection>([](UserManager &user, const auto &records) {
		for(const DBAlmanacCollection *record : records)
			if(HasProc(*record, "delete"))
				user.AlmanacCollectionDict.Remove(record->Uid());
			else
				user.AlmanacCollectionDict[record->Uid()] = std::make_shared<DBAlmanacCollection>(*record);
		user.OnAlmanacCollectionUpdate();
	});

	// Goals and rewards
	List(
	    &UserManager::Missions,
	    [](UserManager &user) {
		    user.UpdateMissions();
		    user.OnMissionUpdate(user.Missions);
	    },
	    NeedsId);
	One(&UserManager::MissionReward, [](UserManager &user) { user.UpdateMissions(); });
	List(
	    &UserManager::_dbAchievements, [](UserManager &user) { user.UpdateAchievements(); }, NeedsId);
	List(
	    &UserManager::_rankRewards, [](UserManager &user) { user.UpdateRankRewardInfo(); }, ExactDelete);
	List(&UserManager::LeagueRewards, nullptr, ExactDelete);
	One(&UserManager::CurrentLeague);
	network.RegisterRecordHandler<RepeatedPtrField<DBLeague>>(
	    {&_user, [&user = _user](const RepeatedPtrField<DBLeague> &leagues) { user.OnPacketDbUpdateLeagues(leagues); }});

	// Shop
	constexpr After shopChanged = [](UserManager &user) { user.OnPackageShopInfoUpdate(); };
	One(&UserManager::PackageGemInfo, shopChanged);
	One(&UserManager::PackageInfo, shopChanged);
	One(&UserManager::SubscriptionInfo, shopChanged);
	One(&UserManager::PackageLevelGrowthInfo, [](UserManager &user) {
		user.UpdateLevelGrowthInfo();
		user.OnPackageShopInfoUpdate();
	});
	One(&UserManager::SpecialMissionInfo, [](UserManager &user) { user.UpdateSpecialMissionAvailable(); });
	One(&UserManager::Attendance, [](UserManager &user) { user.OnAttendanceUpdate(); });

	RegisterLoadouts();
	RegisterSocial();
	RegisterDungeons();
}

void UserRecords::RegisterLoadouts() const
{
	Receive<DBSkill>([](UserManager &user, const Arrived<DBSkill> &skills) {
		auto &loadouts = CombatSettingManager::Instance();
		bool hasNews = false, isForNobody = !skills.IsList;
		for(const DBSkill *skill : skills) {
			if(skill->CharacterId().empty())
				continue;
			isForNobody = false;
			if(HasProc(*skill, "delete")) {
				loadouts.RemoveSkill(*skill);
				continue;
			}
			hasNews = true;
			loadouts.UpdateSkill(*skill);
			if(HasProc(*skill, "add"))
				user.OnSkillAdded(*skill);
		}
		if(hasNews && !skills.IsList)
			RedDotManager::Instance()->UpdateAlmanac();
		if(!skills.empty() && !isForNobody)
			user.OnSkillUpdate(loadouts.GetAllPartySkills());
	});
	Receive<DBRelic>([](UserManager &user, const Arrived<DBRelic> &relics) {
		auto &loadouts = CombatSettingManager::Instance();
		for(const DBRelic *relic : relics)
			if(HasProc(*relic, "delete"))
				loadouts.RemoveRelic(*relic);
			else
				loadouts.UpdateRelic(*relic);
		if(!relics.IsList && !HasProc(*relics[0], "load") && !HasProc(*relics[0], "delete"))
			RedDotManager::Instance()->UpdateAlmanac();
		user.OnRelicUpdate(loadouts.GetAllPartyRelics());
	});
	Receive<DBSkillSlot>([](UserManager &, const auto &slots) {
		auto &loadouts = CombatSettingManager::Instance();
		for(const DBSkillSlot *slot : slots)
			if(HasProc(*slot, "delete"))
				loadouts.RemoveSkillSlot(*slot);
			else
				loadouts.UpdateSkillSlot(*slot);
	});
	Receive<DBCharacterPreset>([](UserManager &user, const auto &presets) {
		auto &loadouts = CombatSettingManager::Instance();
		for(const DBCharacterPreset *preset : presets)
			if(HasProc(*preset, "delete"))
				loadouts.RemovePreset(*preset);
			else
				loadouts.UpdatePreset(*preset);
		user.OnCharacterPresetUpdate(loadouts.GetAllPartyPresets());
	});
	const auto setting = [](UserManager &, const auto &settings) {
		for(const auto *one : settings)
			CombatSettingManager::Instance().SetCombatSettings(*one);
	};
	Receive<DBCharacterSetting>(setting);
	Receive<DBCharacterSoloPartySetting>(setting);
	Receive<DBCharacterCoPartySetting>(setting);
	Receive<DBCharacterSoloDefenceSetting>(setting);
	Receive<DBCharacterSoloOffenceSetting>(setting);
}

void UserRecords::RegisterSocial() const
{
	NetworkManager &network = NetworkManager::Instance();
	network.RegisterRecordHandler<RepeatedPtrField<Protocol::PartyProcessInfo>>(
	    {&_user, [&user = _user](const RepeatedPtrField<Protocol::PartyProcessInfo> &counters) {
		     user._partyProcess.clear();
		     for(const auto &counter : counters)
			     user._partyProcess[counter.CharacterId().empty() ? "party" : counter.CharacterId()][counter.PartyProcessType()] =
			         counter.Count();
	     }});
	Receive<DBBlock>([](UserManager &user, const auto &records) {
		for(const DBBlock *record : records) {
			// Only the server's own spelling counts.
			const std::string &proc = record->Proc(), &id = record->BlockCharacterId();
			if(!user.CurrentCharacter())
				continue;
			if(proc == "delete" || proc == "update")
				user.BlockDict.Remove(id);
			if(proc == "load" || proc == "add" || proc == "update")
				user.BlockDict.Add(id, std::make_shared<DBBlock>(*record));
		}
	});
	List(
	    &UserManager::Notes, [](UserManager &user) { user.UpdateNotes(); }, NeedsId);
	Receive<Protocol::FriendInfo>([](UserManager &user, const auto &records) {
		for(const Protocol::FriendInfo *record : records)
			UserRecords(user).OnPacketDbUpdateFriendInfo(*record);
		user.OnFriendInfoUpdate();
	});
	Receive<DBFriend>([](UserManager &user, const auto &records) {
		for(const DBFriend *record : records)
			if(HasProc(*record, "delete"))
				user.RemoveFriendInfo(record->Dbid());
			else
				user.UpdateFriendInfo(*record);
		user.OnFriendInfoUpdate();
	});
	network.RegisterRecordHandler<RepeatedPtrField<DBSeason>>(
	    {&_user, [&user = _user](const RepeatedPtrField<DBSeason> &seasons) {
		     user.Seasons.clear();
		     for(const DBSeason &season : seasons)
			     user.Seasons.push_back(std::make_shared<DBSeason>(season));
		     user.OnSeasonUpdate(user.Seasons);
	     }});
}

void UserRecords::RegisterDungeons() const
{
	constexpr After changed = [](UserManager &user) { user.OnInstanceProcessUpdate(); };
	List(&UserManager::InstanceBastions, changed);
	List(&UserManager::InstanceLabyrinths, changed);
	List(&UserManager::InstanceChapters, changed);
	List(&UserManager::InstanceMines, changed);
	List(&UserManager::InstanceWorldBossList, changed);
	List(&UserManager::MysteryBoxes, changed);
	One(&UserManager::MysteryBoxInfo);
	One(&UserManager::PartyInstance, changed);
	One(&UserManager::CurrentAdventure);
	One(&UserManager::Archeology);
	Receive<DBInstanceRift>([](UserManager &user, const Arrived<DBInstanceRift> &rifts) {
		// A list is whole as far as the oldest rift goes.
		auto &held = user.InstanceRiftList;
		if(rifts.IsList && !held.empty() && std::none_of(rifts.begin(), rifts.end(), [&held](const DBInstanceRift *rift) {
			   return !rift->Dbid().empty() && rift->Dbid() == held[0]->Dbid();
		   }))
			held.erase(held.begin());
		Merge(held, rifts);
		user.OnInstanceProcessUpdate();
	});
	Receive<DBInstanceProcess>([](UserManager &user, const auto &records) {
		for(const DBInstanceProcess *record : records) {
			const std::string &setting = record->DungeonSettingId();
			std::erase_if(user.InstanceProcesses, [&setting](const auto &run) { return run->DungeonSettingId() == setting; });
			user.InstanceDungeonMap.Remove(setting);
			if(!HasProc(*record, "delete")) {
				user.InstanceProcesses.push_back(std::make_shared<DBInstanceProcess>(*record));
				user.InstanceDungeonMap.Add(setting, user.InstanceProcesses.back());
			}
			if(record->Complete() && record->DungeonUid() == UidOf("instance_dungeon.chapter.4"))
				user.SendAnalyticEvent(AnalyticEvent::Ch4Mithril);
		}
		user.OnInstanceProcessUpdate();
	});
	Receive<DBExploration>([](UserManager &user, const auto &records) {
		for(const DBExploration *const &record : records) {
			Merge(user.Explorations, std::span(&record, 1), NeedsId);
			std::stable_sort(user.Explorations.begin(), user.Explorations.end(),
			                 [](const auto &x, const auto &y) { return SortExploration(*x, *y); });
			user.ResetExplorationPush();
			user.OnExplorationUpdate(user.Explorations);
		}
	});
	Receive<DBArenaInfo>([](UserManager &user, const auto &records) {
		for(const DBArenaInfo *record : records)
			if(const std::string &proc = record->Proc(); proc == "delete")
				user.MyArenaInfo = nullptr;
			else if(proc == "load" || proc == "add" || proc == "update")
				user.MyArenaInfo = std::make_shared<DBArenaInfo>(*record);
	});
}

void UserRecords::OnPacketDbUpdateUser(const DBUser &record) const
{
	_user.User = std::make_shared<DBUser>(record);
	_user.UserId = record.Dbid();
	_user.OnUserUpdated(record);
}

void UserRecords::OnPacketDbUpdateCharacter(const DBCharacter &record) const
{
	const std::string &id = record.Dbid();
	const auto forget = [this, &id] {
		std::erase_if(_user.Characters, [&id](const auto &character) { return character->Dbid() == id; });
		_user.CharacterMap.Remove(id);
	};
	if(HasProc(record, "delete"))
		forget();
	else {
		if(!_user.User || _user.User->Dbid() != record.UserId())
			return;
		forget();
		const auto character = std::make_shared<DBCharacter>(record);
		_user.Characters.push_back(character);
		_user.CharacterMap.Add(id, character);
		_user.CharacterId = id;
		CombatSettingManager::Instance().SetMyCharacter(character);
		for(const auto &member : _user.MemberInfos)
			if(member->Character().Dbid() == id) {
				*member->MutableCharacter() = record;
				break;
			}
	}
	if(!id.empty() && _user.CharacterId == id) {
		_user.UpdateSetInfo();
		_user.OnCharacterUpdate(_user.Characters);
	}
}

void UserRecords::OnPacketDbUpdateMemberInfo(const RepeatedPtrField<Protocol::MemberInfo> &members) const
{
	const auto before = std::exchange(_user.MemberInfos, {});
	RecordList<Protocol::MemberInfo> newcomers;
	for(const auto &member : members) {
		_user.MemberInfos.push_back(std::make_shared<Protocol::MemberInfo>(member));
		if(std::none_of(before.begin(), before.end(),
		                [&member](const auto &old) { return old->Character().Dbid() == member.Character().Dbid(); }))
			newcomers.push_back(_user.MemberInfos.back());
	}
	_user.UpdatePartyInfo();
	CombatSettingManager::Instance().SetPartyMembers(members);
	_user.OnMemberInfoUpdated(_user.MemberInfos, newcomers);
}

void UserRecords::OnPacketDbUpdateParty(const DBParty &record) const
{
	if(!_user.CheckIfMyParty(record))
		return;
	const std::string before = _user.Party ? _user.Party->Dbid() : "";
	_user.Party = std::make_shared<DBParty>(record);
	_user.UpdatePartyInfo();
	if(!before.empty() && before != record.Dbid())
		SoundManager::Instance().PlayVoice(7, 0, true);
	_user.OnPartyUpdate(*_user.Party);
}

void UserRecords::OnPacketDbUpdateFriendInfo(const Protocol::FriendInfo &info) const
{
	if(!info.HasFriend() || !info.HasCharacter())
		return;
	if(HasProc(info.Friend(), "delete"))
		_user.RemoveFriendInfo(info.Friend().Dbid());
	else
		_user.AddFriendInfo(std::make_shared<Protocol::FriendInfo>(info));
}

void UserRecords::OnPacketDbUpdateResourceChanges(const Protocol::ResourceChanges &changes) const
{
	_user.OnResourceChanged(changes);
	if(const int levelUp = changes.Character().LevelUp(); levelUp > 0)
		UIManager::Instance()->ShowLevelUpToastPopup(_user.CurrentCharacterLevel(), levelUp, 4);
}

void UserRecords::OnPacketDbUpdateTutorialProcess(const RepeatedPtrField<Protocol::TutorialProcess> &processes) const
{
	GuideManager &guides = GuideManager::Instance();
	guides.UpdateGuideProcess(processes);
	constexpr std::pair<uint64_t, AnalyticEvent> milestones[] = {
	    {UidOf("guide_tutorial.adventure.combat.expert7"), AnalyticEvent::DungeonComplete},
	    {UidOf("guide_tutorial.adventure.adventureparty"), AnalyticEvent::PartyComplete},
	    {UidOf("guide_tutorial.adventure.adventureautohunting"), AnalyticEvent::TutorialComplete}};
	for(const auto &[guide, event] : milestones)
		if(guides.IsGuideDone(guide))
			_user.SendAnalyticEvent(event);
}

void UserRecords::OnPacketDbUpdateCharacterCombatPointChange(const Protocol::CharacterCombatPointChange &change) const
{
	const int32_t bonus = _user.MythrilMiningBonus();
	const int32_t before = std::exchange(_user._savedMythrilMiningBonus, bonus);
	UIManager::Instance()->ShowCombatPointToastPopup(change.Delta(), before < 0 ? 0 : bonus - before, 2);
}

} // namespace Tavro
