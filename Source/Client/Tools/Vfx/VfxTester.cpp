/*
 * Plays a listed timeline from the caster to the targets when its button is clicked, and again
 * while the toggle is on. A click hands the views to the performer, its completion schedules
 * RepeatPerform after the delay, and that acts as another click on the same button.
 */
#include "VfxTester.h"

#include "Client/Game/Combat/UnitModelView.h"
#include "Client/UI/Screens/Fill.h"
#include "Engine/UI/TextInput.h"
#include "Engine/UI/Toggle.h"

namespace Tavro {

DESCRIBE(VfxTester, Component, Caster, Targets, TimelineAssets, ToggleRepeat, RepeatDelayInput, SkillImages, OnClickSkillButton,
         OnClickResetButton)

void VfxTester::Init()
{
	static constexpr const char *iconNames[] = {"skill_21000004", "skill_22000004", "skill_23000004", "skill_24000004",
	                                            "skill_15000015", "skill_26000011", "skill_21000001", "skill_22000001",
	                                            "skill_23000001", "skill_24000001"};
	std::vector<Ref<UnitModelView>> views = Targets;
	views.push_back(Caster);
	for(const Ref<UnitModelView> &view : views)
		GetModelGo(view).If([&](Object &model) { view->OnSetModelTest(model.Name, model, "Outline"); });
	// Missing images don't use up an icon; images beyond the list keep theirs.
	for(size_t next = 0; const Ref<TavroImage> &image : SkillImages)
		if(image && next < std::size(iconNames))
			image->SetIcon(iconNames[next++]);
}

Ref<Object> VfxTester::GetModelGo(Ref<UnitModelView> view)
{
	return view && view->ModelAnchorTrans ? view->ModelAnchorTrans->Child(0) : nullptr;
}

Ref<Object> VfxTester::GetTimelineAsset(int index) const
{
	// The cast puts a negative index, such as the initial -1, out of range.
	return size_t(index) < TimelineAssets.size() ? TimelineAssets[size_t(index)] : nullptr;
}

void VfxTester::OnClickSkillButton(int index)
{
	const Ref<Object> asset = GetTimelineAsset(index);
	if(!asset)
		return;
	// A performance that is under way plays on to its end.
	if(_performer->IsPlaying())
		_performer = std::make_shared<VfxTestPerformer>();
	_previousClicked = index;
	// A repeat still waiting would otherwise start on top of this one.
	CancelInvoke(&VfxTester::RepeatPerform);
	_performer->Init(Caster, Targets);
	_performer->Perform(asset, {this, [this](VfxTestPerformer &performer) { OnCompletePerform(performer); }});
}

void VfxTester::OnCompletePerform(VfxTestPerformer &performer)
{
	// A performer that was replaced while playing also ends here, but must not start a second
	// chain of repeats.
	if(IsRepeating() && &performer == _performer.get())
		InvokeAfter(&VfxTester::RepeatPerform, RepeatDelay());
}

void VfxTester::RepeatPerform()
{
	// The toggle may have been switched off during the wait.
	if(IsRepeating())
		OnClickSkillButton(_previousClicked);
}

void VfxTester::OnClickResetButton()
{
	CancelInvoke(&VfxTester::RepeatPerform);
	// Stopped without its callback, which could schedule a repeat again.
	_performer->StopPerform(true);
	Caster.If([](UnitModelView &view) { view.InitUnitAnimation(ActionType::Idle, 0); });
}

} // namespace Tavro
