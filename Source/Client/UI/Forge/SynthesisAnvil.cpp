/*
 * Takes a synthesis from the choice of two pieces to the request and its outcome. SetTarget resets
 * the bench and shows the first piece; SetMaterial adds the second with the cost and a prediction.
 * OnOk then starts a routine that waits out the animation before DoSynth sends the request. A
 * usable answer goes to the completion callback, while a failure goes through Unblock, which
 * brings the button back. A piece without a record marks the tutorial all along this path.
 */
#include "SynthesisAnvil.h"

#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/Managers/GuideManager.h"
#include "Client/Managers/SoundManager.h"
#include "Client/UI/Currency/CurrencyButton.h"
#include "Client/UI/Grids/EquipGridView.h"
#include "Client/UI/Screens/Fill.h"
#include "Client/UI/Screens/OwnRequest.h"
#include "Client/UI/Slots/EquipSlot.h"
#include "Rules/Growth.h"
#include "Rules/Records.h"
#include "Utils/TavroLog.h"

#include <protocol.pb.h>

using namespace Tavro::GameData;

namespace Tavro {

DESCRIBE(SynthesisAnvil, Anvil, TargetItem1, TargetItem2, ResultItem, NewEquip, PlusIcon, Unknown, ResultOk, OnResultOk)

/// The seconds between the press and the request, while the animation plays.
static constexpr float MeltTime = 1;

bool SynthesisAnvil::IsTutorialFirstAction()
{
	return UserManager::Instance()->IsTutorialFirstAction("equipCompose", GuideManager::Instance().EquipSynthesisGuideUid);
}

uint64_t SynthesisAnvil::GetNextGradeEquip(const EquipSpec *spec)
{
	const EquipSpec *next = spec ? GetNextEquip(*spec) : nullptr;
	return next ? next->Uid() : 0;
}

void SynthesisAnvil::Piece::ShowIn(const Ref<EquipSlot> &slot) const
{
	// An owned piece is drawn from its record; a tutorial piece has none and is drawn from its uid
	// and level.
	SetActive(slot, true);
	if(!slot)
		return;
	if(Equip)
		slot->SetEquip(Equip, false);
	else
		slot->Invalidate(Uid, Level);
}

/// Shows the outline of the equipment type, in the frame of a grade.
static void ShowSilhouette(const Ref<EquipSlot> &slot, uint64_t uid, uint32_t grade)
{
	// An unknown uid hides the slot. The grade is separate from the uid because Predict asks for a
	// frame one grade above the piece.
	const auto *spec = GameDataManager::GetData<EquipSpec>(uid);
	SetActive(slot, spec);
	if(!spec || !slot)
		return;
	slot->InitSilhouetteSlot(spec->Type());
	slot->SetGrade(grade);
}

void SynthesisAnvil::OnCreate()
{
	// The inner lambda holds a reference to the member, not a copy of the record, so a callback
	// set once here shows whatever piece the bench holds at the time of the click.
	const auto explain = [this](const Ref<EquipSlot> &slot, const Record<DBEquip> &equip) {
		if(slot)
			slot->SetCallback({this, [&equip](const std::string &) { ShowInfo(equip); }});
	};
	explain(TargetItem1, _target.Equip);
	explain(TargetItem2, _material.Equip);
	explain(NewEquip, _result);
}

void SynthesisAnvil::OnEnable()
{
	// An animation that is cut short has cost nothing.
	if(!_work.IsUnderWay() && Blocker && Blocker->IsActiveSelf())
		Unblock();
}

void SynthesisAnvil::Invalidate(Ref<Animator> animator, Callback<const Record<DBEquip> &> callback)
{
	SetAnimator(animator);
	_completeCallback = std::move(callback);
}

void SynthesisAnvil::ClearWorkbench()
{
	// Ends a synthesis that is still in its animation, so its request is not sent. A request
	// already sent goes on, as _work is left alone.
	_joining.Stop();
	_target = _material = {};
	_result = nullptr;
	ShowGuide("lang.equip.desc.compose.select");
	for(const Ref<EquipSlot> &slot : {TargetItem1, TargetItem2, ResultItem, NewEquip})
		SetActive(slot, false);
	for(const Ref<Object> &mark : {PlusIcon, Unknown, ResultOk})
		SetActive(mark, false);
	Animate("Reset");
}

void SynthesisAnvil::SelectTarget1(const Record<DBEquip> &equip)
{
	if(equip)
		SetTarget({equip->Dbid(), equip->Uid(), equip->Grade(), equip->Level(), equip});
	else
		ClearWorkbench();
}

void SynthesisAnvil::SelectTarget2(const Record<DBEquip> &equip)
{
	// Without a material the bench goes back to the step after the first choice. SetTarget takes
	// its argument by value, so the target survives the clearing inside it.
	if(equip)
		SetMaterial({equip->Dbid(), equip->Uid(), equip->Grade(), equip->Level(), equip});
	else
		SetTarget(_target);
}

void SynthesisAnvil::SelectTutorialTarget1(const EquipCellData &equip)
{
	// The null record is what later makes OnOk send the request as a tutorial one.
	SetTarget({equip.Dbid(), equip.Uid(), equip.Grade(), equip.Level(), nullptr});
}

void SynthesisAnvil::SelectTutorialTarget2(const EquipCellData &equip)
{
	SetMaterial({equip.Dbid(), equip.Uid(), equip.Grade(), equip.Level(), nullptr});
}

void SynthesisAnvil::SetTarget(Piece target)
{
	// Clearing has to come before the assignment, since it empties _target too. A piece with an
	// empty id thus leaves a bare bench.
	ClearWorkbench();
	if(target.Id.empty())
		return;
	_target = std::move(target);
	_target.ShowIn(TargetItem1);
	// The second slot hints at what is needed: the outline of the target's type in the frame of
	// its grade.
	ShowSilhouette(TargetItem2, _target.Uid, _target.Grade);
	SetActive(PlusIcon, true);
	ShowGuide("lang.equip.desc.compose.select.material");
	Animate("SelectSynthTarget1");
}

void SynthesisAnvil::SetMaterial(Piece material)
{
	_material = std::move(material);
	_material.ShowIn(TargetItem2);
	SetActive(PlusIcon, false);
	SetActive(GuideText, false);
	// The cost depends on the grade of the target, not of the material. Without a spec for that
	// grade the button stays hidden.
	const auto *grade = GameDataManager::GetData<EquipGradeSpec>(UidOf("equip_grade.", _target.Grade));
	SetActive(OkButton, grade);
	if(grade && OkButton) {
		// Both conditions must hold for a free synthesis: the target has no record, and the guided
		// first action is still due.
		const bool isFree = !_target.Equip && IsTutorialFirstAction();
		OkButton->Invalidate(Lang("lang.equip.compose"),
		                     isFree ? std::nullopt : std::optional(grade->ConsumeValue().Currencies()),
		                     {this, [this](bool use) { OnOk(use); }});
	}
	Predict();
	Animate("SelectSynthTarget2");
}

/// The result is known only for two copies of the same piece.
void SynthesisAnvil::Predict()
{
	// Two different pieces of grade 3 show the mark and an outline in the frame of grade 4. Two
	// copies of one piece show its successor instead, or no result slot when GetNextGradeEquip
	// returns 0.
	SetActive(Unknown, _target.Uid != _material.Uid);
	if(_target.Uid != _material.Uid)
		return ShowSilhouette(ResultItem, _target.Uid, _target.Grade + 1);
	const uint64_t next = GetNextGradeEquip(GameDataManager::GetData<EquipSpec>(_target.Uid));
	SetActive(ResultItem, next);
	if(next)
		Fill(ResultItem, next, 1u);
}

void SynthesisAnvil::Unblock()
{
	SetActive(Blocker, false);
	// PopupOk has hidden the button, and running the material step again restores it with its
	// cost. If the bench was cleared in the meantime, there is no material and only the blocker
	// goes.
	if(!_material.Id.empty())
		SetMaterial(_material);
}

void SynthesisAnvil::OnOk(bool use)
{
	// _joining covers the animation and _work the wait for the answer, so a second press in either
	// phase sends nothing more.
	if(use && !_material.Id.empty() && !_joining && !_work.IsUnderWay())
		_joining = StartRoutine(PopupOk(_target.Id, _material.Id, !_target.Equip));
}

Routine SynthesisAnvil::PopupOk(std::string targetId, std::string materialId, bool isTutorial)
{
	SetActive(OkButton, false);
	SetActive(Blocker, true);
	Animate("SynthButton");
	co_await Seconds(MeltTime);
	DoSynth(targetId, materialId, isTutorial);
}

void SynthesisAnvil::DoSynth(const std::string &targetId, const std::string &materialId, bool isTutorial)
{
	TavroLog::LogError(isTutorial ? "DoTutorialSynth" : "DoSynth");
	SoundManager::Instance().PlaySound("Snd_UI_Equipment_Compose");
	auto request = OwnRequest<Protocol::ReqEquipCompose>();
	request.SetEquipId(targetId);
	request.SetSourceEquipId(materialId);
	request.SetFirstAction(isTutorial);
	const auto onFailure = [this](const char *reason) {
		TavroLog::LogError(reason);
		Unblock();
	};
	// The ids are captured as copies, because the strings of PopupOk that the parameters refer to
	// may be gone when the answer arrives.
	const auto onAnswer = [=, this](const Protocol::ResEquipCompose &answer) {
		TavroLog::LogError(isTutorial ? "OnTutorialSynthesisComplete" : "OnSynthesisComplete");
		if(answer.Equips().empty())
			return onFailure("Invalid ResEquipCompose : Black Equips");
		// Looks for the piece that the answer marks as added; it matters only if the target's own
		// record can't be used.
		const auto added = std::ranges::find_if(answer.Equips(), [](const DBEquip &equip) { return HasProc(equip, "add"); });
		const UserManager &user = *UserManager::Instance();
		const auto target = isTutorial ? nullptr : user.GetEquip(targetId);
		// A target that the user still has is the result. Otherwise the added piece is: if target
		// "a" is gone and "c" was added, the callback gets the record of "c". With neither, it
		// gets null.
		_completeCallback(target || added == answer.Equips().end() ? target : user.GetEquip(added->Dbid()));
	};
	_work.Send(request, onAnswer, [=] { onFailure("Invalid ResEquipCompose"); });
}

void SynthesisAnvil::ShowResult(const Record<DBEquip> &equip)
{
	// Clearing comes first because it also drops _result and hides NewEquip. With a null piece the
	// bench just stays empty.
	ClearWorkbench();
	_result = equip;
	if(!equip)
		return;
	SetLang(GuideText, "lang.equip.desc.compose.success", TextDataManager::GetGradeText(equip->Grade()));
	SetActive(NewEquip, true);
	NewEquip.If([&](EquipSlot &slot) { slot.SetEquip(equip, false); });
	SetActive(ResultOk, true);
}

} // namespace Tavro
