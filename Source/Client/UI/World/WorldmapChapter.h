#pragma once

#include "Client/UI/World/InstanceDungeon.h"

namespace Tavro {

class PlayerIndicator;

/// One chapter on the map. It shows one of three things, as the map tells it: the party's flag, a dungeon or a mine.
class WorldmapChapter : public Component {
public:
	void Describe(Description &d) override;

	// For chapters behind the party, and for those ahead of it.
	void InitChapter(const GameData::ChapterInfoSpec *spec);
	void InitMine(const GameData::ChapterInfoSpec *spec);
	void UnveiledChapter(const GameData::ChapterInfoSpec *spec);
	void UnveiledMine(const GameData::ChapterInfoSpec *spec);
	void CurrentPosition(const GameData::ChapterInfoSpec *spec, int chapter, int dungeon, int stage);
	void ShowInstanceDungeon(const Record<DBInstanceChapter> &info, int index, Tavro::InstanceDungeon::OnEnter callback);
	void ShowInstanceMine(const Record<DBInstanceMine> &info, int index, Tavro::MythrilDungeon::OnEnter callback);

	void AddChildShortcutTag(const std::string &parentShortcutTag);
	/// Of its dungeon, or of its mine when it has none.
	std::string ShortCutTag() const;

	Ref<Tavro::PlayerIndicator> PlayerIndicator;
	Ref<Tavro::InstanceDungeon> InstanceDungeon;
	Ref<Tavro::MythrilDungeon> MythrilDungeon;

private:
	template <class T> const Ref<T> &ShowOnly(const Ref<T> &child);
};

} // namespace Tavro
