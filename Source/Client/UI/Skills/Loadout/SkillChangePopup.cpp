#include "SkillChangePopup.h"

#include "Client/Game/User/Loadouts/CombatSettingManager.h"
#include "Client/UI/Screens/Popups.h"

namespace Tavro {

DESCRIBE(SkillChangePopup, Component, NoSkillMessage, InventoryElem, OkButton, OnClickOk)

void SkillChangePopup::Invalidate(int slot, Callback<> callback)
{
	_slot = slot;
	_callback = std::move(callback);
	_slots.clear();
	_selectedSkill.clear();
	RecordList<DBSkill> skills;
	if(const auto own = CombatSettingManager::Instance().MyPartyMemberInfo())
		for(const auto &[id, skill] : own->Skills)
			skills.push_back(skill);
	_rows.Rebuild(InventoryElem, skills, [this](SkillScrollItem &row, const Record<DBSkill> &skill) {
		row.Invalidate(skill, {this, [this](const std::string &id, bool selected) { OnSkillSelected(id, selected); }});
		_slots[skill->Dbid()] = row;
	});
	SetActive(NoSkillMessage, skills.empty());
	SetInteractable(OkButton, false);
}

void SkillChangePopup::OnSkillSelected(const std::string &id, bool selected)
{
	if(selected)
		_slots[_selectedSkill].If([](SkillScrollItem &former) { former.DeSelect(); });
	_selectedSkill = selected ? id : "";
	SetInteractable(OkButton, selected);
}

void SkillChangePopup::OnClickOk()
{
	if(_selectedSkill.empty())
		return;
	auto &loadouts = CombatSettingManager::Instance();
	if(loadouts.IsMyOwnEquippedSkill(_selectedSkill))
		return UIManager::Instance()->ShowDialogPopup(Lang("lang.common.info.name"), "이미 장착된 스킬입니다.");
	const uint64_t baseUid = loadouts.BaseUidForSkill(_selectedSkill);
	if(!baseUid)
		return TavroLog::LogError("Cannot get baseUid for skill {0}", _selectedSkill);
	Protocol::ReqCharacterSkill request;
	const auto *place = request.GetDescriptor()->FindFieldByName(TavroString::Format("skill{0}Uid", _slot));
	if(!place)
		return UIManager::Instance()->ShowDialogPopup("에러", TavroString::Format("$잘못된 스킬 슬롯 {0} 입니다.", _slot));
	request.SetCharacterId(loadouts.MyCharacterId);
	request.GetReflection()->SetUInt64(&request, place, baseUid);
	_change.Send(request, [this](const auto &) {
		_callback();
		InvokeAfter(&SkillChangePopup::DelayedClose, .1f);
	});
}

void SkillChangePopup::DelayedClose()
{
	ClosePopupOf(*this);
}

} // namespace Tavro
