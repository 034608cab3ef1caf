#pragma once

#include "Client/Game/User/Records.h"
#include "Client/UI/Tooltip/TooltipSmall.h"
#include "Client/UI/Widgets/Layout/FitToChildText.h"

namespace Tavro {

namespace UI {
class SkillSlot;
}
class GradeTag;
class SetInfoElem;
class SkillTypeTag;
class TavroButton;
class TavroImage;
class TavroImageLabel;
struct SkillActionLogNode;

/// The card that explains a skill or relic. A tap beside it or one of its buttons closes it, and so does a null record.
///
///     PopUp<SkillTooltip>(uid, level);
class SkillTooltip : public TooltipSmall {
public:
	void Describe(Description &d) override;
	bool AutoHide() const override { return false; }

	/// `descTypeIndex` and `mastery`: as `TavroSkillHelper::GetSkillDesc` takes them.
	void Invalidate(uint64_t uid, uint32_t level, int descTypeIndex = 0, uint32_t mastery = 0);
	void Invalidate(const Record<DBSkill> &dbSkill, const Record<DBSkillSlot> &slotInfo, bool showButtonSection,
	                int descTypeIndex = 0);
	void Invalidate(const Record<DBSkill> &dbSkill, bool showButtonSection = false, int descTypeIndex = 0);
	/// Shows the use of a skill in a fight, with its results.
	void Invalidate(const SkillActionLogNode *logNode);
	void InvalidateRelic(uint64_t uid);
	void InvalidateRelic(const Record<DBRelic> &dbRelic, bool showButtonSection = false);
	void Clear();

	void ShowButtonSection(bool show);
	/// Call it after `Invalidate`. The button passes `SkillTooltipId` to the callback, then closes the card.
	void SetButtonEvent(int index, Callback<const std::string &> callback, const std::string &text);
	/// The id of the record, or the data key of a skill or relic that is shown without one.
	std::string SkillTooltipId() const;
	void Close();

	Ref<FitToChildText> SkillName, SkillDesc, RelicMainStat;
	Ref<UI::SkillSlot> SkillSlot;
	Ref<Tavro::GradeTag> GradeTag;
	Ref<Tavro::SkillTypeTag> SkillTypeTag;
	Ref<TavroImageLabel> SkillAttribute;
	Ref<SetInfoElem> SkillResult;
	Ref<TavroText> RelicTypeText, RelicStatName;
	Ref<Object> ImmuneTag, RelicStatGroup, ContinuousInfoGroup, ButtonSection;
	std::vector<Ref<SetInfoElem>> ContinuousInfos;
	std::vector<Ref<TavroButton>> TooltipButtons;

private:
	void InvalidateInner(const GameData::SkillInfoSpec &info, uint32_t level, int descTypeIndex, uint32_t mastery);
	void SetSkillContinuousInfos(uint64_t uid);
	/// Hides the row when the name or the description is empty.
	void SetContinuousInfo(size_t index, const std::string &name, const std::string &description);
};

/// An icon with a short text. It hides itself after a moment.
class SkillTooltipSmall : public TooltipSmall {
public:
	void Describe(Description &d) override;

	void Invalidate(const std::string &iconName, const std::string &message);

	Ref<TavroImage> Icon;
};

/// Marks the object that is shown after a skill enhancement.
class SkillTrainingSuccess : public Component {
public:
	void Describe(Description &d) override;
};

} // namespace Tavro
