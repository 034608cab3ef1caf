/*
 * Fills the banner for a won challenge with a stage name and a title given as a text key.
 */
#include "ChallengeVictoryView.h"

#include "Client/UI/Screens/Fill.h"
#include "Client/UI/Widgets/Effects/TavroStyle.h"
#include "GameDataManager/Tables/GameDataManager.h"

namespace Tavro {

DESCRIBE(ChallengeVictoryView, TavroView, TitleText, StageText)

void ChallengeVictoryView::SetStageName(const std::string &name)
{
	SetText(StageText, name);
}

void ChallengeVictoryView::SetTitleKey(const std::string &key)
{
	SetText(TitleText, TextDataManager::GetText(key));
	if(TitleText)
		TitleText->Owner().Get<TavroStyle>().If([&](TavroStyle &style) {
			// The style gets the same key as the label, so the two don't refer to different texts.
			style.Uid = GameDataManager::GetUidByString(key);
			style.UidString = key;
		});
}

} // namespace Tavro
