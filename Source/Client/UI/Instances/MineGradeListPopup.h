#pragma once

#include "Client/Managers/GlobalEventManager.h"
#include "Client/UI/Instances/StageBossElem.h"

namespace Tavro {

class GradeTag;
class RecyclingList;

struct MineStageInfo {
	/// The stage with which the list was opened.
	uint64_t CurrentUid = 0;
	const GameData::InstanceMineInfoSpec *Spec = nullptr;
	bool Available = false;
	/// Receives the chosen row's index.
	Tavro::Callback<int> Callback;
};

/// One level of a mine.
class MineGradeElem : public StageBossElem {
public:
	void Describe(Description &d) override;
	void OnEnable() override;
	void OnDisable() override;

	/// Whether it is the current one.
	bool Invalidate(const MineStageInfo &info, int index);
	void SetSelect(bool selected);
	void OnClick();

	Ref<Object> CurrentTag, InvalidBG, SelectFrame;
	Ref<RewardSlot> Reward;
	Ref<GradeTag> Grade;
	Ref<FitToChildText> StageName;

private:
	int _index = 0;
	/// None while it can't be chosen.
	Callback<int> _callback;
	GlobalEventManager::Token _deselectListener{};
};

/// How deep the player goes into a mine: up to one level below the deepest that the party has cleared.
class MineGradeListPopup : public Component {
public:
	void Describe(Description &d) override;

	/// The callback hears of a stage other than the current one. Closes for a mine that the data doesn't know.
	void Invalidate(uint64_t dungeonUid, uint64_t currentStageUid, Callback<uint64_t> callback);
	void OnSelect(int index) { _selectedStage = index; }
	void OnEnter();
	void OnInfo();

	Ref<Object> NoStageAlert;
	Ref<RecyclingList> List;

private:
	std::vector<MineStageInfo> _mineList;
	int _selectedStage = 0;
	uint64_t _currentStageUid = 0;
	Callback<uint64_t> _callback;
};

} // namespace Tavro
