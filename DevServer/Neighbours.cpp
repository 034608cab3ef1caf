#include "DevServer/Neighbours.h"

#include "DevServer/CombatServer.h"
#include "DevServer/Requests/Company.h"
#include "DevServer/Requests/Requests.h"
#include "Rules/Parties.h"
#include "Rules/Social.h"
#include "Utils/TavroString.h"
#include "Utils/TavroTime.h"

namespace Tavro::StandIn {

using namespace GameData;

/// A player who has been away this long counts as inactive.
static constexpr uint64_t Gone = 7 * Day;

struct Neighbours::Person {
	const char *Name;
	ClassType Class;
	int Level, Chapter, Stage;
	uint64_t Away;
};

const Neighbours::Person Neighbours::People[] = {{"Maren", CT_Druid, 64, 3, 9, 0},
                                                 {"Tobiah", CT_Warrior, 62, 3, 9, 20 * Minute},
                                                 {"Quill", CT_Mage, 59, 3, 7, 3 * Hour},
                                                 {"Isolde", CT_Mage, 96, 4, 16, 0},
                                                 {"Garrick", CT_Warrior, 98, 4, 16, 0},
                                                 {"Nettle", CT_Rogue, 94, 4, 15, 2 * Hour},
                                                 {"달빛여우", CT_Druid, 95, 4, 16, Day},
                                                 {"Osric", CT_Warrior, 38, 2, 12, 12 * Day},
                                                 {"Pimm", CT_Rogue, 35, 2, 12, 40 * Minute},
                                                 {"Saffron", CT_Rogue, 71, 3, 18, 0},
                                                 {"Yarrow", CT_Druid, 69, 3, 17, 5 * Hour},
                                                 {"Wren", CT_Rogue, 58, 3, 6, 0},
                                                 {"Fennick", CT_Mage, 33, 2, 8, 10 * Minute},
                                                 {"Bryony", CT_Druid, 61, 3, 4, 0},
                                                 {"Dunstan", CT_Warrior, 6, 1, 7, 0},
                                                 {"별지기", CT_Mage, 9, 1, 14, 2 * Day}};

struct Neighbours::Band {
	const char *Name, *Desc;
	/// The captain first.
	std::vector<const char *> Members;
	PartyEntry Entry;
};

/// The password of the closed party, which its description tells.
static constexpr const char *Password = "moth";

const Neighbours::Band Neighbours::Bands[] = {
    {"Ember Watch", "Evenings, mostly. We wait for stragglers.", {"Maren", "Tobiah", "Quill"}, PartyEntry::Free},
    {"The Long Wick", "Daily challenges, no excuses.", {"Isolde", "Garrick", "Nettle", "달빛여우"}, PartyEntry::Request},
    {"Slow and Warm", "Our captain went to fetch firewood.", {"Osric", "Pimm"}, PartyEntry::Request},
    {"Night Shift", "Friends only. The word is moth.", {"Saffron", "Yarrow"}, PartyEntry::Password}};

static constexpr std::pair<const char *, const char *> Talk[] = {
    {"Wren", "Anybody need a rogue? I bring my own bandages."},
    {"Maren", "Ember Watch is out again. Wave if you see our lanterns."},
    {"Dunstan", "How do I get past the big rat?"},
    {"Isolde", "Look at its element first, then pick your skills."},
    {"Garrick", "And never take apart what you could combine."},
    {"Saffron", "Three legendary boots in a row. I have two feet."},
    {"Bryony", "Healer here, chapter three. I only fall asleep sometimes."},
    {"Dunstan", "It worked, thank you!"}};

static constexpr const char *Replies[] = {"Good to hear from you!", "Ha! Tell me more at the inn.", "See you on the road."};

Hero *Neighbours::Find(std::string_view name) const
{
	for(auto &[id, hero] : _game.Ledger.Heroes)
		if(hero.State.Character().Nickname() == name && IsNeighbour(&hero))
			return &hero;
	return nullptr;
}

bool Neighbours::IsNeighbour(const Hero *hero) const
{
	return hero && !_game.Ledger.Accounts.contains(hero->State.Character().UserId());
}

// ---- The bots

void Neighbours::MoveIn()
{
	if(std::exchange(_hasMovedIn, true))
		return;
	if(_game.Combat)
		_game.Combat->Crowds = {41, 66, 93, 57, 23, 8};
	if(Find(People[0].Name)) {
		for(const auto &[id, hero] : _game.Ledger.Heroes)
			_welcomed.insert(id);
		return;
	}
	for(const Person &person : People)
		Add(person);
	for(const Band &band : Bands)
		Form(band);
}

void Neighbours::Add(const Person &person)
{
	const std::string id = _game.Ledger.NewId("C");
	Hero &hero = _game.Ledger.Heroes[id];
	DBSchema::DBUser &user = *hero.State.MutableUser();
	user.SetDbid(_game.Ledger.NewId("U"));
	user.SetNickname(person.Name);
	DBSchema::DBCharacter &character = *hero.State.MutableCharacter();
	character.SetProc("load");
	character.SetDbid(id);
	character.SetUserId(user.Dbid());
	character.SetUid(UidOf("character.pc.", int(person.Class)));
	character.SetNickname(person.Name);
	character.SetLevel(person.Level);
	character.SetGrade(1 + person.Level / 10);
	character.SetActive(person.Away < Gone);
	Context context{_game, _game.Ledger, nullptr, &hero};
	Outfit(context, hero);

	// Equipment and skills match the chapter that the bot has reached.
	const std::string kind(TavroString::GetClassKeyword(uint32_t(person.Class)));
	for(int place = 0; const std::string slot : {"weapon", "armor", "helmet", "cloak", "gauntlet", "boots"}) {
		const int grade = std::max(1, 2 * person.Chapter - 1 - (person.Level + place++) % 3);
		if(DBSchema::DBEquip *equip = _game.Gifts.AddEquip(hero, UidOf("equip." + kind + ".road." + slot + ".", grade)))
			character.GetReflection()->SetString(&character, character.GetDescriptor()->FindFieldByName(slot + "Id"),
			                                     equip->Dbid());
	}
	for(DBSchema::DBSkill &skill : *hero.State.MutableSkills())
		skill.SetLevel(1 + person.Level / 12);

	const auto *chapter = GameDataManager::GetData<ChapterInfoSpec>(UidOf("chapter.", person.Chapter));
	if(const auto *road =
	       chapter ? GameDataManager::GetData<AdventureDungeonInfoSpec>(chapter->AdventureDungeonUid()) : nullptr) {
		hero.State.MutableAdventure()->SetMaxChapterUid(chapter->Uid());
		hero.State.MutableAdventure()->SetMaxDungeonUid(road->Uid());
		hero.State.MutableAdventure()->SetMaxStageUid(UidOf(road->StagePrefix(), ".", person.Stage));
		FoundParty(_game, hero);
	}
	_game.Weigh(hero);
}

void Neighbours::Form(const Band &band)
{
	Hero &captain = *Find(band.Members[0]);
	DBSchema::DBParty &party = *captain.State.MutableParty();
	party.SetName(band.Name);
	party.SetDesc(band.Desc);
	if(band.Entry == PartyEntry::Request)
		party.SetAcceptType("PPAT_Manual");
	if(band.Entry == PartyEntry::Password) {
		party.SetExposeType("PET_Private");
		party.SetPrivatePassword(Password);
	}
	if(band.Members.size() > 2)
		party.AddManagerIds(Find(band.Members[1])->Id());
	for(const char *name : band.Members) {
		Hero &member = *Find(name);
		if(&member != &captain)
			Admit(_game, member, std::string(captain.PartyId()));
		CountProcess(member, PProcessT_Challenge, uint32_t(2 + member.State.Character().Level() % 8));
		CountProcess(member, PProcessT_AutoHunting, uint32_t(1 + member.State.Character().Level() % 4));
		_game.ShareParty(member);
	}
}

// ---- Their behaviour

void Neighbours::Update()
{
	const uint64_t now = TavroTime::UtcNowULong();
	if(!_hasMovedIn)
		return;
	for(auto &[id, hero] : _game.Ledger.Heroes)
		if(!IsNeighbour(&hero) && !_game.Ledger.LanguageOf(hero).empty() && _welcomed.insert(id).second)
			Welcome(hero);
	if(now - _lastLook < 1000)
		return;
	_lastLook = now;
	for(const Person &person : People)
		if(Hero *hero = Find(person.Name))
			hero->State.MutableCharacter()->SetActiveTimestamp(now - person.Away);
	for(auto &[id, hero] : _game.Ledger.Heroes) {
		AnswerParties(hero);
		if(IsNeighbour(&hero))
			continue;
		AnswerFriends(hero);
		AnswerNotes(hero);
		DBSchema::DBCharacter &character = *hero.State.MutableCharacter();
		if(_game.Combat && _game.Combat->IsOnline(id))
			character.SetActiveTimestamp(now);
		// Whoever has never played has no time yet.
		character.SetActive(!character.ActiveTimestamp() || ElapsedMs(now, character.ActiveTimestamp()) < Gone);
	}
	if(now - _lastTalk < Silence || !_game.Combat || !_game.Combat->Arrivals)
		return;
	_lastTalk = now;
	const auto &[name, line] = Talk[_talks++ % std::size(Talk)];
	if(const Hero *speaker = Find(name))
		_game.Combat->Say(*speaker, line);
}

void Neighbours::Welcome(Hero &player)
{
	Ledger &ledger = _game.Ledger;
	const auto post = [&](const char *letter, uint64_t age, std::initializer_list<const char *> rewards) {
		DBSchema::DBMail &mail = Post(ledger, player, letter);
		mail.SetReceiveTimestamp(mail.ReceiveTimestamp() - age);
		mail.SetDeleteTimestamp(mail.DeleteTimestamp() - age);
		for(const std::string_view reward : rewards)
			mail.AddRewardItems()->SetRewardItemUid(UidOf(reward));
	};
	post("welcome", 0, {"reward.gold.5000", "reward.bluegem.100", "reward.scroll.10", "reward.iron.30"});
	post("purse", 3 * Hour, {"reward.gold.1000"});
	post("milestone", 2 * Day, {});

	for(const char *name : {"Maren", "Isolde", "Pimm"}) {
		SetFriend(ledger, player, *Find(name), "friend");
		SetFriend(ledger, *Find(name), player, "friend");
	}
	for(const char *name : {"Wren", "Dunstan"}) {
		SetFriend(ledger, player, *Find(name), "requested");
		SetFriend(ledger, *Find(name), player, "request");
	}
	SendNote(ledger, *Find("Isolde"), player, "Saw your lantern on the road. Welcome!");
	// Another hero of the same player may have taken the last place.
	if(Hero &maren = *Find("Maren"); GetMemberCount(maren.State.Party()) < 4) {
		SendNote(ledger, maren, player, "We have a place free, if you like company.");
		SendNote(ledger, maren, player, "No hurry. The invitation lies with your party's things.");
		Invite(ledger, player, maren.PartyId());
	}
	for(const char *name : {"Bryony", "Fennick"})
		if(Hero &applicant = *Find(name); GetMemberCount(applicant.State.Party()) == 1)
			Apply(ledger, applicant, player.PartyId());
}

void Neighbours::AnswerParties(Hero &hero)
{
	const auto answer = [&](auto &asked, const auto &isTheirs) {
		const auto due = std::ranges::find_if(asked, [&](const auto &record) {
			return ElapsedMs(TavroTime::UtcNowULong(), record.Timestamp()) >= Hesitation && isTheirs(record.PartyId());
		});
		if(due == asked.end())
			return;
		const std::string partyId = due->PartyId();
		asked.erase(due);
		try {
			Admit(_game, hero, partyId);
			_game.HasChanged = true;
		}
		catch(const Refusal &) {
			// The party has filled up meanwhile.
		}
	};
	answer(hero.Invites, [&](const std::string &) { return IsNeighbour(&hero); });
	answer(hero.Applications, [&](const std::string &partyId) {
		return std::ranges::any_of(_game.Ledger.Heroes, [&](const auto &entry) {
			return entry.second.PartyId() == partyId && IsCaptain(entry.second.State.Party(), entry.first) &&
			       IsNeighbour(&entry.second);
		});
	});
}

void Neighbours::AnswerFriends(Hero &player)
{
	for(DBSchema::DBFriend &record : *player.State.MutableFriends()) {
		Hero *other = _game.Ledger.FindHero(record.FriendCharacterId());
		if(!IsNeighbour(other) || IsRequest(record))
			continue;
		record.SetState("friend");
		SetFriend(_game.Ledger, *other, player, "friend");
		BeginPresentDay(record);
		if(ElapsedMs(TavroTime::UtcNowULong(), other->State.Character().ActiveTimestamp()) < 5 * Minute)
			record.SetReceivePresent(true);
	}
}

void Neighbours::AnswerNotes(Hero &player)
{
	if(player.Mail.Notes().empty())
		return;
	const DBSchema::DBNote &last = *player.Mail.Notes().rbegin();
	Hero *other = _game.Ledger.FindHero(last.ReceiverCharacterId());
	if(IsNeighbour(other) && ElapsedMs(TavroTime::UtcNowULong(), last.SendTimestamp()) >= Hesitation)
		SendNote(_game.Ledger, *other, player, Replies[size_t(player.Mail.Notes().size()) % std::size(Replies)]);
}

} // namespace Tavro::StandIn
