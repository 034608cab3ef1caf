#pragma once

#include "Utils/Singleton.h"

#include <map>
#include <set>
#include <string>

namespace Tavro {

/// Keeps a long evening's memory in check: models and effects that several stages in a row didn't need are released.
class AssetMaintenanceManager : public Singleton<AssetMaintenanceManager> {
public:
	/// So many stages without use are forgiven.
	static constexpr int CharacterUnHitCount = 3, MonsterUnHitCount = 2;

	void AddCharacterAssetCache(const std::string &key) { _characters.Used.insert(key); }
	void AddMonsterAssetCache(const std::string &key) { _monsters.Used.insert(key); }
	/// Another stage is over.
	void CheckMaintainability();
	bool ShouldMaintain(const std::string &key) const { return _permanentMaintainingAssets.contains(key); }
	/// Loads ahead what every player meets first, and keeps it for good.
	void OnLogin();
	void Reset();

private:
	struct Cache {
		int UnHitCount;
		std::map<std::string, int> Left = {};
		std::set<std::string> Used = {};
	};

	Cache _characters{CharacterUnHitCount}, _monsters{MonsterUnHitCount};
	std::set<std::string> _permanentMaintainingAssets;
};

} // namespace Tavro
