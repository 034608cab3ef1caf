/*
 * Shows another player in three tabs: the character, the combat setting and the party. Invalidate
 * stores the record and opens the first tab; the other sections are filled from that record only
 * when their tab is chosen. OnCreate replaces the former popup through _instance, so they don't
 * pile up.
 */
#include "UserInfoPopup.h"

#include "Client/Game/LobbyCharacterController.h"
#include "Client/UI/Party/MyPartySection.h"
#include "Client/UI/Skills/Loadout/ActiveSkillSection.h"
#include "Client/UI/Social/SocialHelper.h"
#include "Client/UI/Social/UserInfoPage.h"
#include "Engine/UI/Toggle.h"

namespace Tavro {

DESCRIBE(UserInfoPopup, TavroPopup, InfoTab, CombatSettingTab, PartyTab, ClassIcon, UserInfoPage, UserCombatSettingSection,
         UserPartySection, OnTabInfo, OnTabCombatSetting, OnTabParty)

void UserInfoPopup::OnCreate()
{
	TavroPopup::OnCreate();
	LobbyCharacterController::EnableTouch = true;
	_around.EnterEnvironment();
	// _instance already points to this popup when the former one is destroyed.
	std::exchange(_instance, this).If([](UserInfoPopup &former) { former.Owner().DestroyNow(); });
}

void UserInfoPopup::Invalidate(Record<Protocol::UserCharacterInfo> info)
{
	if(!info || !info->HasCharacter())
		return;
	_userCharacterInfo = std::move(info);
	const DBCharacter &character = _userCharacterInfo->Character();
	ClassIcon.If([&](TavroImage &icon) { icon.SetSprite(GetClassEmblem(character.Uid(), character.Grade())); });
	SetTitleText(TavroString::Format("{0}{1} {2}", Lang("lang.common.level.eng"), character.Level(),
	                                 Letters::Plain(character.Nickname())));
	// Switched on without a notification because OnTabInfo is called directly below. That fills
	// the page once, even if the tab was already on.
	InfoTab.If([](Toggle &tab) { tab.SetIsOnWithoutNotify(true); });
	OnTabInfo(true);
}

void UserInfoPopup::ShowOnly(const AnyRef &section)
{
	SetActive(UserInfoPage, section == UserInfoPage);
	SetActive(UserCombatSettingSection, section == UserCombatSettingSection);
	SetActive(UserPartySection, section == UserPartySection);
}

void UserInfoPopup::OnTabInfo(bool set)
{
	// The handler is also told when its tab is switched off; acting on that would bring back the
	// section being left.
	if(!set || !_userCharacterInfo)
		return;
	ShowOnly(UserInfoPage);
	Fill(UserInfoPage, _userCharacterInfo);
}

void UserInfoPopup::OnTabCombatSetting(bool set)
{
	if(!set || !_userCharacterInfo || !UserCombatSettingSection)
		return;
	// Set before InvalidateSkill, so the icon is in place when the section is filled.
	UserCombatSettingSection->EmptyRelicIcon = "slot_equipEmptyRelic";
	ShowOnly(UserCombatSettingSection);
	UserCombatSettingSection->InvalidateSkill(_userCharacterInfo);
}

void UserInfoPopup::OnTabParty(bool set)
{
	if(!set || !_userCharacterInfo)
		return;
	ShowOnly(UserPartySection);
	Fill(UserPartySection, _userCharacterInfo.get());
}

} // namespace Tavro
