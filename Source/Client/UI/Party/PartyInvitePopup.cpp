/*
 * Fills the two tabs through which a party finds members: players to invite and players who have
 * applied. The invite tab sets its role filters from the classes already in the party, then loads
 * suggestions page by page as the player scrolls. The applicant tab loads its whole list in one
 * request and does so again after each answer. Choosing a tab fills its section afresh, so both
 * lists start over.
 */
#include "PartyInvitePopup.h"

#include "Client/Managers/RedDotManager.h"
#include "Client/UI/Party/PartySetupSection.h"
#include "Client/UI/Screens/OwnRequest.h"
#include "Client/UI/Social/SocialHelper.h"
#include "Engine/UI/CanvasGroup.h"
#include "GameDataManager/Tables/GameDataManager.h"
#include "Rules/Parties.h"
#include "Utils/PlatformLog.h"

using namespace Tavro::Protocol;

namespace Tavro {

DESCRIBE(PartyInviteSection, Component, OptionTanker, OptionDealer, OptionHealer, TankerIcon, DealerIcon, HealerIcon,
         PublicOption, ScrollView, Content, NoListMessage, Prefab, OnSearchUser, OnScroll)
DESCRIBE(ApplicantSection, Component, Content, NoListMessage, Prefab)
DESCRIBE(PartyInvitePopup, TavroPopup, PartyInviteSection, ApplicantSection, OnPartyInviteTab, OnApplicantTab)

static TakenRoles GetRolesOfOwnParty()
{
	// Members whose character isn't in the game data are skipped, so their role counts as not
	// taken.
	std::vector<GameData::ClassType> classes;
	for(const auto &member : UserManager::Instance()->MemberInfos)
		if(const auto *info = GameDataManager::GetData<GameData::CharacterInfoSpec>(member->Character().Uid()))
			classes.push_back(info->ClassType());
	return GetTakenRoles(classes);
}

void PartyInviteSection::Invalidate()
{
	SetActive(Prefab, false);
	InvalidateLater();
	// The second run sets the filters again, undoing a choice made in between. Its search does
	// nothing if the first request is still under way; otherwise it clears the list and loads it
	// anew.
	InvokeAfter(&PartyInviteSection::InvalidateLater, .2f);
}

void PartyInviteSection::InvalidateLater()
{
	JoinCondition::Offer(PublicOption);
	const auto offer = [](const Ref<Toggle> &option, const Ref<Image> &icon, bool isTaken) {
		// Changed without notifying, so the filters are all in place before the single search at
		// the end. If only the tank is taken, that option is off, locked and dimmed, and the
		// search asks for dealers and healers.
		option.If([=](Toggle &toggle) { toggle.SetIsOnWithoutNotify(!isTaken); });
		SetInteractable(option, !isTaken);
		SetColor(icon, isTaken ? TavroString::DimmedColor : Color());
	};
	const TakenRoles taken = GetRolesOfOwnParty();
	offer(OptionTanker, TankerIcon, taken.Tank);
	offer(OptionDealer, DealerIcon, taken.Dealer);
	offer(OptionHealer, HealerIcon, taken.Healer);
	OnSearchUser();
}

void PartyInviteSection::OnSearchUser()
{
	// The list must not be cleared during a request, or the answer to the old filters would land
	// in the new list.
	if(_more.IsUnderWay())
		return;
	_memberElems.Clear(Prefab);
	// Seeding the set with the player's own id makes the insert in More refuse it, so players
	// aren't offered themselves.
	_memberDic = {"", UserManager::Instance()->CharacterId};
	ScrollView.If([](ScrollArea &list) { list.SetVerticalPosition(1); });
	More();
}

void PartyInviteSection::More()
{
	if(_more.IsUnderWay())
		return;
	auto request = OwnRequest<ReqPartyCharacterSuggest>();
	request.SetLimit(Limit);
	// Only options that are switched on add a role; with all of them off the request names no
	// role.
	for(const auto &[option, role] :
	    {std::pair{OptionTanker, GameData::RT_Tanker}, {OptionDealer, GameData::RT_Dealer}, {OptionHealer, GameData::RT_Healer}})
		if(option && option->IsOn())
			request.AddFilterRole(role);
	request.SetFilterAuto(JoinCondition::Chosen(PublicOption));
	WritePlatformLog(LogChannel::Info, "ReqPartySearch : " + request.CharacterId());
	_more.Send(request, [this](const ResPartyCharacterSuggest &answer) {
		// Taps before the list came invite nobody in it.
		if(_memberElems.empty())
			Content.If(CanvasGroup::AwaitSight);
		// insert reports whether the id is new. If 3 of 10 suggested players are already listed, 7
		// rows are added.
		for(const PartyCharacterSuggest &suggest : answer.CharacterSuggests())
			if(_memberDic.insert(suggest.Character().Dbid()).second)
				Fill(_memberElems.Add(Prefab, Content), suggest);
		SetActive(NoListMessage, _memberElems.empty());
	});
}

void PartyInviteSection::OnScroll()
{
	// The position drops below 0 when the list is pulled past its end, which asks for the next
	// page.
	if(ScrollView && ScrollView->NormalizedPosition().y < 0)
		More();
}

void ApplicantSection::Invalidate()
{
	// Clearing first keeps applicants who were already answered from being tapped again while the
	// new list loads.
	_memberElems.Clear(Prefab);
	_errand.Send(OwnRequest<ReqPartyJoinRequestList>(), [this](const ResPartyJoinRequestList &answer) {
		const auto fill = [this](PartyMemberCard &card, const PartyVolunteerInfo &applicant) {
			card.Invalidate(applicant, {this, [this](const std::string &id) { OnMemberUpdate(id); }});
		};
		_memberElems.Rebuild(Prefab, answer.PartyVolunteers(), fill, Content);
		// The next one has come to the place of the one who was answered.
		Content.If(CanvasGroup::AwaitSight);
		SetActive(NoListMessage, _memberElems.empty());
		// Only an answer without applicants puts the red dot out.
		if(_memberElems.empty())
			RedDotManager::Instance()->UpdateTag(RedDotTag::PartyApplicant, TagStatus(false));
	});
}

void PartyInvitePopup::OnPartyInviteTab(bool set)
{
	if(!set)
		return;
	SetActive(ApplicantSection, false);
	SetActive(PartyInviteSection, true);
	Fill(PartyInviteSection);
}

void PartyInvitePopup::OnApplicantTab(bool set)
{
	if(!set)
		return;
	SetActive(PartyInviteSection, false);
	SetActive(ApplicantSection, true);
	Fill(ApplicantSection);
}

} // namespace Tavro
