#pragma once

#include "Client/Game/User/Records.h"
#include "Client/UI/ShortCut/IShortCutTrigger.h"
#include "Client/UI/Widgets/Images/TavroImage.h"
#include "Client/UI/Widgets/Layout/FitToChildText.h"
#include "Client/UI/Widgets/Text/GradeTag.h"
#include "Client/UI/Widgets/Text/TavroText.h"

namespace Tavro {

using RelicCallback = Callback<Record<DBRelic>>;

/// A cell with an owned relic, the number of duplicates, and the number that a promotion needs.
class RelicItem : public Component, public IShortCutTrigger {
public:
	void Describe(Description &d) override;

	/// A newly gained relic is marked as new on this fill only.
	void Invalidate(Record<DBRelic> relic, RelicCallback callback = {});
	void OnTouch();

	bool IsInteractable() const override { return _interactable; }
	void SetInteractable(bool interactable) override { _interactable = interactable; }
	void Trigger() override { OnTouch(); }

	Ref<TavroImage> GradeBg, Icon, NewTag;
	Ref<Object> PlusTag, UpgradeTag;
	Ref<Image> Equipped;
	Ref<TavroText> Count;
	/// Without a click callback, a tap opens the relic's details.
	bool ShowDetailInfo = false;

	Record<DBRelic> Relic;
	bool Upgradable = false;

private:
	RelicCallback _callback;
	bool _interactable = true;
};

/// Describes a relic: name, grade, main stat and effect.
class RelicDetail : public Component {
public:
	void Describe(Tavro::Description &d) override;

	void Invalidate(const Record<DBRelic> &relic);
	/// Describes a relic that the player does not own. The icon stays unchanged.
	void Invalidate(const std::string &relicKey);

	Ref<RelicItem> RelicIcon;
	Ref<TavroText> Name, ItemType, MainStat, MainStatCaption;
	Ref<GradeTag> Grade;
	Ref<FitToChildText> Description;

private:
	void Show(const GameData::RelicInfoSpec &spec);
};

class RelicInfoPopup : public Component {
public:
	void Describe(Description &d) override;
	void Invalidate(const Record<DBRelic> &relic);

	Ref<Tavro::RelicDetail> RelicDetail;
};

/// The cost of promoting a relic to its next grade. Logs an error and returns null when the data has none.
const GameData::RelicGradeInfoSpec *FindRelicGrade(const GameData::RelicInfoSpec &relic);

} // namespace Tavro
