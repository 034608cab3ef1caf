#include "ConnectSceneRoot.h"

#include "Client/Game/Dungeon/DungeonManager.h"
#include "GameDataManager/Tables/TextDataManager.h"

namespace Tavro {

DESCRIBE(ConnectSceneRoot, AssistanceSceneRoot, LoadingText)

void ConnectSceneRoot::InitScene()
{
	_rootCanvas = Owner().Below<Canvas>(true);
	Instance = this;
	Hide();
}

void ConnectSceneRoot::Show()
{
	LoadingText.If(
	    [](TavroText &label) { label.SetText(TextDataManager::GetText("lang.connect.server.loading", "Loading...")); });
	_rootCanvas.If([](Canvas &canvas) { canvas.SetEnabled(true); });
	if(!IsInvoking(&ConnectSceneRoot::CheckConnection))
		InvokeRepeating(&ConnectSceneRoot::CheckConnection, 0, .1f);
}

void ConnectSceneRoot::Hide()
{
	CancelInvoke(&ConnectSceneRoot::CheckConnection);
	_rootCanvas.If([](Canvas &canvas) { canvas.SetEnabled(false); });
}

void ConnectSceneRoot::CheckConnection()
{
	if(DungeonManager::Instance().IsConnected())
		Hide();
}

} // namespace Tavro
