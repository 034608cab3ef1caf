#include "TopNetworkLayer.h"

#include "Client/Managers/ResourceManager.h"

namespace Tavro {

DESCRIBE(TopNetworkLayer, Component, UiPopupTopNetworkRoot)

void TopNetworkLayer::OnCreate()
{
	if(_instance)
		return Owner().DestroyNow();
	_instance = *this;
	Scene::Persist(Owner());
}

Ref<TopNetworkLayer> TopNetworkLayer::Instance()
{
	if(!_instance)
		ResourceManager::Instance().If(
		    [](ResourceManager &resources) { resources.Instantiate<TopNetworkLayer>("UI/Common/TopNetworkLayer"); });
	return _instance;
}

} // namespace Tavro
