#include "SoulNameElem.h"

#include "Client/UI/Screens/Fill.h"
#include "Engine/Objects/Component.h"
#include "Rules/Possessions.h"

using namespace Tavro::GameData;

namespace Tavro {

DESCRIBE(SoulNameElem, Component, GradeSymbol, SoulName)

void ShowSoulGrade(const Ref<TavroImage> &symbol, SoulGradeType grade)
{
	SetSprite(symbol, TavroString::Format("icon_equipOptionT{0:00}", grade >= 1 && grade <= 4 ? grade + 1 : 1));
}

void SoulNameElem::Invalidate(uint64_t uid)
{
	const auto *soul = GameDataManager::GetData<EquipDragonSoulSpec>(uid);
	if(!soul)
		return Owner().SetActive(false);
	SetText(SoulName, soul->Name());
	ShowSoulGrade(GradeSymbol, soul->SoulGrade());
}

} // namespace Tavro
