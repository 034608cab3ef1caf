#include "DevServer/Requests/Requests.h"

#include "DevServer/Requests/Company.h"
#include "DevServer/Requests/Rankings.h"
#include "DevServer/Requests/Tries.h"
#include "Rules/Loadouts.h"
#include "Rules/Possessions.h"
#include "Rules/Prices.h"
#include "Rules/Social.h"
#include "Utils/TavroTime.h"

namespace Tavro::StandIn {

using namespace Protocol;

namespace {

constexpr uint64_t TutorialUid = UidOf("guide_tutorial.begin");
constexpr const char *WornIds[] = {"weaponId", "armorId", "helmetId", "cloakId", "gauntletId", "bootsId"};

/// Copies four numbered fields, such as "skill0Uid" to "skill3Uid", to those of another name in another message.
void CopyFields(const google::protobuf::Message &from, google::protobuf::Message &to, const std::string &prefix,
                const std::string &ending, const std::string &toPrefix, const std::string &toEnding)
{
	for(int i = 0; i < 4; ++i) {
		const auto *source = from.GetDescriptor()->FindFieldByName(prefix + std::to_string(i) + ending);
		const auto *target = to.GetDescriptor()->FindFieldByName(toPrefix + std::to_string(i) + toEnding);
		if(source->cpp_type() == google::protobuf::FieldDescriptor::CPPTYPE_STRING)
			to.GetReflection()->SetString(&to, target, from.GetReflection()->GetString(from, source));
		else
			to.GetReflection()->SetUInt64(&to, target, from.GetReflection()->GetUInt64(from, source));
	}
}

/// Writes a character's loadout to a place of a formation.
void WriteLoadout(google::protobuf::Message &formation, int place, const std::string &characterId, const LoadoutNames &names)
{
	const auto field = [&](const std::string &ending) {
		return formation.GetDescriptor()->FindFieldByName("character" + std::to_string(place) + ending);
	};
	const auto &reflection = *formation.GetReflection();
	reflection.SetString(&formation, field("Id"), characterId);
	for(size_t i = 0; i < 4; ++i) {
		const std::string number = std::to_string(i);
		reflection.SetUInt64(&formation, field("Skill" + number + "Uid"), names.SkillUids[i]);
		reflection.SetString(&formation, field("Slot" + number + "Id"), names.SlotIds[i]);
		reflection.SetUInt64(&formation, field("Relic" + number + "Uid"), names.RelicUids[i]);
	}
}

/// Changes the loadout of a character who has a place in the formation.
void ChangeLoadout(google::protobuf::Message &formation, const CharacterSkillRelicSet &set)
{
	for(int i = 0; i < 4; ++i) {
		const std::string place = "character" + std::to_string(i);
		const auto *id = formation.GetDescriptor()->FindFieldByName(place + "Id");
		if(set.CharacterId().empty() || formation.GetReflection()->GetString(formation, id) != set.CharacterId())
			continue;
		std::array<uint64_t, 4> skillUids = GetNames(formation, set.CharacterId())->SkillUids;
		CopyFields(set, formation, "skill", "Uid", place + "Skill", "Uid");
		CopyFields(set, formation, "relic", "Uid", place + "Relic", "Uid");
		if(!set.Skill0Slot().empty()) {
			CopyFields(set, formation, "skill", "Slot", place + "Slot", "Id");
			continue;
		}
		// Players know only their own slots, and send none for their companions. A skill that was moved keeps its practice.
		LoadoutNames names = *GetNames(formation, set.CharacterId());
		for(size_t to = 0; to < 4; ++to)
			if(const auto from = size_t(std::ranges::find(skillUids, names.SkillUids[to]) - skillUids.begin());
			   names.SkillUids[to] && from < 4) {
				std::swap(skillUids[from], skillUids[to]);
				std::swap(names.SlotIds[from], names.SlotIds[to]);
			}
		WriteLoadout(formation, i, set.CharacterId(), names);
	}
}

/// Whether saving the loadout would leave the formation as it is.
bool HasLoadout(DBSchema::DBCharacterCoPartySetting formation, const CharacterSkillRelicSet &set)
{
	const auto former = GetNames(formation, set.CharacterId());
	ChangeLoadout(formation, set);
	return former && GetNames(formation, set.CharacterId()) == former;
}

/// A character cannot be deleted while it has party members, or paid goods in its mail.
std::optional<ResponseInfo::ErrorCode> FindObstacleToDeletion(Ledger &ledger, const Hero &hero)
{
	if(ledger.PartyOf(hero).size() > 1)
		return ResponseInfo::ER_CHARACTER_DELETE_PARTY;
	if(std::ranges::any_of(hero.Mail.Mails(), [](const auto &mail) { return mail.IsProductMail() && HasReward(mail); }))
		return ResponseInfo::ER_CHARACTER_DELETE_MAIL;
	return std::nullopt;
}

} // namespace

void MatchFormations(Ledger &ledger, Hero &hero)
{
	const auto match = [members = ledger.PartyOf(hero)](auto &formation, bool isForBosses = false) {
		std::array<std::pair<std::string, LoadoutNames>, 4> places;
		for(size_t i = 0; i < members.size(); ++i) {
			const std::string &id = members[i]->Id();
			const LoadoutNames own = GetNames(members[i]->State.CharacterSetting());
			auto names = GetNames(formation, id);
			// A newcomer brings his own loadout for bosses.
			if(!names && isForBosses)
				names = GetNames(members[i]->State.CharacterCoPartySetting(), id);
			places[i] = {id, names.value_or(own)};
			// In older players' files, a companion's save has wiped the slots.
			if(places[i].second.SlotIds[0].empty())
				places[i].second.SlotIds = own.SlotIds;
		}
		for(int i = 0; i < 4; ++i)
			WriteLoadout(formation, i, places[i].first, places[i].second);
	};
	match(*hero.State.MutableCharacterCoPartySetting(), true);
	match(*hero.State.MutableCharacterSoloPartySetting());
	match(*hero.State.MutableCharacterSoloOffenceSetting());
	match(*hero.State.MutableCharacterSoloDefenceSetting());
}

void Outfit(Context &context, Hero &hero)
{
	ResCharacterSelect &state = hero.State;
	DBSchema::DBCharacter &character = *state.MutableCharacter();
	const auto *info = GameDataManager::GetData<GameData::CharacterInfoSpec>(character.Uid());
	if(!info)
		throw Refusal{ResponseInfo::ER_TAVRO_ERROR};
	Ledger &ledger = context.Ledger;

	DBSchema::DBCharacterSetting &setting = *state.MutableCharacterSetting();
	setting.SetProc("load");
	setting.SetDbid(ledger.NewId("L"));
	character.SetDefaultSettingId(setting.Dbid());
	for(const uint64_t skillUid : info->InitialSkillUids())
		context.Server.Gifts.AddSkill(hero, skillUid);
	for(int i = 0; i < 4; ++i) {
		DBSchema::DBSkillSlot &slot = *state.AddSkillSlots();
		slot.SetProc("load");
		slot.SetDbid(ledger.NewId("T"));
		slot.SetCharacterId(hero.Id());
		slot.SetMastery(1);
		slot.SetMaxMastery(GetMaxMastery(character));
		slot.SetGrade(1);
		const std::string place = "skill" + std::to_string(i);
		const auto *fields = setting.GetDescriptor();
		setting.GetReflection()->SetString(&setting, fields->FindFieldByName(place + "Slot"), slot.Dbid());
		if(i < state.Skills().size())
			setting.GetReflection()->SetUInt64(&setting, fields->FindFieldByName(place + "Uid"), state.Skills()[i].BaseUid());
	}
	const auto form = [&](auto &record) {
		record.SetProc("load");
		record.SetDbid(ledger.NewId("L"));
		WriteLoadout(record, 0, hero.Id(), GetNames(setting));
	};
	form(*state.MutableCharacterSoloPartySetting());
	form(*state.MutableCharacterCoPartySetting());
	form(*state.MutableCharacterSoloOffenceSetting());
	form(*state.MutableCharacterSoloDefenceSetting());

	// The lowest grade of each kind of equipment for the class.
	for(int type = GameData::ET_Weapon; type <= GameData::ET_Boots; ++type) {
		const GameData::EquipSpec *plainest = nullptr;
		for(const auto *equip : GameDataManager::GetDataList<GameData::EquipSpec>())
			if(equip->type() == type && equip->ClassType() == info->ClassType() &&
			   (!plainest || equip->EquipGrade() < plainest->EquipGrade()))
				plainest = equip;
		if(DBSchema::DBEquip *equip = plainest ? context.Server.Gifts.AddEquip(hero, plainest->Uid()) : nullptr) {
			// What he wears is no find.
			equip->SetCheck(true);
			character.GetReflection()->SetString(&character, character.GetDescriptor()->FindFieldByName(WornIds[type - 1]),
			                                     equip->Dbid());
		}
	}

	DBSchema::DBAdventure &adventure = *state.MutableAdventure();
	adventure.SetProc("load");
	adventure.SetDbid(ledger.NewId("A"));
	adventure.SetUserId(character.UserId());
	adventure.SetCharacterId(hero.Id());
	for(const auto *chapter : GameDataManager::GetDataList<GameData::ChapterInfoSpec>()) {
		adventure.SetMaxChapterUid(chapter->Uid());
		adventure.SetMaxDungeonUid(chapter->AdventureDungeonUid());
		if(const auto *dungeon = GameDataManager::GetData<GameData::AdventureDungeonInfoSpec>(chapter->AdventureDungeonUid()))
			adventure.SetMaxStageUid(UidOf(dungeon->StagePrefix(), ".", 1));
		break;
	}
	FoundParty(context.Server, hero);
	adventure.SetPartyId(hero.PartyId());
}

void Pay(Context &context, const google::protobuf::RepeatedPtrField<GameData::Currency> &price)
{
	const auto *entry = ChoosePrice(price, context.Character().BlueGem());
	if(!entry)
		return;
	int64_t owned = GetMoney(context.Character(), entry->type());
	if(entry->type() == GameData::Currency_Uid)
		owned = GetHolding(context.State().Items(), entry->Uid()).Count;
	if(owned < entry->Value())
		throw Refusal{ResponseInfo::ER_ITEM_NOT_ENOUGH};
	if(entry->type() == GameData::Currency_Uid)
		context.Server.Gifts.AddItem(*context.Hero, entry->Uid(), -int64_t(entry->Value()));
	else
		AddMoney(context.Character(), entry->type(), -int64_t(entry->Value()));
}

void PayMaterials(Context &context, const std::vector<Material> &materials)
{
	for(const Material &material : materials) {
		if(GetHolding(context.State().Items(), material.Uid).Count < int64_t(material.Count))
			throw Refusal{ResponseInfo::ER_ITEM_NOT_ENOUGH};
		context.Server.Gifts.AddItem(*context.Hero, material.Uid, -int64_t(material.Count));
	}
}

GameData::ClassType ClassOf(const Context &context)
{
	const auto *info = GameDataManager::GetData<GameData::CharacterInfoSpec>(context.Character().Uid());
	return info ? info->ClassType() : GameData::CT_None;
}

bool IsFirst(Context &context, bool isAsked, const std::string &action)
{
	const auto &done = context.Character().FirstActions();
	if(!isAsked || std::find(done.begin(), done.end(), action) != done.end())
		return false;
	context.Character().AddFirstActions(action);
	return true;
}

void AddCharacterRequests(GameServer &server)
{
	server.On<ReqUserCheckDelete>(
	    [](Context &context, const auto &, ResUserCheckDelete &answer) {
		    for(const Hero *hero : context.Ledger.HeroesOf(*context.Account))
			    if(const auto obstacle = FindObstacleToDeletion(context.Ledger, *hero)) {
				    CharacterDeleteState &state = *answer.AddCharacterDeleteStates();
				    state.SetCharacterNickname(hero->State.Character().Nickname());
				    state.SetErrorCode(*obstacle);
			    }
	    },
	    GameServer::Asker::Account);
	server.On<ReqCharacterNew>(
	    [](Context &context, const ReqCharacterNew &request, ResCharacterNew &answer) {
		    const std::string &name = request.Nickname();
		    const auto length = std::count_if(name.begin(), name.end(), [](char byte) { return (byte & 0xC0) != 0x80; });
		    if(length < 2 || length > 12)
			    throw Refusal{ResponseInfo::ER_WRONG_LEN_CHAR_NAME};
		    // Blanks at its ends would make a name that nobody sees, or one that looks like another's.
		    if(TavroString::Trim(name) != name)
			    throw Refusal{ResponseInfo::ER_BANNED_CHAR_CHAR_NAME};
		    for(const auto &[id, hero] : context.Ledger.Heroes)
			    if(hero.State.Character().Nickname() == request.Nickname())
				    throw Refusal{ResponseInfo::ER_DUPLICATE_NICKNAME};
		    Hero hero;
		    DBSchema::DBCharacter &character = *hero.State.MutableCharacter();
		    character.SetProc("load");
		    character.SetDbid(context.Ledger.NewId("C"));
		    character.SetUserId(context.Account->Id());
		    character.SetUid(request.Uid());
		    // The league may have ended while the player was looking for a name.
		    if(request.LeagueId() == RunningLeague().Dbid())
			    character.SetLeagueId(request.LeagueId());
		    character.SetNickname(request.Nickname());
		    character.SetSkipTutorial(request.SkipTutorial());
		    character.SetGrade(1);
		    character.SetLevel(1);
		    character.SetGold(10'000);
		    character.SetBlueGem(1'000);
		    character.SetActive(true);
		    *hero.State.MutableUser() = context.Account->State.User();
		    Outfit(context, hero);
		    if(request.SkipTutorial()) {
			    TutorialProcess &lesson = *hero.State.AddTutorialProcesses();
			    lesson.SetUid(TutorialUid);
			    lesson.SetDone(true);
		    }
		    context.Server.Weigh(hero);
		    *answer.MutableCharacter() = character;
		    context.Ledger.Heroes[hero.Id()] = std::move(hero);
	    },
	    GameServer::Asker::Account);
	server.On<ReqCharacterDelete>([](Context &context, const auto &, ResCharacterDelete &answer) {
		DBSchema::DBUser &user = *context.Account->State.MutableUser();
		if(user.CharacterDeleteResetTimestamp() >= TavroTime::UtcNowULong())
			throw Refusal{ResponseInfo::ER_CHARACTER_DELETE_TIME};
		if(const auto obstacle = FindObstacleToDeletion(context.Ledger, *context.Hero))
			throw Refusal{*obstacle};
		user.SetCharacterDeleteResetTimestamp(TavroTime::UtcNowULong() + Day);
		*answer.MutableUser() = context.Account->State.User();
		*answer.MutableCharacter() = context.Character();
		answer.MutableCharacter()->SetProc("delete");
		context.Ledger.Heroes.erase(std::string(context.Hero->Id()));
		context.Hero = nullptr;
	});
	server.On<ReqCharacterSelect>([](Context &context, const auto &, ResCharacterSelect &answer) {
		context.Account->State.MutableUser()->SetCurrentCharacterId(context.Hero->Id());
		answer.SetIsTodayNewConnect(context.State().IsTodayNewConnect());
		context.State().SetIsTodayNewConnect(false);
		if(const uint64_t since = PayIdleTime(context))
			answer.MutableAdventure()->SetIdleStartTimestamp(since);
		// The game may have been closed between the start of a fight and its result.
		SettleTries(context);
		context.Character().SetActiveTimestamp(TavroTime::UtcNowULong());
		context.Character().SetActive(true);
		TellLeagueRanks(context, answer);
	});
	server.Show<ReqCharacterCheck, ReqCharacterGetTutorialProcess>();
	server.On<ReqCharacterGetSetting>([](Context &context, const auto &, ResCharacterGetSetting &answer) {
		*answer.MutableSkillSlots() = context.State().SkillSlots();
		context.Hero->ReplacedLoadouts.clear();
	});

	server.On<ReqCharacterEquip>([](Context &context, const ReqCharacterEquip &request, auto &) {
		for(const char *worn : WornIds) {
			const std::string id = request.GetReflection()->GetString(request, request.GetDescriptor()->FindFieldByName(worn));
			if(id.empty())
				continue;
			Find(context.State().Equips(), id);
			context.Character().GetReflection()->SetString(&context.Character(),
			                                               context.Character().GetDescriptor()->FindFieldByName(worn), id);
		}
	});
	server.On<ReqCharacterUnequip>([](Context &context, const ReqCharacterUnequip &request, auto &) {
		for(const char *worn : WornIds)
			if(request.GetReflection()->GetBool(request, request.GetDescriptor()->FindFieldByName(worn)))
				context.Character().GetReflection()->ClearField(&context.Character(),
				                                                context.Character().GetDescriptor()->FindFieldByName(worn));
	});
	server.On<ReqCharacterSkill>([](Context &context, const ReqCharacterSkill &request, auto &) {
		CopyFields(request, *context.State().MutableCharacterSetting(), "skill", "Uid", "skill", "Uid");
	});
	server.On<ReqCharacterRelic>([](Context &context, const ReqCharacterRelic &request, auto &) {
		CopyFields(request, *context.State().MutableCharacterSetting(), "relic", "Uid", "relic", "Uid");
	});
	server.On<ReqCharacterSetting>([](Context &context, const ReqCharacterSetting &request, auto &) {
		DBSchema::DBCharacterSetting &setting = *context.State().MutableCharacterSetting();
		CopyFields(request.CharacterSkillRelicSet(), setting, "skill", "Uid", "skill", "Uid");
		CopyFields(request.CharacterSkillRelicSet(), setting, "skill", "Slot", "skill", "Slot");
		CopyFields(request.CharacterSkillRelicSet(), setting, "relic", "Uid", "relic", "Uid");
	});
	const auto save = [](const auto &request, google::protobuf::Message &formation) {
		for(const CharacterSkillRelicSet &set : request.CharacterSkillRelicSets())
			ChangeLoadout(formation, set);
	};
	server.On<ReqCharacterSoloPartySetting>([=](Context &context, const auto &request, auto &) {
		save(request, *context.State().MutableCharacterSoloPartySetting());
	});
	server.On<ReqCharacterSoloOffenceSetting>([=](Context &context, const auto &request, auto &) {
		save(request, *context.State().MutableCharacterSoloOffenceSetting());
	});
	server.On<ReqCharacterSoloDefenceSetting>([=](Context &context, const auto &request, auto &) {
		save(request, *context.State().MutableCharacterSoloDefenceSetting());
	});
	server.On<ReqCharacterCoPartySetting>([](Context &context, const ReqCharacterCoPartySetting &request, auto &) {
		DBSchema::DBCharacterCoPartySetting &shared = *context.State().MutableCharacterCoPartySetting();
		for(Hero *member : context.Ledger.PartyOf(*context.Hero))
			if(member != context.Hero)
				member->ReplacedLoadouts.push_back(shared);
		// The request has the whole party's loadouts. Others may have changed those that the player has left alone.
		for(const CharacterSkillRelicSet &set : request.CharacterSkillRelicSets())
			if(std::ranges::none_of(context.Hero->ReplacedLoadouts, [&](const auto &old) { return HasLoadout(old, set); }))
				ChangeLoadout(shared, set);
		context.Hero->ReplacedLoadouts.clear();
	});

	server.On<ReqCharacterSaveSettingItem>([](Context &context, const auto &request, auto &) {
		Put(*context.State().MutableSettingItems(), request.SettingItem());
	});
	const auto finishGuide = [](Context &context, uint64_t uid) {
		for(const TutorialProcess &process : context.State().TutorialProcesses())
			if(process.Uid() == uid)
				return;
		TutorialProcess &process = *context.State().AddTutorialProcesses();
		process.SetUid(uid);
		process.SetDone(true);
		if(const auto *guide = GameDataManager::GetData<GameData::GuideInfoSpec>(uid))
			context.Server.Gifts.AddReward(*context.Hero, guide->RewardUid());
		// An account that has finished the tutorial may skip it with its next character.
		if(uid == TutorialUid)
			context.Account->State.MutableUser()->SetCanSkipTutorial(true);
	};
	server.On<ReqCharacterSaveTutorialProcess>([=](Context &context, const ReqCharacterSaveTutorialProcess &request, auto &) {
		finishGuide(context, request.TutorialUid());
	});
	server.On<ReqCharacterSetTutorialProcess>([=](Context &context, const ReqCharacterSetTutorialProcess &request, auto &) {
		for(const TutorialProcess &process : request.TutorialProcesses())
			finishGuide(context, process.Uid());
	});

	const auto fill = [](DBSchema::DBCharacterPreset &preset, const auto &request) {
		preset.SetPresetName(request.PresetName());
		if(request.HasCharacterSkillRelicSet()) {
			CopyFields(request.CharacterSkillRelicSet(), preset, "skill", "Uid", "skill", "Uid");
			CopyFields(request.CharacterSkillRelicSet(), preset, "relic", "Uid", "relic", "Uid");
		}
	};
	server.Show<ReqPresetList>();
	server.On<ReqPresetNew>([=](Context &context, const ReqPresetNew &request, auto &) {
		DBSchema::DBCharacterPreset &preset = *context.State().AddCharacterPresets();
		preset.SetProc("load");
		preset.SetDbid(context.Ledger.NewId("Q"));
		const std::string &owner = request.CharacterSkillRelicSet().CharacterId();
		preset.SetPresetCharacterId(owner.empty() ? context.Hero->Id() : owner);
		fill(preset, request);
	});
	server.On<ReqPresetEdit>([=](Context &context, const ReqPresetEdit &request, auto &) {
		fill(Find(*context.State().MutableCharacterPresets(), request.PresetId()), request);
	});
	server.On<ReqPresetDelete>([](Context &context, const ReqPresetDelete &request, auto &) {
		RemoveIf(*context.State().MutableCharacterPresets(),
		         [&](const auto &preset) { return preset.Dbid() == request.PresetId(); });
	});
	server.On<ReqCharacterInfo>([](Context &context, const ReqCharacterInfo &request, ResCharacterInfo &answer) {
		const Hero *target = context.Ledger.FindHero(request.TargetCharacterId());
		if(!target)
			throw Refusal{ResponseInfo::ER_USER_NOT_EXISTS};
		const MemberInfo member = context.Server.Describe(*target);
		UserCharacterInfo &info = *answer.MutableUserCharacterInfo();
		*info.MutableCharacter() = member.Character();
		*info.MutableCharacterSetting() = member.CharacterSetting();
		*info.MutableEquips() = member.Equips();
		// Only the skills, slots and relics in use, with an empty record for each empty place.
		const Loadout used =
		    FindLoadout(GetNames(member.CharacterSetting()), member.Skills(), member.SkillSlots(), member.Relics());
		const auto list = [](const auto &places, auto &records) {
			for(const auto &record : places)
				if(auto &added = *records.Add(); record)
					added = *record;
		};
		list(used.Skills, *info.MutableSkills());
		list(used.Slots, *info.MutableSkillSlots());
		list(used.Relics, *info.MutableRelics());
		*info.MutableParty() = Introduce(context, target->State.Party());
		for(const DBSchema::DBFriend &record : context.State().Friends())
			if(record.FriendCharacterId() == target->Id())
				info.SetIsFriend(record.State() == "friend");
		info.SetMaxChapterUid(target->State.Adventure().MaxChapterUid());
		info.SetMaxDungeonUid(target->State.Adventure().MaxDungeonUid());
		info.SetMaxStageUid(target->State.Adventure().MaxStageUid());
		for(const Hero *one : context.Ledger.PartyOf(*target))
			*info.AddMembers() = one->State.Character();
	});
}

} // namespace Tavro::StandIn
