#include "AttendanceRewardSelectPopup.h"

#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/Managers/UIManager.h"
#include "Client/SceneManagement/TavroSceneManager.h"
#include "Client/UI/Attendance/AttendancePopup.h"
#include "Client/UI/Screens/Popups.h"
#include "Client/UI/Skills/SkillBookSlot.h"
#include "Client/UI/Skills/SkillTooltip.h"
#include "Rules/Rewards.h"

#include <protocol.pb.h>

namespace Tavro {

DESCRIBE(AttendanceRewardSelectPopup, TavroPopup, SkillBooks, Places, RadioButtons, Fairy, PopupBg0, PopupBg1, OkButton,
         OnClickOkButton, OnClickDisabledOkButton)

template <class T> static Ref<T> PartAt(const std::vector<Ref<T>> &parts, size_t index)
{
	return index < parts.size() ? parts[index] : Ref<T>();
}

void AttendanceRewardSelectPopup::Invalidate(uint64_t rewardSetUid)
{
	SetSprite(Fairy, TavroSpriteAtlasType::DialogCharacter, "event_orla01");
	_rewardItemUids.clear();
	if(const auto *set = GameDataManager::GetData<GameData::AttendanceSelectRewardInfoSpec>(rewardSetUid)) {
		AttendancePopup::ShowBackground(rewardSetUid, PopupBg0, PopupBg1);
		SetSubTitleText(set->Name());
		_rewardItemUids = GetOfferedRewards(*set);
	}
	for(size_t i = 0; i < SkillBooks.size(); ++i)
		ShowBook(i);
	OnSelectReward(-1);
}

void AttendanceRewardSelectPopup::ShowBook(size_t index)
{
	const auto *skill =
	    index < _rewardItemUids.size() ? TavroSkillHelper::GetAttendanceRewardSkillInfo(_rewardItemUids[index]) : nullptr;
	const Ref<SkillBookSlot> book = SkillBooks[index];
	SetActive(PartAt(Places, index), skill);
	SetActive(book, skill);
	if(!skill || !book)
		return;
	book->SetSkill(skill->Uid(), 0);
	book->EnableDefaultTooltip = false;
	book->SetClickListener({this, [=, this](BaseSlot &) { ShowTooltip(int(index)); }});
}

Ref<SkillBookSlot> AttendanceRewardSelectPopup::GetSkillBookSlot(int index) const
{
	return PartAt(SkillBooks, size_t(index));
}

void AttendanceRewardSelectPopup::ShowTooltip(int index)
{
	PopUp<SkillTooltip>(GetSkillBookSlot(index)->Uid, 1u).If([=, this](SkillTooltip &card) {
		card.SetButtonEvent(0, {this, [=, this](const std::string &) { OnSelectReward(index); }}, Lang("lang.attendance.select"));
		card.SetButtonEvent(1, {}, Lang("lang.common.check"));
		card.ShowButtonSection(true);
	});
}

void AttendanceRewardSelectPopup::OnSelectReward(int index)
{
	_selectedIndex = size_t(index) < _rewardItemUids.size() ? index : -1;
	for(int i = 0; i < int(SkillBooks.size()); ++i) {
		GetSkillBookSlot(i).If([=, this](SkillBookSlot &book) { book.SetSelected(i == _selectedIndex); });
		SetActive(PartAt(RadioButtons, size_t(i)), i == _selectedIndex);
	}
	SetInteractable(OkButton, _selectedIndex >= 0);
}

void AttendanceRewardSelectPopup::OnClickOkButton()
{
	if(_selectedIndex < 0)
		return;
	const auto reply = _start.Begin<Protocol::ResAttendanceStart>([this](const auto &) {
		Close();
		UIManager::Instance()->CheckAndOpenAttendancePopup(TavroSceneManager::Instance().CurrentSceneType, true);
	});
	if(reply)
		UserManager::Instance()->AttendanceStart(_rewardItemUids[size_t(_selectedIndex)], *reply);
}

void AttendanceRewardSelectPopup::OnClickDisabledOkButton()
{
	Toast("lang.toast.attendance.select.fail");
}

} // namespace Tavro
