#pragma once

#include "Client/UI/Models/MonsterPortrait.h"
#include "Client/UI/Screens/Rows.h"

namespace Tavro {

/// One stage of a dungeon, with its boss.
class StageElement : public Component {
public:
	void Describe(Description &d) override;
	void Invalidate(int stageIndex, const GameData::InstanceStageInfoSpec *stageSpec,
	                TavroType::FunctionParam<int> callback = {});
	void Select();
	void DeSelect();
	void OnClick() {}

	Ref<Image> Selected;
	Ref<TavroText> Stage;
	Ref<MonsterCard> MonsterInfo;
};

/// A difficulty and what it asks for. Whoever shows it fills it.
class DifficultyElem : public Component {
public:
	void Describe(Description &d) override;

	Ref<TavroText> Difficulty, Condition;
	Ref<Image> Check;
};

/// All stages of a dungeon, and at which of them the player is.
class InstanceStageListPopup : public Component {
public:
	void Describe(Description &d) override;
	void Invalidate(const GameData::InstanceStageInfoSpec *currentStageSpec,
	                const GameData::InstanceDungeonInfoSpec *dungeonSpec);

	Ref<TavroText> Title, NoStageMessage;
	Ref<Object> Content;
	Ref<StageElement> StageElem;

private:
	Rows<StageElement> _slots;
};

} // namespace Tavro
