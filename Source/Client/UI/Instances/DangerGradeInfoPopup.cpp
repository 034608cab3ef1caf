#include "DangerGradeInfoPopup.h"

#include "Client/Game/User/UserManager/UserManager.h"
#include "Client/UI/Screens/Fill.h"

namespace Tavro {

DESCRIBE(DangerGradeInfoPopup, Component, DangerGrade)

void DangerGradeInfoPopup::Invalidate()
{
	SetText(DangerGrade, GetDangerText());
}

std::string DangerGradeInfoPopup::GetDangerText()
{
	const auto &party = UserManager::Instance()->PartyInstance;
	return Lang("lang.instance.danger.point", party ? party->DangerGrade() : 0);
}

} // namespace Tavro
