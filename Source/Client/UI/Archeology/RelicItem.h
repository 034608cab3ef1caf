#pragma once

#include "Client/Game/User/Records.h"
#include "Client/UI/ShortCut/IShortCutTrigger.h"
#include "Client/UI/Widgets/Images/TavroImage.h"
#include "Client/UI/Widgets/Layout/FitToChildText.h"
#include "Client/UI/Widgets/Text/GradeTag.h"
#include "Client/UI/Widgets/Text/TavroText.h"

namespace Tavro {

using RelicCallback = Callback<Record<DBRelic>>;

/// A relic that the player owns, with the copies that he has of it and those that its next grade takes.
class RelicItem : public Component, public IShortCutTrigger {
public:
	void Describe(Description &d) override;

	/// What has just come is marked as new this once.
	void Invalidate(Record<DBRelic> relic, RelicCallback callback = {});
	void OnTouch();

	bool IsInteractable() const override { return _interactable; }
	void SetInteractable(bool interactable) override { _interactable = interactable; }
	void Trigger() override { OnTouch(); }

	Ref<TavroImage> GradeBg, Icon, NewTag;
	Ref<Object> PlusTag, UpgradeTag;
	Ref<Image> Equipped;
	Ref<TavroText> Count;
	/// A touch that nobody listens to tells more about the relic.
	bool ShowDetailInfo = false;

	Record<DBRelic> Relic;
	bool Upgradable = false;

private:
	RelicCallback _callback;
	bool _interactable = true;
};

/// What a relic is called, and what it does.
class RelicDetail : public Component {
public:
	void Describe(Tavro::Description &d) override;

	void Invalidate(const Record<DBRelic> &relic);
	/// Of one that the player doesn't have: the icon stays as it is.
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

/// What the step from a relic's grade to the next one takes. Null, and a line in the log, when the data doesn't say.
const GameData::RelicGradeInfoSpec *FindRelicGrade(const GameData::RelicInfoSpec &relic);

} // namespace Tavro
