/*
 * Writes the stage name to the banner for a lost challenge.
 */
#include "ChallengeDefeatView.h"

#include "Client/UI/Screens/Fill.h"

namespace Tavro {

DESCRIBE(ChallengeDefeatView, TavroView, StageText)

void ChallengeDefeatView::SetStageName(const std::string &name)
{
	SetText(StageText, name);
}

} // namespace Tavro
