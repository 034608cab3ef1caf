#pragma once

#include "Utils/ITavroInit.h"
#include "Utils/Singleton.h"

#include <messages.h>

namespace Tavro {

/// A hero and a monster for developers who want somebody to fight before any data is loaded.
class TavroCombatTest : public Singleton<TavroCombatTest>, public ITavroInit {
public:
	void Awake() override;
	void Start() override {}
	void Update() override {}
	void Destroy() override {}

	std::vector<GameData::CharacterInfoSpec> CharacterList, MonsterList;
};

} // namespace Tavro
