#include "DecomposeAnvil.h"

#include "Client/Managers/SoundManager.h"
#include "Client/UI/Currency/CurrencyButton.h"
#include "Client/UI/Rewards/Gains.h"
#include "Client/UI/Rewards/ItemAcquirementPopup.h"
#include "Client/UI/Screens/OwnRequest.h"
#include "Client/UI/Screens/Popups.h"
#include "Client/UI/Slots/ItemMaterial.h"
#include "Rules/Growth.h"
#include "Utils/TavroLog.h"

#include <protocol.pb.h>

using namespace Tavro::GameData;

namespace Tavro {

DESCRIBE(DecomposeAnvil, Anvil, MaterialSection, Material, Material2)

void DecomposeAnvil::Invalidate(Ref<Animator> animator, Callback<> callback)
{
	SetAnimator(animator);
	_completeCallback = std::move(callback);
}

void DecomposeAnvil::ClearWorkbench()
{
	ShowGuide("lang.equip.desc.decompose.select");
	SetActive(MaterialSection, false);
	_selectEquips.clear();
	_price.clear();
	_materialCount = _mythrilCount = 0;
}

/// Logs which record is missing for a decomposition.
static void LogMissingRecord(const DBEquip &equip)
{
	const std::string stepKey = TavroString::Format("equip_enhance.grade{0}.{1}", equip.Grade(), equip.Level());
	const auto *step = GameDataManager::GetData<EquipEnhanceSpec>(UidOf(stepKey));
	if(!step)
		TavroLog::LogError("Selected Equip has no spec {0}", stepKey);
	else if(step->MaterialUids().empty() || step->FuseMaterialCounts().empty())
		TavroLog::LogError("Selected Equip has no material definition {0}", stepKey);
	else
		TavroLog::LogError("Selected Equip has no target grade spec equip_grade.{0}", equip.Grade());
}

bool DecomposeAnvil::Count(const DBEquip &equip, int times)
{
	const auto parts = GetDecomposition(equip.Grade(), equip.Level());
	if(!parts) {
		LogMissingRecord(equip);
		return false;
	}
	_materialUid = parts->Item.Uid;
	_materialCount += times * int64_t(parts->Item.Count);
	_mythrilCount += times * int64_t(parts->Mithril);
	for(const Currency &currency : parts->Price->Currencies()) {
		auto sum = std::ranges::find(_price, currency.Type(), [](const auto &entry) { return entry.first->Type(); });
		if(sum == _price.end())
			sum = _price.insert(sum, {&currency, 0});
		sum->second += times * int64_t(currency.Value());
	}
	return true;
}

bool DecomposeAnvil::SelectTarget(const Record<DBEquip> &target)
{
	if(!target) {
		TavroLog::LogError("Null equip selected");
		return false;
	}
	const bool isDuplicate = _selectEquips.contains(target->Dbid());
	if(isDuplicate)
		TavroLog::LogError("Duplicated Equip {0}", target->Dbid());
	if(isDuplicate || !Count(*target, 1)) {
		TavroLog::LogError("Cannot add equip {0}", target->Dbid());
		return false;
	}
	_selectEquips.emplace(target->Dbid(), target);
	Animate("SelectDecom");
	ShowSums();
	return true;
}

void DecomposeAnvil::DeselectTarget(const Record<DBEquip> &target)
{
	if(!target)
		return TavroLog::LogError("Null equip selected");
	const auto taken = _selectEquips.extract(target->Dbid());
	if(!taken) {
		TavroLog::LogError("Not selected Equip {0}", target->Dbid());
		return TavroLog::LogError("Cannot remove equip {0}", target->Dbid());
	}
	Count(*taken.mapped(), -1);
	if(_selectEquips.empty())
		ClearWorkbench();
	else
		ShowSums();
}

void DecomposeAnvil::ShowSums()
{
	SetActive(GuideText, false);
	SetActive(MaterialSection, true);
	Fill(Material, _materialUid, uint64_t(_materialCount));
	SetActive(Material2, _mythrilCount);
	Material2.If([this](ItemMaterial &row) { row.InvalidateMythril(uint64_t(_mythrilCount)); });

	PriceList price;
	for(const auto &[currency, sum] : _price)
		(*price.Add() = *currency).SetValue(uint32_t(std::min<int64_t>(sum, UINT32_MAX)));
	SetActive(OkButton, true);
	OkButton.If([&](CurrencyButton &button) {
		button.Invalidate(Lang("lang.equip.decompose"), price, {this, [this](bool use) { DoDecomposeRequest(use); }});
	});
}

void DecomposeAnvil::DoDecomposeRequest(bool use)
{
	if(!use)
		return;
	if(std::ranges::none_of(_selectEquips, [](const auto &entry) { return entry.second->Grade() >= EGT_Epic; }))
		return ReqFuse();
	UIManager::Instance()->ShowMessagePopup("", Lang("lang.equip.desc.decompose"), Lang("lang.equip.desc.decompose.epic"),
	                                        {this, [this](MessagePopupResult answer) {
		                                         if(answer == MessagePopupResult::Yes)
			                                         ReqFuse();
	                                         }});
}

void DecomposeAnvil::ReqFuse()
{
	if(_selectEquips.empty())
		return TavroLog::LogError("No equip selected");
	SoundManager::Instance().PlaySound("Snd_UI_Item_Disassemble");
	auto request = OwnRequest<Protocol::ReqEquipFuse>();
	for(const auto &[id, equip] : _selectEquips)
		request.AddEquipIds(id);
	SetActive(Blocker, true);
	_work.Send(
	    request,
	    [this](const Protocol::ResEquipFuse &answer) {
		    Gains gains(answer);
		    gains.TitleKey = "lang.popup.receive.item";
		    if(!gains.List().empty())
			    PopUp<ItemAcquirementPopup>(gains).If([](ItemAcquirementPopup &popup) { popup.SetOneLineGuideText(""); });
		    _completeCallback();
	    },
	    [this] { SetActive(Blocker, false); });
}

} // namespace Tavro
