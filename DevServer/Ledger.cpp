#include "DevServer/Ledger.h"

#include <algorithm>
#include <fstream>

namespace Tavro::StandIn {

Account *Ledger::FindAccount(const std::function<bool(const DBSchema::DBUser &)> &isWanted)
{
	for(auto &[id, account] : Accounts)
		if(isWanted(account.State.User()))
			return &account;
	return nullptr;
}

Hero *Ledger::FindHero(const std::string &id)
{
	const auto found = Heroes.find(id);
	return found == Heroes.end() ? nullptr : &found->second;
}

std::vector<Hero *> Ledger::HeroesOf(const Account &account)
{
	std::vector<Hero *> heroes;
	for(auto &[id, hero] : Heroes)
		if(hero.State.Character().UserId() == account.Id())
			heroes.push_back(&hero);
	return heroes;
}

std::vector<Hero *> Ledger::PartyOf(const Hero &hero)
{
	std::vector<Hero *> members;
	const DBSchema::DBParty &party = hero.State.Party();
	for(const std::string &id : {party.Character0Id(), party.Character1Id(), party.Character2Id(), party.Character3Id()})
		if(Hero *member = FindHero(id))
			members.push_back(member);
	return members;
}

std::string Ledger::LanguageOf(const Hero &hero) const
{
	const auto account = Accounts.find(hero.State.Character().UserId());
	return account == Accounts.end() ? "" : account->second.State.User().Lang();
}

// The file is a response envelope: accounts are stored as sign-in answers, characters as character-select answers, receipts as
// setting items.

bool Ledger::Load(const std::filesystem::path &file)
{
	std::ifstream in(file, std::ios::binary);
	if(!in)
		return !std::filesystem::exists(file);
	Protocol::ResMultiItems kept;
	if(!kept.ParseFromIstream(&in))
		return false;
	_lastId = kept.ResInfo().ResTimestamp();
	for(const auto &response : kept.Responses()) {
		for(const auto &receipt : response.UserSaveSettingItem().UserSettingItems())
			Receipts.emplace(receipt.Value(), receipt.Key());
		if(response.HasUserSignIn())
			Accounts[response.UserSignIn().User().Dbid()].State = response.UserSignIn();
		else if(response.HasCharacterSelect()) {
			Hero &hero = Heroes[response.CharacterSelect().Character().Dbid()] = Hero();
			hero.State = response.CharacterSelect();
			hero.Shops = response.ShopItemList();
			hero.Mail = response.MailList();
			hero.Arena = response.ArenaInfo();
			for(const auto &invite : response.PartyJoinInviteList().PartyInvites())
				hero.Invites.push_back(invite.PartyInvite());
			for(const auto &application : response.PartyJoinRequestList().PartyVolunteers())
				hero.Applications.push_back(application.PartyRequest());
		}
	}
	return true;
}

bool Ledger::Save(const std::filesystem::path &file) const
{
	Protocol::ResMultiItems kept;
	kept.MutableResInfo()->SetResTimestamp(_lastId);
	for(const auto &[id, account] : Accounts) {
		Protocol::ResUserSignIn &state = *kept.AddResponses()->MutableUserSignIn();
		state = account.State;
		state.clear_token();
	}
	for(const auto &[id, hero] : Heroes) {
		Protocol::Response &all = *kept.AddResponses();
		*all.MutableCharacterSelect() = hero.State;
		*all.MutableShopItemList() = hero.Shops;
		*all.MutableMailList() = hero.Mail;
		*all.MutableArenaInfo() = hero.Arena;
		for(const DBSchema::DBPartyInvite &invite : hero.Invites)
			*all.MutablePartyJoinInviteList()->AddPartyInvites()->MutablePartyInvite() = invite;
		for(const DBSchema::DBPartyRequest &application : hero.Applications)
			*all.MutablePartyJoinRequestList()->AddPartyVolunteers()->MutablePartyRequest() = application;
	}
	auto &receipts = *kept.AddResponses()->MutableUserSaveSettingItem();
	for(const auto &[productUid, text] : Receipts) {
		Protocol::SettingItem &receipt = *receipts.AddUserSettingItems();
		receipt.SetValue(int64_t(productUid));
		receipt.SetKey(text);
	}
	// Write and rename, so that a crash leaves the former file.
	const std::filesystem::path beside = file.string() + ".new";
	std::ofstream out(beside, std::ios::binary);
	if(!kept.SerializeToOstream(&out) || !out.flush())
		return false;
	std::error_code error;
	std::filesystem::rename(beside, file, error);
	return !error;
}

} // namespace Tavro::StandIn
