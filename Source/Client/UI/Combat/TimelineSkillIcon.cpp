#include "TimelineSkillIcon.h"

namespace Tavro {

DESCRIBE(TimelineSkillIcon, Component, SkillIcon, CastingBar, CancelCastingBar, ChannelingBar, SkillCutIcon, BarsTrans, TimeText,
         OnClick)
DESCRIBE(TimelineAnchor, Component, SkillAnchorTrans, BarAnchorTrans)

void TimelineSkillIcon::Init(const CombatRecordLogNode &logNode, Callback<const SkillActionLogNode &> callback)
{
	_sizeDeltaX = BarsTrans ? BarsTrans->Size().x : 0;
	Clear();
	_recordLogNode = logNode;
	_callback = std::move(callback);
}

void TimelineSkillIcon::ShowBar(const Ref<TavroImage> &shown)
{
	for(const auto &bar : {CastingBar, ChannelingBar, CancelCastingBar})
		bar.If([&](TavroImage &image) { image.Show(bar == shown); });
}

void TimelineSkillIcon::Clear()
{
	_callback = {};
	_castingTime = 0;
	_isComplete = false;
	SkillIcon.If([](TavroImage &icon) {
		icon.Hide();
		icon.SetActiveObject(false);
	});
	ShowBar(nullptr);
	SkillCutIcon.If([](TavroImage &icon) { icon.Hide(); });
	SetTimeText("");
}

void TimelineSkillIcon::SetIcon(const std::string &iconName, bool skillCut)
{
	SkillIcon.If([&](TavroImage &icon) {
		icon.SetActiveObject(true);
		icon.SetIcon(iconName);
	});
	SkillCutIcon.If([=](TavroImage &icon) { icon.Show(skillCut); });
}

void TimelineSkillIcon::SetCastingBar(float, uint64_t castingTime)
{
	_castingTime = castingTime;
	ShowBar(CastingBar);
}

void TimelineSkillIcon::SetChannelingBar(float)
{
	ShowBar(ChannelingBar);
}

void TimelineSkillIcon::SetCancelCastingBar(float)
{
	ShowBar(CancelCastingBar);
}

void TimelineSkillIcon::SetCastingBarSize(float size)
{
	BarsTrans.If([=, this](Object &bars) { bars.Width = _sizeDeltaX + size; });
}

void TimelineSkillIcon::UpdateCastingBarSize(float expand, uint64_t timeGap)
{
	if(_isComplete || !BarsTrans)
		return;
	BarsTrans->Width.units += expand;
	_castingTime -= std::min(timeGap, _castingTime);
	_isComplete = !_castingTime;
}

void TimelineSkillIcon::SetTimeText(const std::string &text)
{
	TimeText.If([&](TavroText &label) { label.SetText(text); });
}

void TimelineSkillIcon::OnClick()
{
	if(_recordLogNode.Node)
		_callback(*_recordLogNode.Node);
}

} // namespace Tavro
