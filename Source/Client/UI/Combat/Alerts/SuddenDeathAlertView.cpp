/*
 * Fills the title and the description of the sudden death alert.
 */
#include "SuddenDeathAlertView.h"

#include "Client/UI/Screens/Fill.h"
#include "GameDataManager/Tables/GameDataManager.h"

namespace Tavro {

DESCRIBE(SuddenDeathAlertView, TavroView, Title, Description)

void SuddenDeathAlertView::Invalidate(int additionalDamagePercent)
{
	SetText(Title, TextDataManager::GetText("lang.arena.sudden_death"));
	// The text takes the bonus as a fraction, so 50 percent is passed as 0.5.
	SetText(Description,
	        TextDataManager::GetFormattedText("lang.arena.desc.sudden_death.effect", float(additionalDamagePercent) * .01f));
}

} // namespace Tavro
