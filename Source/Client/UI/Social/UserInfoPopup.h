#pragma once

#include "Client/Game/User/Records.h"
#include "Client/UI/Popup/TavroPopup.h"
#include "Client/UI/Screens/Surroundings.h"

namespace Tavro {

class ActiveSkillSection;
class Toggle;
class UserInfoPage;
class UserPartySection;

/// Another player's character: what it is and wears, what it fights with, and its party. Only one is open at a time.
class UserInfoPopup : public TavroPopup {
public:
	void Describe(Description &d) override;
	void OnCreate() override;
	void OnDestroy() override { _around.Restore(); }

	using TavroPopup::Invalidate;
	void Invalidate(Record<Protocol::UserCharacterInfo> info);
	void OnTabInfo(bool set);
	void OnTabCombatSetting(bool set);
	void OnTabParty(bool set);

	Ref<Toggle> InfoTab, CombatSettingTab, PartyTab;
	Ref<TavroImage> ClassIcon;
	Ref<Tavro::UserInfoPage> UserInfoPage;
	Ref<ActiveSkillSection> UserCombatSettingSection;
	Ref<Tavro::UserPartySection> UserPartySection;

private:
	void ShowOnly(const AnyRef &section);

	static inline Ref<UserInfoPopup> _instance;
	Record<Protocol::UserCharacterInfo> _userCharacterInfo;
	Surroundings _around;
};

} // namespace Tavro
