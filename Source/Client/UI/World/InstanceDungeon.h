#pragma once

#include "Client/UI/Models/MonsterPortrait.h"
#include "Client/UI/World/MapNode.h"

namespace Tavro {

class Animator;

/// Two grades share a frame; the higher has a plus.
void ShowGradeFrame(const std::vector<Ref<TavroImage>> &frames, const Ref<TavroImage> &plus, int grade);

/// What the party can open in a chapter that it has left behind: a dungeon or a mine. It counts its time down, and asks the
/// server when that is over.
class ChapterNode : public MapNode {
public:
	void Describe(Description &d) override;
	void OnFixedStep() override;

	void Trigger() override { OnDungeonClicked(); }
	void OnDungeonClicked();
	InstanceDungeonStage State() const { return _state; }
	/// The tag by which guides find it.
	std::string ShortCut() const;

	Ref<Object> ActiveSection, InactiveSection, ReadySection, UnveiledSection;
	Ref<Image> PartyClearedMark, UnavailableMark;
	Ref<FitToChildText> RemainTime, OpenTime;
	Ref<TavroText> DungeonName, ReadyDungeonName, UnveiledDungeonName;
	Ref<Animator> AnimationController;

protected:
	/// Of a chapter without a record: ready, or still ahead.
	void InitState(const GameData::ChapterInfoSpec *spec, InstanceDungeonStage state);
	template <class Setting> void ShowRecord(const Setting &info, int index);
	virtual void ShowState();
	virtual void ShowTime(const std::string &text);
	/// It is ready: the party opens it.
	virtual void OpenDungeon() = 0;
	/// It is open, or still ahead.
	virtual void Enter() = 0;
	virtual float BlockTime() const = 0;
	void Wake();

	const GameData::ChapterInfoSpec *_chapterSpec = nullptr;
	InstanceDungeonStage _state = InstanceDungeonStage::Unveiled;
	/// The chapter's place on the map, from 0.
	int _index = 0;

private:
	void UpdateTime();

	uint64_t _endTimestamp = 0;
	int _clearedCount = 0;
	bool _checkExpire = false;
	float _elapseSecond = 0;
};

/// The dungeon of a chapter: who sits in it, and at which grade.
class InstanceDungeon : public ChapterNode {
public:
	void Describe(Description &d) override;

	using OnEnter = TavroType::FunctionParam<const Record<DBInstanceChapter> &>;
	void InitChapter(const GameData::ChapterInfoSpec *spec) { InitState(spec, InstanceDungeonStage::Ready); }
	void UnveiledChapter(const GameData::ChapterInfoSpec *spec) { InitState(spec, InstanceDungeonStage::Unveiled); }
	void Invalidate(const Record<DBInstanceChapter> &info, int index, OnEnter callback);
	void OnOpenDungeon(const Record<DBInstanceChapter> &res);

	Ref<MonsterPortrait> Portrait;
	std::vector<Ref<TavroImage>> Frames;
	Ref<TavroImage> PlusTier;
	Ref<Object> DustEffect1, DustEffect2, DustEffect3, DustEffect4, ClearedState;
	Ref<FitToChildText> ClearedRemainTime;

protected:
	void ShowState() override;
	void ShowTime(const std::string &text) override;
	void OpenDungeon() override;
	void Enter() override;
	float BlockTime() const override { return .5f; }

private:
	Record<DBInstanceChapter> _dungeonInfo;
	OnEnter _callback;
};

class MythrilDungeon : public ChapterNode {
public:
	void Describe(Description &d) override;

	using OnEnter = TavroType::FunctionParam<const Record<DBInstanceMine> &>;
	void InitMine(const GameData::ChapterInfoSpec *spec) { InitState(spec, InstanceDungeonStage::Ready); }
	void UnveiledMine(const GameData::ChapterInfoSpec *spec) { InitState(spec, InstanceDungeonStage::Unveiled); }
	void Invalidate(const Record<DBInstanceMine> &info, int index, OnEnter callback);
	void OnOpenDungeon(const Record<DBInstanceMine> &res);
	/// The setting that says that the player has yet to choose how deep to go in a chapter's new mine.
	static std::string NewMineKey(uint64_t chapterUid) { return "INIT_MINE_" + std::to_string(chapterUid); }

	Ref<Object> ClearMark;

protected:
	void ShowState() override;
	void OpenDungeon() override;
	void Enter() override;
	float BlockTime() const override { return .3f; }

private:
	Record<DBInstanceMine> _dungeonInfo;
	OnEnter _callback;
};

} // namespace Tavro
