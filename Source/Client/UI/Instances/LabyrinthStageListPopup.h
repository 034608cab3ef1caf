#pragma once

#include "Client/UI/Instances/StageBossElem.h"

namespace Tavro {

class RecyclingList;

/// One level of the labyrinth.
class LabyrinthStageElem : public StageBossElem {
public:
	void Describe(Description &d) override;

	void Invalidate(const GameData::InstanceLabyrinthInfoSpec &spec, int stage);
	/// Its rewards were paid.
	void SetCheck(bool set);

	/// The player is here; has been here.
	Ref<Object> CurrentBG, InvalidBG;
	std::vector<Ref<RewardSlot>> RewardSlots;
	Ref<TavroText> Stage;
};

/// All levels of the labyrinth, the last on top, and how far the player has come.
class LabyrinthStageListPopup : public Component {
public:
	void Describe(Description &d) override;

	void Invalidate();
	void OnInfo();

	Ref<Object> NoStageAlert;
	Ref<RecyclingList> List;

private:
	void FillRow(int index, LabyrinthStageElem &row);

	std::vector<const GameData::InstanceLabyrinthInfoSpec *> _labyrinthList;
	int _currentStage = 0;
};

} // namespace Tavro
