#include "BindingStoneDetailPopup.h"

#include "Client/Game/User/Skills/TavroSkillHelper.h"
#include "Client/UI/Currency/CurrencyButton.h"
#include "Client/UI/Grids/BindingStoneGridView.h"
#include "Client/UI/Screens/OwnRequest.h"
#include "Client/UI/Screens/Popups.h"
#include "Client/UI/Slots/BindingStoneSlot.h"
#include "Client/UI/Widgets/Text/GradeTag.h"

#include <protocol.pb.h>

using namespace Tavro::GameData;

namespace Tavro {

DESCRIBE(BindingStoneDetailSection, Component, Icon, Name, ItemType, MainStatCaption, MainStat, Grade, Description)
DESCRIBE(BindingStoneDetailPopup, Component, From, To, ButtonSection, EnhanceButton)

int64_t BindingStoneDetailSection::GetStatValue(const BindingStoneInfoSpec &spec, int32_t level)
{
	return spec.StatValue() + spec.StatPerLevel() * (int64_t(level) - 1);
}

std::string BindingStoneDetailSection::GetPassiveDesc(const BindingStoneInfoSpec &spec, int32_t level)
{
	return spec.PassiveSkillUid() ? TavroSkillHelper::GetSkillDesc(spec.PassiveSkillUid(), uint32_t(level)) : "";
}

void BindingStoneDetailSection::Invalidate(const Record<DBBindingStone> &record)
{
	const auto *spec = record ? GameDataManager::GetData<BindingStoneInfoSpec>(record->Uid()) : nullptr;
	Owner().SetActive(spec);
	if(!spec)
		return;
	Icon.If([&](BindingStoneSlot &slot) { slot.InvalidateCube(record); });
	SetText(Name, spec->Name());
	Fill(Grade, spec->Grade());
	SetLang(ItemType, "lang.item.type.bindingstone");
	SetText(MainStatCaption, TextDataManager::StatToString(spec->StatType()));
	SetText(MainStat, std::to_string(GetStatValue(*spec, record->Level())));
	const std::string passive = GetPassiveDesc(*spec, record->Level());
	SetText(Description, passive.empty() ? spec->Desc() : spec->Desc() + "\n" + passive);
}

void BindingStoneDetailSection::InvalidateNext(const Record<DBBindingStone> &record)
{
	const auto next = record ? std::make_shared<DBBindingStone>(*record) : nullptr;
	if(next)
		next->SetLevel(next->Level() + 1);
	Invalidate(next);
}

void BindingStoneDetailPopup::Invalidate(const std::shared_ptr<BindingStoneData> &data, BindingStoneData::OnPick callback)
{
	if(!data)
		return ClosePopupOf(*this);
	_data = data;
	_callback = std::move(callback);
	Fill(From, data->BindingStone);
	To.If([&](BindingStoneDetailSection &next) { next.InvalidateNext(data->LevelMax ? nullptr : data->BindingStone); });
	SetActive(ButtonSection, !data->LevelMax);
	EnhanceButton.If([&](CurrencyButton &button) {
		button.SetGold(Lang("lang.binding.levelup"), data->GoldCount());
		button.SetCallback({this, [this](bool yes) { OnEnhanceButton(yes); }});
		if(!data->Upgradable)
			button.DisableButton("lang.toast.bindingstone.lack");
	});
}

void BindingStoneDetailPopup::OnEnhanceButton(bool yes)
{
	if(!yes)
		return;
	auto request = OwnRequest<Protocol::ReqBindingstonePromote>();
	request.AddBindingStoneUids(_data->Uid());
	// The callback must run to update the cube, so the back key may not close the popup before the answer.
	const auto letClose = [this](bool may) { Owner().Get<ModalPopup>()->UseHandleClose = may; };
	letClose(false);
	_raise.Send(
	    request,
	    [this](const auto &) {
		    _callback(_data);
		    Toast("lang.toast.bindingstone.levelup.all");
		    ClosePopupOf(*this);
	    },
	    [=] { letClose(true); });
}

} // namespace Tavro
