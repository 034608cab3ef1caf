#pragma once

#include "Client/UI/Archeology/RelicItem.h"
#include "Client/UI/Currency/CurrencyButton.h"
#include "Client/UI/Screens/Errand.h"
#include "Client/UI/Screens/Rows.h"

namespace Tavro {

/// The panel that compares a relic with its next grade and promotes it.
class EnhancePopup : public Component {
public:
	void Describe(Description &d) override;

	void Invalidate(Record<DBRelic> relic, RelicCallback callback);
	void OnClose() { Owner().SetActive(false); }
	void OnResearch(bool buy);
	void OnResearchNotAllowed(bool buy);

	Ref<RelicDetail> RelicFrom, RelicTo;
	Ref<Object> ButtonSection;
	Ref<CurrencyButton> EnhanceButton;

private:
	void ShowNextRelic(const GameData::RelicInfoSpec &spec, const GameData::RelicGradeInfoSpec &grade);

	Record<DBRelic> _relic;
	RelicCallback _callback;
};

/// Promotes all relics that have enough duplicates, in one request.
class RelicAutoEnhancePopup : public Component {
public:
	using OnPromoted = Callback<const Protocol::ResRelicPromote &>;

	void Describe(Description &d) override;

	void Invalidate(RecordList<DBRelic> relics, OnPromoted callback);
	void OnEnhance(bool use);
	/// True for the first, guided promotion, which is free.
	static bool IsTutorialFirstAction();

	Ref<Object> Content, NoRelicMessage;
	Ref<RelicItem> Prefab;
	Ref<CurrencyButton> EnhanceButton;

private:
	RecordList<DBRelic> _relics;
	OnPromoted _callback;
	Rows<RelicItem> _items;
	Errand _promotion;
};

/// The tab of the lab that promotes relics.
class EnhanceSection : public Component {
public:
	void Describe(Description &d) override;

	void Invalidate();
	void OnRelicSelect(Record<DBRelic> relic);
	void OnEnhance(const Record<DBRelic> &relic);
	void OnAutoEnhance();
	void OnEnhanceDisabled();

	Ref<Object> Content, NoRelicMessage;
	Ref<RelicItem> Prefab;
	Ref<Tavro::EnhancePopup> EnhancePopup;
	Ref<TavroButton> AUtoEnhanceButton;

private:
	RecordList<DBRelic> GetUpgradable() const;
	void ShowResult(const Protocol::ResRelicPromote &answer);

	Rows<RelicItem> _items;
	Errand _promotion;
};

} // namespace Tavro
