#pragma once

#include "Client/Game/User/Records.h"
#include "Client/UI/Models/MonsterPortrait.h"
#include "Client/UI/Screens/Errand.h"

namespace Tavro {

namespace Protocol {
class ResInstanceCloseAndOpen;
}
class GradeTag;

/// Opens a chapter's dungeon or mine anew, and shows what the party has found there. The callback runs when the player has seen
/// it; when the server refuses, the popup just closes.
class InstanceDungeonEnterPopup : public Component {
public:
	void Describe(Description &d) override;

	void Invalidate(const GameData::ChapterInfoSpec *spec, Callback<const Record<DBInstanceChapter> &> callback);
	void Invalidate(const GameData::ChapterInfoSpec *spec, Callback<const Record<DBInstanceMine> &> callback);
	void OnOk() { OnClose(); }
	/// Not before the server has answered.
	void OnClose();

	Ref<Object> DefaultBanner, MythrilBanner, MythrilIcon, MainRewardObject, SubRewardObject, NoSubRewardObject;
	Ref<FitToChildText> Title;
	Ref<GradeTag> Grade;
	Ref<RewardSlot> ClearReward, SubReward;
	Ref<MonsterPortrait> BossPortrait;
	Ref<TavroText> BossDesc;
	std::vector<Ref<TavroImage>> BossGradeFrame;
	Ref<TavroImage> GradePlus;

private:
	void OpenDungeon(const GameData::ChapterInfoSpec *spec, GameData::DungeonCriteriaType type);
	void OnOpenDungeon(const Protocol::ResInstanceCloseAndOpen &answer, GameData::DungeonCriteriaType type);
	void InvalidatePopup();
	void ShowChapter();
	void ShowMine();
	void UpdateChapterReward(const GameData::InstanceChapterInfoSpec &spec);
	void UpdateChapterReward(const GameData::InstanceMineInfoSpec &spec);
	void SetGrade(int grade);
	/// Logs what is wrong with the data, and closes.
	void Refuse(const std::string &mistake);
	void ClosePopup();

	Record<DBInstanceChapter> _chapterInfo;
	Record<DBInstanceMine> _mineInfo;
	Callback<const Record<DBInstanceChapter> &> _callback;
	Callback<const Record<DBInstanceMine> &> _mineCallback;
	Errand _opening;
};

} // namespace Tavro
