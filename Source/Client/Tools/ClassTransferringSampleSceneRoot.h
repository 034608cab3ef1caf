#pragma once

#include "Client/SceneManagement/SceneRoot.h"
#include "Engine/Objects/Binding.h"

#include <messages.h>

namespace Tavro {

class CharacterBackground;
class ClassTransferringAsset;
class TavroToggleGroup;
class TimelinePlayer;

/// Shows, without a character, how each class rises a grade and how it gets its new looks.
class ClassTransferringSampleSceneRoot : public AssistanceSceneRoot {
public:
	using CutScenes = std::vector<Ref<ClassTransferringAsset>>;

	void Describe(Description &d) override;
	void OnStart() override;
	Tavro::SceneType SceneType() const override { return Tavro::SceneType::ClassTransferring; }

	void OnSelectClassType(int index);
	/// 0: a grade, on the stage; 1 to 3: the cut-scenes.
	void OnSelectAction(int index);
	void OnSelectLang(int index);
	void Play();
	void PlayAdvancementVoice();

	void Invalidate();
	void ActiveAdvancementAsset(GameData::ClassType classType);
	/// False, and nothing changes, when there is no such cut-scene.
	bool ActiveClassTransferringAsset(GameData::ClassType classType, int classTransferringIndex);
	void StopAdvancement();
	void OnStopAdvancementEffect(TimelinePlayer &director);

	Ref<Tavro::CharacterBackground> CharacterBackground;
	Ref<TavroToggleGroup> ClassToggleGroup, ActionToggleGroup, LangToggleGroup;
	/// A class of which the scene has none gets those of the game.
	CutScenes WarriorClassTransferringAssets, RogueClassTransferringAssets, MageClassTransferringAssets,
	    DruidClassTransferringAssets;

private:
	/// None for what is no class.
	CutScenes *CutScenesOf(GameData::ClassType classType);
	void InitCutScenes(GameData::ClassType classType);

	GameData::ClassType _classType{};
	int _action = -1;
	Ref<ClassTransferringAsset> _currentAsset;
	Ref<TimelinePlayer> _advancement;
	BoundEvent<>::Token _onStopped = 0;
};

} // namespace Tavro
