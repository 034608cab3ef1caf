#pragma once

#include "Client/Game/User/Records.h"
#include "Client/UI/Screens/Errand.h"
#include "Client/UI/Screens/Rows.h"
#include "Client/UI/Widgets/Buttons/TavroButton.h"
#include "Client/UI/Widgets/Text/GradeTag.h"

namespace Tavro {

using AntiqueCallback = Callback<Record<DBAntique>>;

/// A cell with an antique and its count.
class AntiqueItem : public Component {
public:
	void Describe(Description &d) override;

	/// A newly gained antique is marked as new on this fill only.
	void Invalidate(Record<DBAntique> antique, AntiqueCallback callback = {});
	void OnTouch() { _callback(_antique); }

	Ref<TavroImage> GradeBG, Icon, NewBadge;
	Ref<TavroText> Count;

private:
	Record<DBAntique> _antique;
	AntiqueCallback _callback;
};

/// The panel that describes an antique, with its research button.
class ResearchPopup : public Component {
public:
	void Describe(Tavro::Description &d) override;

	void Invalidate(Record<DBAntique> antique, AntiqueCallback callback);
	void OnClose() { Owner().SetActive(false); }
	void OnResearch() { _callback(_antique); }

	Ref<TavroText> Name, Description;
	Ref<GradeTag> Grade;
	Ref<AntiqueItem> AntiqueIcon;

private:
	Record<DBAntique> _antique;
	AntiqueCallback _callback;
};

/// The tab of the lab that researches antiques.
class ResearchSection : public Component {
public:
	void Describe(Description &d) override;

	/// Redraws the tab without a grade filter.
	void Invalidate();
	void RefreshList();
	void OnFilter();
	void OnFilterAll() { SetFilter(GameData::EGT_None); }
	void OnFilterUncommon() { SetFilter(GameData::EGT_Uncommon); }
	void OnFilterRare() { SetFilter(GameData::EGT_Rare); }
	void OnFilterEpic() { SetFilter(GameData::EGT_Epic); }
	void OnFilterLegendary() { SetFilter(GameData::EGT_Legendary); }
	void OnAntiqueSelect(Record<DBAntique> antique);
	void OnResearch(const Record<DBAntique> &antique);
	void OnResearchAll();
	void OnResearchDisabled();

	Ref<Object> Content, NoAntiqueMessage, FilterPopup;
	Ref<AntiqueItem> Prefab;
	Ref<TavroButton> ResearchButton;
	Ref<Tavro::ResearchPopup> ResearchPopup;

private:
	void SetFilter(GameData::EquipGradeType grade);
	template <class Request> void Research(Request request);
	void ShowResult(const google::protobuf::RepeatedPtrField<DBRelic> &relics);

	Rows<AntiqueItem> _items;
	GameData::EquipGradeType _filter = GameData::EGT_None;
	Errand _research;
};

} // namespace Tavro
