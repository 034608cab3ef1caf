#include "PassiveEffectElem.h"

#include "Client/UI/Equipment/SoulNameElem.h"
#include "Client/UI/Screens/Fill.h"
#include "Engine/Objects/Component.h"
#include "Rules/Possessions.h"

using namespace Tavro::GameData;

namespace Tavro {

DESCRIBE(PassiveEffectElem, Component, Symbol, Title, Desc)

void PassiveEffectElem::Invalidate(const std::string &title, const std::string &description, SoulGradeType grade)
{
	SetText(Title, title);
	SetText(Desc, description);
	ShowSoulGrade(Symbol, grade);
}

} // namespace Tavro
