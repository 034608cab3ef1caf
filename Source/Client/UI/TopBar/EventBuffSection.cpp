#include "EventBuffSection.h"

#include "Client/Game/User/Skills/TavroSkillHelper.h"
#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/Managers/UIManager.h"
#include "Client/UI/Screens/Fill.h"
#include "Utils/TavroTime.h"

#include <messages.h>

namespace Tavro {

DESCRIBE(EventBuffSection, Component, BuffIcons, OnClickPartyBuff)
DESCRIBE(EventBuffInfoElement, TavroView, BuffIcon, BuffNameLabel, BuffDescLabel, RemainTime)
DESCRIBE(EventBuffInfoPopup, TavroPopup, EventBuffInfoElements)

void EventBuffSection::Invalidate(const PartyBuff &partyBuff)
{
	_eventBuffs->clear();
	if(partyBuff.SkillUid && partyBuff.Timestamp > TavroTime::UtcNowULong())
		_eventBuffs->push_back(partyBuff);
	Invalidate();
}

void EventBuffSection::Invalidate()
{
	size_t used = 0;
	for(const PartyBuff &buff : *_eventBuffs)
		if(buff.SkillUid && buff.Timestamp >= TavroTime::UtcNowULong() && used < BuffIcons.size())
			BuffIcons[used++].If([&](TavroImage &icon) {
				const auto *skill = TavroSkillHelper::GetSkillInfo(buff.SkillUid);
				icon.SetActiveObject(skill);
				if(skill)
					icon.SetIcon(skill->IconName());
			});
	for(; used < BuffIcons.size(); ++used)
		SetActive(BuffIcons[used], false);
}

void EventBuffSection::OnClickPartyBuff()
{
	if(!_eventBuffs->empty())
		UIManager::Instance()->OpenPopup<EventBuffInfoPopup>().If(
		    [this](EventBuffInfoPopup &popup) { popup.Invalidate(_eventBuffs); });
}

bool EventBuffInfoElement::Invalidate(const PartyBuff &partyBuff)
{
	const auto *skill = partyBuff.SkillUid ? TavroSkillHelper::GetSkillInfo(partyBuff.SkillUid) : nullptr;
	if(!skill)
		return false;
	BuffIcon.If([&](TavroImage &icon) { icon.SetIcon(skill->IconName()); });
	BuffNameLabel.If([&](TavroText &label) { label.SetText(skill->Name()); });
	BuffDescLabel.If([&](FitToChildText &label) { label.SetText(TavroSkillHelper::GetSkillDesc(partyBuff.SkillUid, 1)); });
	RemainTime.If([&](Tavro::RemainTime &label) { label.Invalidate(partyBuff.Timestamp); });
	return true;
}

void EventBuffInfoPopup::Invalidate(std::shared_ptr<const PartyBuffs> buffs)
{
	_eventBuffs = std::move(buffs);
	Invalidate();
	constexpr auto refresh = static_cast<void (EventBuffInfoPopup::*)()>(&EventBuffInfoPopup::Invalidate);
	if(!IsInvoking(refresh))
		InvokeRepeating(refresh, 1, 1);
}

void EventBuffInfoPopup::Invalidate()
{
	Clear();
	if(!_eventBuffs)
		return;
	for(size_t i = 0; i < _eventBuffs->size() && i < EventBuffInfoElements.size(); ++i)
		EventBuffInfoElements[i].If([&](EventBuffInfoElement &row) { row.Show(row.Invalidate((*_eventBuffs)[i])); });
}

void EventBuffInfoPopup::Clear()
{
	for(const Ref<EventBuffInfoElement> &row : EventBuffInfoElements)
		row.If([](EventBuffInfoElement &present) { present.Hide(); });
}

} // namespace Tavro
