#include "TavroGameExtensions.h"

#include "Utils/TavroLog.h"

namespace Tavro {

void TavroGameExtensions::SetLayer(Object &object, const std::string &layerName, bool recursively)
{
	// The game's layers are registered with the engine on first use.
	for(const char *known : {"Outline", "OutlineCharacter", "OutlineMonster", "OutlineCharacterRenderer",
	                         "OutlineCharacterRenderer2", "OutlineMonsterRenderer", "OutlineMonsterRenderer2"})
		if(layerName == known && Object::FindLayer(layerName) < 0)
			Object::LayerNames.push_back(layerName);
	const int layer = Object::FindLayer(layerName);
	if(layer < 0)
		TavroLog::LogError("An error is occured in SetLayer() : {0} / {1}", layerName, layer);
	SetLayer(object, std::max(layer, 0), recursively);
}

void TavroGameExtensions::SetLayer(Object &object, int layerIndex, bool recursively)
{
	object.Layer = layerIndex;
	if(recursively)
		for(const Ref<Object> &below : object.AllBelow<Object>(true))
			below->Layer = layerIndex;
}

} // namespace Tavro
