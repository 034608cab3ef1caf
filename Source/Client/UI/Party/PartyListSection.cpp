/*
 * Lists parties that the player could join, either suggested by the server or found by number.
 * Suggestions arrive in pages that Append adds to the rows, with _partyDic holding the ids already
 * seen. A search replaces the list with its result instead. Refreshing locks its button, and
 * OnFixedStep counts the pause in _elapse and unlocks it.
 */
#include "PartyListSection.h"

#include "Client/UI/Screens/OwnRequest.h"
#include "Client/UI/ShortCut/TavroShortCut.h"
#include "Client/UI/Social/SocialHelper.h"
#include "Client/UI/Widgets/Layout/TavroUIExtension.h"
#include "Engine/Time/GameTime.h"
#include "GameDataManager/Tables/GameDataManager.h"
#include "Utils/ReadNumber.h"

using namespace Tavro::Protocol;

namespace Tavro {

DESCRIBE(PartyListSection, Component, ScrollView, Content, NoResultMessage, ClearButton, PartyElem, SearchInput, SearchFilter,
         RefreshButton, RefreshGuide, OnScroll, OnRefresh, OnRefreshDisabled, OnSearch, OnClear, OnOptionChanged)

/// In seconds.
static constexpr float RefreshPause = 5;

void PartyListSection::Empty()
{
	_rows.Clear(PartyElem);
	// The ids must go together with the rows, or Append would take the parties of the next list
	// for duplicates and leave them out.
	_partyDic.clear();
	SetActive(NoResultMessage, true);
	ScrollView.If([](ScrollArea &list) { list.SetVerticalPosition(1); });
	// In the order of the values in `PartyPublicAcceptType`.
	SearchFilter.If([](DropDown &filter) {
		filter.SetTexts({Lang("lang.party.invitecondtion.all"), Lang("lang.party.invitecondtion.auto"),
		                 Lang("lang.party.invitecondtion.manual")});
	});
}

void PartyListSection::Invalidate()
{
	SetText(SearchInput, "");
	SetActive(ClearButton, false);
	SetText(RefreshGuide, "");
	Empty();
	More();
}

void PartyListSection::Invalidate(const Suggests &suggests)
{
	// Unlike More, this way doesn't enter the player's own party in _partyDic, so a search can
	// show it.
	Empty();
	Append(suggests);
}

void PartyListSection::More()
{
	auto request = OwnRequest<ReqPartySuggest>();
	request.SetLimit(uint32_t(GameDataManager::GetConfigNumber("config.party.list.sort.num", 20)));
	// The position in the drop-down serves as the enum value, so the order of its texts must match
	// the enum. Without a drop-down the value is 0.
	request.SetFilter(GameData::PartyPublicAcceptType(SearchFilter ? SearchFilter->Value() : 0));
	// The second callback handles failure: with _elapse at the full pause, the next OnFixedStep
	// unlocks the refresh button.
	_more.Send(
	    request,
	    [this](const ResPartySuggest &answer) {
		    // Entered as already seen, so Append gives the player's own party no row.
		    if(const auto &own = UserManager::Instance()->Party)
			    _partyDic.insert(own->Dbid());
		    Append(answer.PartySuggests());
	    },
	    [this] {
		    // After a failure the player may try again at once.
		    _elapse = RefreshPause;
	    });
}

void PartyListSection::Append(const Suggests &suggests)
{
	bool isFirst = true;
	for(const PartySuggest &suggest : suggests) {
		const std::string &id = suggest.Party().Dbid();
		// A party that was seen before yields a null row, which is why the row is tested again
		// below.
		const auto row = !id.empty() && _partyDic.insert(id).second ? _rows.Add(PartyElem, Content) : nullptr;
		Fill(row, suggest);
		// The shortcut goes to the first new row of this call that has a Progress. The exchange
		// stands last in the condition, so rows without one don't use up the flag.
		if(row && row->Progress && std::exchange(isFirst, false))
			TavroUIExtension::AddShortCut<TavroTutorialShortCut>(row->Progress->Owner(),
			                                                     "partyinfopopup_searchlist_adventureprogress");
	}
	SetActive(NoResultMessage, _rows.empty());
}

void PartyListSection::OnScroll()
{
	if(ScrollView && ScrollView->NormalizedPosition().y < 0)
		More();
}

void PartyListSection::OnRefresh()
{
	if(_more.IsUnderWay())
		return;
	SetInteractable(RefreshButton, false);
	// The count must start at 0 before the request goes out, as its failure callback sets _elapse
	// to end the pause early.
	_elapse = 0;
	Invalidate();
}

void PartyListSection::OnFixedStep()
{
	// The locked button itself marks a running pause; while it is usable, no time is counted.
	if(!RefreshButton || RefreshButton->Interactable)
		return;
	_elapse += GameTime::FixedStep;
	// Rounded up, so the guide never shows 0: after 1.2 seconds 3.8 remain and it says 4.
	if(_elapse < RefreshPause)
		return SetLang(RefreshGuide, "lang.friend.refresh.wait.time", int(std::ceil(RefreshPause - _elapse)));
	_elapse = 0;
	RefreshButton->Interactable = true;
	SetText(RefreshGuide, "");
}

void PartyListSection::OnRefreshDisabled()
{
	Toast("lang.toast.friend.reset.fail");
}

void PartyListSection::OnSearch()
{
	// Parties are searched by number only; text that doesn't read as one sends nothing.
	const auto number = SearchInput ? ReadNumber<uint64_t>(SearchInput->Text()) : std::nullopt;
	if(!number)
		return;
	auto request = OwnRequest<ReqPartySearch>();
	request.SetQuery(*number);
	_search.Send(request, [this](const ResPartySearch &answer) {
		// Without a result the player gets a notice and the current list stays as it is.
		if(answer.PartySuggests().empty())
			return ShowNotice(Lang("lang.party.desc.search.result.none"));
		SetActive(ClearButton, true);
		Invalidate(answer.PartySuggests());
	});
}

} // namespace Tavro
