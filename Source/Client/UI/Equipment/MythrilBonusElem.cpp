#include "MythrilBonusElem.h"

#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/UI/Screens/Fill.h"
#include "Engine/Objects/Component.h"
#include "Rules/Possessions.h"

namespace Tavro {

DESCRIBE(MythrilBonusElem, Component, BonusText, Desc)

void MythrilBonusElem::Invalidate()
{
	const int32_t bonus = UserManager::Instance()->MythrilMiningBonus();
	Owner().SetActive(bonus != 0);
	SetLang(BonusText, "lang.mithril.bonus", bonus);
	SetLang(Desc, "lang.mithril.desc.bonus");
}

} // namespace Tavro
