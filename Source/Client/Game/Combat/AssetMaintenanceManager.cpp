#include "AssetMaintenanceManager.h"

#include "Client/Managers/AddressableManager.h"
#include "Client/UI/Widgets/Images/SpriteManager.h"

namespace Tavro {

void AssetMaintenanceManager::CheckMaintainability()
{
	std::set<std::string> removed;
	for(Cache *cache : {&_characters, &_monsters}) {
		for(auto &[key, left] : cache->Left)
			--left;
		for(const std::string &key : cache->Used)
			if(!key.empty())
				cache->Left[key] = cache->UnHitCount;
		cache->Used.clear();
		for(const auto &[key, left] : cache->Left)
			if(left < 0 && !ShouldMaintain(key))
				removed.insert(key);
	}
	for(const std::string &key : removed) {
		AddressableManager::Instance().Release(key);
		_characters.Left.erase(key);
		_monsters.Left.erase(key);
	}
}

void AssetMaintenanceManager::OnLogin()
{
	using enum TavroSpriteAtlasType;
	for(const TavroSpriteAtlasType atlas : {Common, LoadingBg, Portrait, IconEquip, IconSkill, IconEtc, IconItem})
		SpriteManager::Instance().Preload(atlas);
	for(const char *key :
	    {"monster.goblin", "monster.goblinarcher", "TL_MON_Goblin_Normal_Slash_01", "_TL_FX_Mon_Goblin_Slash_01_Hit",
	     "TL_MON_Goblin_Normal_Projectile_01", "_TL_FX_Mon_Goblin_Project_Hit_01"}) {
		AddressableManager::Instance().Preload(key, 4);
		_permanentMaintainingAssets.insert(key);
	}
}

void AssetMaintenanceManager::Reset()
{
	_characters = {CharacterUnHitCount};
	_monsters = {MonsterUnHitCount};
}

} // namespace Tavro
