#include "EnhanceAnvil.h"

#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/Managers/SoundManager.h"
#include "Client/UI/Currency/CurrencyButton.h"
#include "Client/UI/Screens/OwnRequest.h"
#include "Client/UI/Screens/Popups.h"
#include "Client/UI/Slots/EquipSlot.h"
#include "Client/UI/Slots/ItemMaterial.h"
#include "Rules/Growth.h"
#include "Utils/TavroLog.h"

#include <protocol.pb.h>

using namespace Tavro::GameData;

namespace Tavro {

DESCRIBE(EnhanceAnvil, Anvil, TargetItem, MaterialSection, Material, Material2, OnRepeatButton, OnRepeatEnd, OnRepeatCanceled)

static HoldQueue::Amount ItemFor(const EquipEnhanceSpec &step)
{
	if(step.MaterialUids().empty() || step.MaterialCounts().empty())
		return {Currency_Uid, 0, 0};
	return {Currency_Uid, step.MaterialUids()[0], EnhanceAnvil::IsTutorialFirstAction() ? 0 : int64_t(step.MaterialCounts()[0])};
}

static HoldQueue::Amount MithrilFor(const EquipEnhanceSpec &step)
{
	return {Currency_Mithril, 0, step.EnhanceMithrilCount()};
}

static HoldQueue::Amount GoldFor(const EquipEnhanceSpec &step)
{
	return {Currency_Gold, 0, int64_t(GetAmount(step.ConsumeValue(), Currency_Gold))};
}

bool EnhanceAnvil::IsTutorialFirstAction()
{
	return UserManager::Instance()->IsTutorialFirstAction("equipEnhance");
}

void EnhanceAnvil::OnCreate()
{
	TargetItem.If([this](EquipSlot &slot) { slot.SetCallback({this, [this](const std::string &) { ShowInfo(_targetEquip); }}); });
	OkButton.If([](CurrencyButton &button) { button.ToastPopupPosY = ToastPopupPosY; });
	_hold.TryStep = [this] { return UpdateVirtualTarget(); };
	_hold.Send = [this](uint32_t levels) { Request(_targetEquip->Level() + levels); };
	_hold.Restore = [this] { SelectAgain(); };
}

void EnhanceAnvil::OnEnable()
{
	// The party goes on finding iron and mithril.
	const auto follow = [this](const auto &...) {
		if(_targetEquip && !_hold.Steps() && !_work.IsUnderWay())
			SelectAgain();
	};
	UserManager::Instance()->OnCharacterUpdate.Add({WhileEnabled(), follow});
	UserManager::Instance()->OnItemUpdate.Add({WhileEnabled(), follow});
	follow();
}

void EnhanceAnvil::OnFixedStep()
{
	// The tutorial was skipped: show the real price again.
	if(_showsFree && _targetEquip && !_work.IsUnderWay() && !IsTutorialFirstAction())
		SelectAgain();
}

void EnhanceAnvil::Invalidate(Ref<Animator> animator, Callback<const Record<DBEquip> &> callback)
{
	SetAnimator(animator);
	_completeCallback = std::move(callback);
}

void EnhanceAnvil::ClearWorkbench()
{
	_targetEquip = nullptr;
	_hold.Reset();
	ShowGuide("lang.equip.desc.enhance.select");
	SetActive(TargetItem, false);
	SetActive(MaterialSection, false);
	Animate("Reset");
}

void EnhanceAnvil::SelectTarget(Record<DBEquip> target)
{
	const EquipEnhanceSpec *step = target ? GetEquipEnhancement(target->Grade(), target->Level()) : nullptr;
	if(!step)
		return ClearWorkbench();
	_targetEquip = target;
	_showsFree = IsTutorialFirstAction();
	_hold.Reset();
	SetActive(GuideText, false);
	SetActive(Blocker, false);
	SetActive(TargetItem, true);
	TargetItem.If([&](EquipSlot &slot) { slot.SetEquip(target, false); });
	ShowMaterials(*step);
	if(!OkButton)
		return;
	SetActive(OkButton, true);
	OkButton->Invalidate(Lang("lang.equip.enhance"), _showsFree ? std::nullopt : std::optional(step->ConsumeValue().Currencies()),
	                     {this, [this](bool use) { DoEnhanceRequest(use); }}, {this, [this] { OnRepeatEnd(); }});
	if(!_hold.CanPay({ItemFor(*step)}))
		OkButton->DisableButton("lang.toast.enhance.ironstone.lack");
	else if(!_hold.CanPay({MithrilFor(*step)}))
		OkButton->DisableButton("lang.toast.enhance.mithril.lack");
}

void EnhanceAnvil::SelectAgain()
{
	SelectTarget(_targetEquip ? UserManager::Instance()->GetEquip(_targetEquip->Dbid()) : nullptr);
}

void EnhanceAnvil::ShowMaterials(const EquipEnhanceSpec &step)
{
	const auto show = [this](const Ref<ItemMaterial> &row, const HoldQueue::Amount &needed) {
		SetActive(row, needed.Uid || needed.Count);
		Fill(row, needed.Uid, uint64_t(std::max<int64_t>(_hold.Left(needed.Type, needed.Uid), 0)), uint64_t(needed.Count));
	};
	SetActive(MaterialSection, true);
	show(Material, ItemFor(step));
	show(Material2, MithrilFor(step));
}

void EnhanceAnvil::Strike()
{
	Animate("EnhanceButton");
	SoundManager::Instance().PlaySound("Snd_UI_Item_Reinforce");
}

void EnhanceAnvil::DoEnhanceRequest(bool use)
{
	if(!use || !_targetEquip || _work.IsUnderWay())
		return;
	CancelInvoke(&EnhanceAnvil::ForgetTap);
	_wasTapped = !_wasTapped;
	if(_wasTapped)
		InvokeAfter(&EnhanceAnvil::ForgetTap,
		            float(GameDataManager::GetConfigNumber("config.auto.enhance.toast.time", 2000)) / 1000);
	else
		UIManager::Instance()->ShowToastPopupWithLangKey("lang.toast.enhance.continuous", 2, ToastPopupPosY);
	Strike();
	Request(0);
}

void EnhanceAnvil::OnRepeatButton()
{
	if(IsTutorialFirstAction())
		return DoEnhanceRequest(true);
	ForgetTap();
	if(_targetEquip && !_work.IsUnderWay())
		_hold.Repeat(OkButton);
}

bool EnhanceAnvil::UpdateVirtualTarget()
{
	const uint32_t grade = _targetEquip->Grade(), level = _targetEquip->Level() + _hold.Steps();
	const EquipEnhanceSpec *step = GetEquipEnhancement(grade, level);
	if(!step)
		return false;
	const auto *next = GameDataManager::GetData<EquipEnhanceSpec>(UidOf("equip_enhance.grade", grade, ".", level + 1));
	if(!next) {
		TavroLog::LogError("[AutoEnhance] No enhance spec equip_enhance.grade{0}.{1}", grade, level + 1);
		return false;
	}
	if(!_hold.Add({ItemFor(*step), MithrilFor(*step), GoldFor(*step)}))
		return false;
	Strike();
	TargetItem.If([&](EquipSlot &slot) { slot.SetEquip(_targetEquip, level + 1); });
	ShowMaterials(*next);
	OkButton->SetGold(Lang("lang.equip.enhance"), GoldFor(*next).Count, _hold.Left(Currency_Gold),
	                  {this, [this](bool use) { DoEnhanceRequest(use); }});
	return true;
}

void EnhanceAnvil::Request(uint32_t targetLevel)
{
	auto request = OwnRequest<Protocol::ReqEquipEnhance>();
	request.SetEquipId(_targetEquip->Dbid());
	request.SetTargetLevel(targetLevel);
	request.SetFirstAction(!targetLevel && IsTutorialFirstAction());
	SetActive(Blocker, true);
	_work.Send(
	    request,
	    [this, id = request.EquipId()](const auto &) {
		    _hold.Reset();
		    SetActive(Blocker, false);
		    _completeCallback(UserManager::Instance()->GetEquip(id));
	    },
	    [this] { SelectAgain(); });
}

} // namespace Tavro
