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

/// The card that explains one skill or relic. As a popup it lies in the middle of the screen, as high as its text needs,
/// until a touch beside it or one of its buttons closes it. Filled with nothing, it goes.
///   Open<SkillTooltip>(uid, level);
class SkillTooltip : public TooltipSmall {
public:
	void Describe(Description &d) override;
	bool AutoHide() const override { return false; }

	/// `descTypeIndex` and `mastery`: as `TavroSkillHelper::GetSkillDesc` takes them.
	void Invalidate(uint64_t uid, uint32_t level, int descTypeIndex = 0, uint32_t mastery = 0);
	void Invalidate(const Record<DBSkill> &dbSkill, const Record<DBSkillSlot> &slotInfo, bool showButtonSection,
	                int descTypeIndex = 0);
	void Invalidate(const Record<DBSkill> &dbSkill, bool showButtonSection = false, int descTypeIndex = 0);
	/// One use of a skill in a fight, with what came of it.
	void Invalidate(const SkillActionLogNode *logNode);
	void InvalidateRelic(uint64_t uid);
	void InvalidateRelic(const Record<DBRelic> &dbRelic, bool showButtonSection = false);
	void Clear();

	void ShowButtonSection(bool show);
	/// After filling. The button hands `SkillTooltipId` to the callback, then closes the card.
	void SetButtonEvent(int index, Callback<const std::string &> callback, const std::string &text);
	/// The id of the owned record, or else the key of what is shown.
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
	/// A line without a name or without words is left out.
	void SetContinuousInfo(size_t index, const std::string &name, const std::string &description);
};

/// A picture and a few words, which go by themselves.
class SkillTooltipSmall : public TooltipSmall {
public:
	void Describe(Description &d) override;

	void Invalidate(const std::string &iconName, const std::string &message);

	Ref<TavroImage> Icon;
};

/// Marks what is shown when a skill was raised.
class SkillTrainingSuccess : public Component {
public:
	void Describe(Description &d) override;
};

} // namespace Tavro
