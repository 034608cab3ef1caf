#pragma once

#include "Client/UI/Party/PartyInfoElem.h"
#include "Client/UI/Screens/Errand.h"
#include "Client/UI/Screens/Rows.h"
#include "Client/UI/Widgets/Buttons/TavroButton.h"
#include "Engine/UI/DropDown.h"
#include "Engine/UI/ScrollArea.h"
#include "Engine/UI/TextInput.h"

#include <set>

namespace Tavro {

/// Where a player looks for a party: those that the server suggests, more of them when the list is pulled past its end, or
/// one by its number.
class PartyListSection : public Component {
public:
	using Suggests = google::protobuf::RepeatedPtrField<Protocol::PartySuggest>;

	void Describe(Description &d) override;
	void OnFixedStep() override;

	/// Requests the list again.
	void Invalidate();
	/// Replaces the list.
	void Invalidate(const Suggests &suggests);
	void More();

	void OnScroll();
	void OnRefresh();
	void OnRefreshDisabled();
	void OnSearch();
	void OnClear() { Invalidate(); }
	void OnOptionChanged() { Invalidate(); }

	Ref<ScrollArea> ScrollView;
	Ref<Object> Content, NoResultMessage, ClearButton;
	Ref<PartyInfoElem> PartyElem;
	Ref<TextInput> SearchInput;
	Ref<DropDown> SearchFilter;
	Ref<TavroButton> RefreshButton;
	Ref<TavroText> RefreshGuide;

private:
	void Empty();
	/// Appends the parties that are not listed yet.
	void Append(const Suggests &suggests);

	Rows<PartyInfoElem> _rows;
	/// The parties already listed, to skip duplicates.
	std::set<std::string> _partyDic;
	Errand _more, _search;
	float _elapse = 0;
};

} // namespace Tavro
