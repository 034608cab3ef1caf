#pragma once

#include "Utils/Singleton.h"

#include <map>
#include <set>
#include <string>

namespace Tavro {

/// Limits memory in long sessions: releases the models and effects that several stages in a row did not use.
class AssetMaintenanceManager : public Singleton<AssetMaintenanceManager> {
public:
	/// The number of stages that an asset may stay unused.
	static constexpr int CharacterUnHitCount = 3, MonsterUnHitCount = 2;

	void AddCharacterAssetCache(const std::string &key) { _characters.Used.insert(key); }
	void AddMonsterAssetCache(const std::string &key) { _monsters.Used.insert(key); }
	/// Call it after each stage.
	void CheckMaintainability();
	bool ShouldMaintain(const std::string &key) const { return _permanentMaintainingAssets.contains(key); }
	/// Preloads the assets that every player needs first, and never releases them.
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
