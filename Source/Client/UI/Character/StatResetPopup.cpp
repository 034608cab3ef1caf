#include "StatResetPopup.h"

#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/UI/Character/StatCard.h"
#include "Client/UI/Character/TalentResetPopup.h"
#include "Client/UI/Currency/CurrencyButton.h"
#include "Client/UI/Screens/OwnRequest.h"
#include "Client/UI/Screens/Popups.h"
#include "Rules/Characters.h"
#include "Rules/Talents.h"

#include <protocol.pb.h>

using namespace Tavro::GameData;

namespace Tavro {

DESCRIBE(StatResetPopup, TavroPopup, StatTags, ResetPoints, ResetButton)

void StatResetPopup::Invalidate(Callback<> callback)
{
	static constexpr StatType TYPES[] = {ST_MaxHP,   ST_AttackPower, ST_Defence,    ST_Hit,
	                                     ST_Evasion, ST_Crit,        ST_Resilience, ST_CritDmg};
	const auto character = UserManager::Instance()->CurrentCharacter();
	if(!character)
		return Close();
	_callback = std::move(callback);
	_prevTotalPoint = GetSpentTalentPoints(*character);
	SetResetPrice(ResetButton, TalentKind::Common, {this, [this](bool use) { OnResetButton(use); }});
	SetText(ResetPoints, std::to_string(_prevTotalPoint));
	for(size_t i = 0; i < StatTags.size(); ++i) {
		const int points = i < std::size(TYPES) ? GetTalentPoints(*character, TYPES[i]) : 0;
		SetActive(StatTags[i], points != 0);
		if(points && StatTags[i])
			StatTags[i]->InvalidateReset(TYPES[i], uint32_t(points));
	}
}

void StatResetPopup::OnResetButton(bool use)
{
	if(!use)
		return;
	auto request = OwnRequest<Protocol::ReqCharacterResetCommonTalent>();
	const auto onResetComplete = [this](const auto &) {
		Close();
		UIManager::Instance()->ShowDialogPopup(Lang("lang.character.talent.reset.complete"),
		                                       Lang("lang.character.desc.talent.reset.info", _prevTotalPoint));
		_callback();
	};
	_reset.Send(request, onResetComplete, [this] { _callback(); });
}

} // namespace Tavro
