/*
 * Plays the boss sound each time the view is shown through Show().
 */
#include "BossAppearanceView.h"

#include "Client/Managers/SoundManager.h"

namespace Tavro {

DESCRIBE(BossAppearanceView, TavroView)

void BossAppearanceView::Show()
{
	TavroView::Show();
	SoundManager::Instance().PlaySound("Snd_UI_Battle_Boss_Appear");
}

} // namespace Tavro
