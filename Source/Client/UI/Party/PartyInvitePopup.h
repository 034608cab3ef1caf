#pragma once

#include "Client/UI/Party/PartyMemberCard.h"
#include "Client/UI/Screens/Rows.h"
#include "Engine/UI/DropDown.h"
#include "Engine/UI/ScrollArea.h"

#include <set>

namespace Tavro {

/// Players whom the party could invite, for the roles that it still lacks.
class PartyInviteSection : public Component {
public:
	void Describe(Description &d) override;

	/// Resets the filters and searches.
	void Invalidate();
	void InvalidateLater();
	/// Searches again with the current filters.
	void OnSearchUser();
	void More();
	void OnScroll();

	Ref<Toggle> OptionTanker, OptionDealer, OptionHealer;
	Ref<Image> TankerIcon, DealerIcon, HealerIcon;
	Ref<DropDown> PublicOption;
	Ref<ScrollArea> ScrollView;
	Ref<Object> Content, NoListMessage;
	Ref<PartyMemberCard> Prefab;

private:
	/// The number of players requested at a time.
	static constexpr uint32_t Limit = 10;

	Rows<PartyMemberCard> _memberElems;
	/// The characters already listed, to skip duplicates.
	std::set<std::string> _memberDic;
	Errand _more;
};

/// Players who have asked to join the party.
class ApplicantSection : public Component {
public:
	void Describe(Description &d) override;

	/// Requests the list again.
	void Invalidate();
	void OnMemberUpdate(const std::string &) { Invalidate(); }

	Ref<Object> Content, NoListMessage;
	Ref<PartyMemberCard> Prefab;

private:
	Rows<PartyMemberCard> _memberElems;
	Errand _errand;
};

/// Where the captain and the managers fill the party.
class PartyInvitePopup : public TavroPopup {
public:
	void Describe(Description &d) override;

	void Invalidate() override { OnPartyInviteTab(true); }
	void OnPartyInviteTab(bool set);
	void OnApplicantTab(bool set);

	Ref<Tavro::PartyInviteSection> PartyInviteSection;
	Ref<Tavro::ApplicantSection> ApplicantSection;
};

} // namespace Tavro
