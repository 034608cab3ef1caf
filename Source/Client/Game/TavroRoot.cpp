/*
 * Passes the engine's lifecycle calls on to a fixed list of services, in list order. All are awake
 * before the first one starts.
 */
#include "TavroRoot.h"

#include "Client/Game/Dungeon/DungeonManager.h"
#include "Client/Tools/TavroCombatTest.h"
#include "SocketConnection/MainThreadDispatcher.h"

namespace Tavro {

DESCRIBE(TavroRoot, Component)

void TavroRoot::Init()
{
	MonoSingleton::Init();
	_initList = {&TavroCombatTest::Instance(), &MainThreadDispatcher::Instance(), &DungeonManager::Instance()};
	for(ITavroInit *service : _initList)
		service->Awake();
}

void TavroRoot::OnStart()
{
	for(ITavroInit *service : _initList)
		service->Start();
}

void TavroRoot::OnFrame(float)
{
	for(ITavroInit *service : _initList)
		service->Update();
}

void TavroRoot::OnDestroy()
{
	for(ITavroInit *service : _initList)
		service->Destroy();
	// The services are singletons that the list doesn't own; once it is empty, a late frame
	// reaches none of them.
	_initList.clear();
}

} // namespace Tavro
