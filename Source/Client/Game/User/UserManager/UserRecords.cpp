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

template <class T> void UserRecords::Receive(void (UserRecords::*operation)(const T &) const) const
{
	NetworkManager::Instance().RegisterRecordHandler<T>(
	    {&_user, [operation, &user = _user](const T &record) { (UserRecords(user).*operation)(record); }});
}

template <class T> void UserRecords::Receive(void (UserRecords::*operation)(const Arrived<T> &) const) const
{
	ReceiveBoth<T>([operation](UserManager &user, const Arrived<T> &records) { (UserRecords(user).*operation)(records); });
}

template <class T, class F> void UserRecords::ReceiveBoth(F apply) const
{
	NetworkManager &network = NetworkManager::Instance();
	network.RegisterRecordHandler<T>({&_user, [apply, &user = _user](const T &record) {
		                                  const T *const one = &record;
		                                  apply(user, Arrived<T>{std::span(&one, 1), false});
	                                  }});
	network.RegisterRecordHandler<Repeated<T>>({&_user, [apply, &user = _user](const Repeated<T> &list) {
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
	ReceiveBoth<T>([held, after, rules](UserManager &user, const Arrived<T> &records) {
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
	Receive(&UserRecords::OnPacketDbUpdateUser);
	Receive(&UserRecords::OnPacketDbUpdateCharacters);
	Receive(&UserRecords::OnCharacterSelect);
	Receive(&UserRecords::OnPacketDbUpdateResourceChanges);
	Receive(&UserRecords::OnPacketDbUpdateTutorialProcess);
	Receive(&UserRecords::OnPacketDbUpdateCharacterCombatPointChange);
	NetworkManager::Instance().RegisterPacketHandler(&_user, &UserManager::OnPacketDbUpdateCombatServerInfo);
	RegisterPossessions();
	RegisterGoals();
	RegisterSocial();
	RegisterDungeons();
}

void UserRecords::RegisterPossessions() const
{
	Receive(&UserRecords::OnPacketDbUpdateEquips);
	Receive(&UserRecords::OnPacketDbUpdateItems);
	List(&UserManager::Antiques, [](UserManager &user) { user.OnAntiqueUpdate(user.Antiques); });
	List(&UserManager::RiftStones);
	List(&UserManager::BindingStones, [](UserManager &user) { user.OnBindingStoneUpdate(user.BindingStones); });
	One(&UserManager::AlmanacStat);
	Receive(&UserRecords::OnPacketDbUpdateAlmanacCollections);

	Receive(&UserRecords::OnPacketDbUpdateSkills);
	Receive(&UserRecords::OnPacketDbUpdateSkillSlots);
	Receive(&UserRecords::OnPacketDbUpdateRelics);
	Receive(&UserRecords::OnPacketDbUpdateCharacterPresets);
	Receive(&UserRecords::OnPacketDbUpdateCharacterSettings<DBCharacterSetting>);
	Receive(&UserRecords::OnPacketDbUpdateCharacterSettings<DBCharacterSoloPartySetting>);
	Receive(&UserRecords::OnPacketDbUpdateCharacterSettings<DBCharacterCoPartySetting>);
	Receive(&UserRecords::OnPacketDbUpdateCharacterSettings<DBCharacterSoloDefenceSetting>);
	Receive(&UserRecords::OnPacketDbUpdateCharacterSettings<DBCharacterSoloOffenceSetting>);

	constexpr After shopChanged = [](UserManager &user) { user.OnPackageShopInfoUpdate(); };
	One(&UserManager::PackageGemInfo, shopChanged);
	One(&UserManager::PackageInfo, shopChanged);
	One(&UserManager::SubscriptionInfo, shopChanged);
}

void UserRecords::RegisterGoals() const
{
	List(
	    &UserManager::Missions,
	    [](UserManager &user) {
		    user.UpdateMissions();
		    user.OnMissionUpdate(user.Missions);
	    },
	    NeedsId);
	One(&UserManager::MissionReward, [](UserManager &user) { user.UpdateMissions(); });
	One(&UserManager::SpecialMissionInfo, [](UserManager &user) { user.UpdateSpecialMissionAvailable(); });
	One(&UserManager::PackageLevelGrowthInfo, [](UserManager &user) {
		user.UpdateLevelGrowthInfo();
		user.OnPackageShopInfoUpdate();
	});
	One(&UserManager::Attendance, [](UserManager &user) { user.OnAttendanceUpdate(); });
	List(
	    &UserManager::_dbAchievements, [](UserManager &user) { user.UpdateAchievements(); }, NeedsId);
	List(
	    &UserManager::_rankRewards, [](UserManager &user) { user.UpdateRankRewardInfo(); }, ExactDelete);
	List(&UserManager::LeagueRewards, nullptr, ExactDelete);
	One(&UserManager::CurrentLeague);
	NetworkManager::Instance().RegisterPacketHandler(&_user, &UserManager::OnPacketDbUpdateLeagues);
}

void UserRecords::RegisterSocial() const
{
	Receive(&UserRecords::OnPacketDbUpdateParty);
	Receive(&UserRecords::OnPacketDbUpdateMemberInfo);
	Receive(&UserRecords::OnPacketDbUpdatePartyProcess);
	Receive(&UserRecords::OnPacketDbUpdateBlocks);
	List(
	    &UserManager::Notes, [](UserManager &user) { user.UpdateNotes(); }, NeedsId);
	Receive(&UserRecords::OnPacketDbUpdateFriendInfos);
	Receive(&UserRecords::OnPacketDbUpdateFriends);
	Receive(&UserRecords::OnPacketDbUpdateSeason);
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
	Receive(&UserRecords::OnPacketDbUpdateInstanceRifts);
	Receive(&UserRecords::OnPacketDbUpdateInstanceProcesses);
	Receive(&UserRecords::OnPacketDbUpdateExplorations);
	Receive(&UserRecords::OnPacketDbUpdateArenaInfo);
}

// The account and its characters

void UserRecords::OnPacketDbUpdateUser(const DBUser &record) const
{
	// An answer that came after a sign-out may have brought the characters of the former account.
	if(_user.UserId != record.Dbid()) {
		_user.Characters.clear();
		_user.CharacterMap = {};
	}
	_user.User = std::make_shared<DBUser>(record);
	_user.UserId = record.Dbid();
	_user.OnUserUpdated(record);
}

void UserRecords::OnPacketDbUpdateCharacters(const Arrived<DBCharacter> &characters) const
{
	// Among a party's members there may be another character of this account. The current one stays current.
	const bool isKnown = characters.IsList && _user.CurrentCharacter();
	for(const DBCharacter *record : characters)
		OnPacketDbUpdateCharacter(*record, !isKnown || _user.IsCurrentCharacter(record->Dbid()));
}

void UserRecords::OnPacketDbUpdateCharacter(const DBCharacter &record, bool isCurrent) const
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
		if(isCurrent) {
			_user.CharacterId = id;
			CombatSettingManager::Instance().SetMyCharacter(character);
		}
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

/// Runs before the records of the selected character, and drops those of an earlier selection: they belong to another character,
/// or to another day. The account's stay. Missions ask the setting items whether they were announced, so these come first.
void UserRecords::OnCharacterSelect(const Protocol::ResCharacterSelect &answer) const
{
	_user.ResetData();
	CombatSettingManager::Instance().Reset();
	GuideManager::Instance().Reset();
	_user.UpdateSettingItems(answer.SettingItems());
}

void UserRecords::OnPacketDbUpdateResourceChanges(const Protocol::ResourceChanges &changes) const
{
	_user.OnResourceChanged(changes);
	if(const int levelUp = changes.Character().LevelUp(); levelUp > 0)
		UIManager::Instance()->ShowLevelUpToastPopup(_user.CurrentCharacterLevel(), levelUp, 4);
}

void UserRecords::OnPacketDbUpdateTutorialProcess(const Repeated<Protocol::TutorialProcess> &processes) const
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

// What the character owns

void UserRecords::OnPacketDbUpdateEquips(const Arrived<DBEquip> &equips) const
{
	Merge(_user.Equips, equips);
	_user.InvalidateEquipInventory();
	_user.UpdateSetInfo();
	if(!std::all_of(equips.begin(), equips.end(), [](const DBEquip *record) { return HasProc(*record, "delete"); }))
		RedDotManager::Instance()->UpdateAlmanac();
	_user.OnEquipUpdate(_user.Equips);
}

void UserRecords::OnPacketDbUpdateItems(const Arrived<DBItem> &items) const
{
	for(const DBItem *record : items)
		if(HasProc(*record, "delete"))
			_user.Items.Remove(record->Dbid());
		else
			_user.Items[record->Dbid()] = std::make_shared<DBItem>(*record);
	_user.InvalidateItemInventory();
	RecordList<DBItem> all;
	for(const auto &[id, item] : _user.Items)
		all.push_back(item);
	_user.OnItemUpdate(all);
}

void UserRecords::OnPacketDbUpdateAlmanacCollections(const Arrived<DBAlmanacCollection> &collections) const
{
	for(const DBAlmanacCollection *record : collections)
		if(HasProc(*record, "delete"))
			_user.AlmanacCollectionDict.Remove(record->Uid());
		else
			_user.AlmanacCollectionDict[record->Uid()] = std::make_shared<DBAlmanacCollection>(*record);
	_user.OnAlmanacCollectionUpdate();
}

// Loadouts, of all members of the party

void UserRecords::OnPacketDbUpdateSkills(const Arrived<DBSkill> &skills) const
{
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
			_user.OnSkillAdded(*skill);
	}
	if(hasNews && !skills.IsList)
		RedDotManager::Instance()->UpdateAlmanac();
	if(!skills.empty() && !isForNobody)
		_user.OnSkillUpdate(loadouts.GetAllPartySkills());
}

void UserRecords::OnPacketDbUpdateSkillSlots(const Arrived<DBSkillSlot> &slots) const
{
	auto &loadouts = CombatSettingManager::Instance();
	for(const DBSkillSlot *slot : slots)
		if(HasProc(*slot, "delete"))
			loadouts.RemoveSkillSlot(*slot);
		else
			loadouts.UpdateSkillSlot(*slot);
}

void UserRecords::OnPacketDbUpdateRelics(const Arrived<DBRelic> &relics) const
{
	auto &loadouts = CombatSettingManager::Instance();
	for(const DBRelic *relic : relics)
		if(HasProc(*relic, "delete"))
			loadouts.RemoveRelic(*relic);
		else
			loadouts.UpdateRelic(*relic);
	if(!relics.IsList && !HasProc(*relics[0], "load") && !HasProc(*relics[0], "delete"))
		RedDotManager::Instance()->UpdateAlmanac();
	_user.OnRelicUpdate(loadouts.GetAllPartyRelics());
}

void UserRecords::OnPacketDbUpdateCharacterPresets(const Arrived<DBCharacterPreset> &presets) const
{
	auto &loadouts = CombatSettingManager::Instance();
	for(const DBCharacterPreset *preset : presets)
		if(HasProc(*preset, "delete"))
			loadouts.RemovePreset(*preset);
		else
			loadouts.UpdatePreset(*preset);
	_user.OnCharacterPresetUpdate(loadouts.GetAllPartyPresets());
}

template <class Setting> void UserRecords::OnPacketDbUpdateCharacterSettings(const Arrived<Setting> &settings) const
{
	for(const Setting *setting : settings)
		CombatSettingManager::Instance().SetCombatSettings(*setting);
}

// The party and other players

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

void UserRecords::OnPacketDbUpdateMemberInfo(const Repeated<Protocol::MemberInfo> &members) const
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

void UserRecords::OnPacketDbUpdatePartyProcess(const Repeated<Protocol::PartyProcessInfo> &counters) const
{
	_user._partyProcess.clear();
	for(const auto &counter : counters) {
		const std::string &owner = counter.CharacterId().empty() ? "party" : counter.CharacterId();
		_user._partyProcess[owner][counter.PartyProcessType()] = counter.Count();
	}
}

void UserRecords::OnPacketDbUpdateBlocks(const Arrived<DBBlock> &blocks) const
{
	if(!_user.CurrentCharacter())
		return;
	for(const DBBlock *record : blocks) {
		// Only the server's own spelling counts.
		const std::string &proc = record->Proc(), &id = record->BlockCharacterId();
		if(proc == "delete" || proc == "update")
			_user.BlockDict.Remove(id);
		if(proc == "load" || proc == "add" || proc == "update")
			_user.BlockDict.Add(id, std::make_shared<DBBlock>(*record));
	}
}

void UserRecords::OnPacketDbUpdateFriendInfos(const Arrived<Protocol::FriendInfo> &infos) const
{
	for(const Protocol::FriendInfo *info : infos) {
		if(!info->HasFriend() || !info->HasCharacter())
			continue;
		if(HasProc(info->Friend(), "delete"))
			_user.RemoveFriendInfo(info->Friend().Dbid());
		else
			_user.AddFriendInfo(std::make_shared<Protocol::FriendInfo>(*info));
	}
	_user.OnFriendInfoUpdate();
}

void UserRecords::OnPacketDbUpdateFriends(const Arrived<DBFriend> &friends) const
{
	for(const DBFriend *record : friends)
		if(HasProc(*record, "delete"))
			_user.RemoveFriendInfo(record->Dbid());
		else
			_user.UpdateFriendInfo(*record);
	_user.OnFriendInfoUpdate();
}

void UserRecords::OnPacketDbUpdateSeason(const Repeated<DBSeason> &seasons) const
{
	_user.Seasons.clear();
	for(const DBSeason &season : seasons)
		_user.Seasons.push_back(std::make_shared<DBSeason>(season));
	_user.OnSeasonUpdate(_user.Seasons);
}

// Dungeons and the arena

void UserRecords::OnPacketDbUpdateInstanceProcesses(const Arrived<DBInstanceProcess> &runs) const
{
	for(const DBInstanceProcess *record : runs) {
		const std::string &setting = record->DungeonSettingId();
		std::erase_if(_user.InstanceProcesses, [&setting](const auto &run) { return run->DungeonSettingId() == setting; });
		_user.InstanceDungeonMap.Remove(setting);
		if(!HasProc(*record, "delete")) {
			_user.InstanceProcesses.push_back(std::make_shared<DBInstanceProcess>(*record));
			_user.InstanceDungeonMap.Add(setting, _user.InstanceProcesses.back());
		}
		if(record->Complete() && record->DungeonUid() == UidOf("instance_dungeon.chapter.4"))
			_user.SendAnalyticEvent(AnalyticEvent::Ch4Mithril);
	}
	_user.OnInstanceProcessUpdate();
}

void UserRecords::OnPacketDbUpdateInstanceRifts(const Arrived<DBInstanceRift> &rifts) const
{
	// A list is whole as far as the oldest rift goes.
	auto &held = _user.InstanceRiftList;
	const auto isOldest = [&held](const DBInstanceRift *rift) {
		return !rift->Dbid().empty() && rift->Dbid() == held[0]->Dbid();
	};
	if(rifts.IsList && !held.empty() && std::none_of(rifts.begin(), rifts.end(), isOldest))
		held.erase(held.begin());
	Merge(held, rifts);
	_user.OnInstanceProcessUpdate();
}

void UserRecords::OnPacketDbUpdateExplorations(const Arrived<DBExploration> &explorations) const
{
	for(const DBExploration *const &record : explorations) {
		Merge(_user.Explorations, std::span(&record, 1), NeedsId);
		std::stable_sort(_user.Explorations.begin(), _user.Explorations.end(),
		                 [](const auto &x, const auto &y) { return SortExploration(*x, *y); });
		_user.ResetExplorationPush();
		_user.OnExplorationUpdate(_user.Explorations);
	}
}

void UserRecords::OnPacketDbUpdateArenaInfo(const Arrived<DBArenaInfo> &infos) const
{
	for(const DBArenaInfo *record : infos)
		if(const std::string &proc = record->Proc(); proc == "delete")
			_user.MyArenaInfo = nullptr;
		else if(proc == "load" || proc == "add" || proc == "update")
			_user.MyArenaInfo = std::make_shared<DBArenaInfo>(*record);
}

} // namespace Tavro
