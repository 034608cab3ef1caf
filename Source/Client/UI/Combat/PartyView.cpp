#include "PartyView.h"

#include "Client/Game/User/Loadouts/CombatSettingManager.h"
#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/UI/Character/DbCharacterView.h"
#include "Client/UI/Screens/Fill.h"
#include "Engine/Animation/ClipPlayer.h"
#include "Utils/TavroTime.h"

namespace Tavro {

DESCRIBE(PartyStatusView, Component, OffIndicator, ActionNotifierAnimation, ActionNotifierIcon)
DESCRIBE(PartyView, Component, CharacterViews, StatusViews)

void PartyStatusView::OnCreate()
{
	const auto show = [this](const PartyMemberStatus &status) {
		if(status.CharacterId == _unitId)
			return Invalidate(status);
		// The list that follows a lost connection may lack this member.
		Invalidate();
	};
	if(UserManager::IsLoaded())
		UserManager::Instance()->OnPartyMemberStatusUpdate.Add({this, show});
}

void PartyStatusView::BindUnit(const std::string &characterId)
{
	// Whoever had this card before may have left while his icon was shown.
	if(characterId != _unitId)
		ActionNotifierAnimation.If([](ClipPlayer &clip) {
			clip.Stop();
			clip.Owner().Alpha = 0;
		});
	_unitId = characterId;
	_actionNotificationTimestamp = 0;
}

void PartyStatusView::Invalidate()
{
	// A member who was never there has no status. Actions are shown when they are told, not again after each stage.
	const PartyMemberStatus *status = UserManager::Instance()->GetPartyMemberStatus(_unitId);
	SetActive(OffIndicator, !status || !status->Connected);
}

void PartyStatusView::Invalidate(const PartyMemberStatus &status)
{
	SetActive(OffIndicator, !status.Connected);
	const uint64_t now = TavroTime::UtcNowULong();
	// Whoever leaves still has his last action.
	if(!status.Connected || ElapsedMs(now, _actionNotificationTimestamp) < NotificationGap ||
	   !SetActionNotifierIcon(status.UserAction))
		return;
	_actionNotificationTimestamp = now;
	ActionNotifierAnimation.If([](ClipPlayer &clip) { clip.Play(); });
}

bool PartyStatusView::SetActionNotifierIcon(UserAction action)
{
	static constexpr std::pair<UserAction, const char *> icons[] = {
	    {UserAction::SkillLab, "icon_party04"},          {UserAction::EquipRefinery, "icon_party01"},
	    {UserAction::AncientTower, "icon_party03"},      {UserAction::BlackSmith, "icon_party02"},
	    {UserAction::CharacterManaging, "icon_party05"}, {UserAction::DungeonChallenge, "icon_party06"},
	    {UserAction::AutoHunting, "icon_party08"},       {UserAction::AdventureChallenge, "icon_party07"},
	    {UserAction::HallOfBinding, "icon_party09"}};
	for(const auto &[known, icon] : icons)
		if(known == action && ActionNotifierIcon) {
			ActionNotifierIcon->SetIcon(icon);
			return true;
		}
	return false;
}

void PartyView::Invalidate()
{
	const UserManager &user = *UserManager::Instance();
	if(!user.Party)
		return;
	// A card that stays is not hidden in between: its icon's clip would stop, and leave the icon there.
	size_t place = 0;
	for(const auto &member : CombatSettingManager::Instance().PartyInfos) {
		if(!member || member->CharacterId == user.CharacterId)
			continue;
		if(place < CharacterViews.size() && CharacterViews[place]) {
			CharacterViews[place]->Show();
			CharacterViews[place]->BindUnit(member->CharacterId);
		}
		if(place < StatusViews.size() && StatusViews[place]) {
			StatusViews[place]->BindUnit(member->CharacterId);
			StatusViews[place]->Invalidate();
		}
		++place;
	}
	for(size_t free = place; free < CharacterViews.size(); ++free)
		SetActive(CharacterViews[free], false);
	for(size_t free = place; free < StatusViews.size(); ++free)
		StatusViews[free].If([](PartyStatusView &view) { view.UnbindUnit(); });
}

std::string PartyView::GetPartyMemberId(int index)
{
	const auto &party = UserManager::Instance()->Party;
	const auto *seat = party ? party->GetDescriptor()->FindFieldByName(TavroString::Format("character{0}Id", index)) : nullptr;
	return seat ? party->GetReflection()->GetString(*party, seat) : "";
}

} // namespace Tavro
