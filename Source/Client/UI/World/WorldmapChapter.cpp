/*
 * Switches a map entry between its three children and hands the chosen one its data. The public
 * Init, Unveiled, Show and CurrentPosition calls go through ShowOnly first, so the last such call
 * decides what is visible. The shortcut methods leave visibility alone and look only at which
 * children are set.
 */
#include "WorldmapChapter.h"

#include "Client/UI/Screens/Fill.h"
#include "Client/UI/ShortCut/TavroShortCut.h"
#include "Client/UI/Widgets/Layout/TavroUIExtension.h"
#include "Client/UI/World/PlayerIndicator.h"

namespace Tavro {

using GameData::ChapterInfoSpec;

DESCRIBE(WorldmapChapter, Component, PlayerIndicator, InstanceDungeon, MythrilDungeon)

template <class T> const Ref<T> &WorldmapChapter::ShowOnly(const Ref<T> &child)
{
	// T is deduced from the member passed in, so for InstanceDungeon the three lines give false,
	// true, false. This relies on the three children having different types. The Tavro:: prefix is
	// needed because inside the class the bare names mean the members.
	SetActive(PlayerIndicator, std::is_same_v<T, Tavro::PlayerIndicator>);
	SetActive(InstanceDungeon, std::is_same_v<T, Tavro::InstanceDungeon>);
	SetActive(MythrilDungeon, std::is_same_v<T, Tavro::MythrilDungeon>);
	return child;
}

void WorldmapChapter::InitChapter(const ChapterInfoSpec *spec)
{
	ShowOnly(InstanceDungeon).If([=](auto &node) { node.InitChapter(spec); });
}

void WorldmapChapter::InitMine(const ChapterInfoSpec *spec)
{
	ShowOnly(MythrilDungeon).If([=](auto &node) { node.InitMine(spec); });
}

void WorldmapChapter::UnveiledChapter(const ChapterInfoSpec *spec)
{
	ShowOnly(InstanceDungeon).If([=](auto &node) { node.UnveiledChapter(spec); });
}

void WorldmapChapter::UnveiledMine(const ChapterInfoSpec *spec)
{
	ShowOnly(MythrilDungeon).If([=](auto &node) { node.UnveiledMine(spec); });
}

void WorldmapChapter::CurrentPosition(const ChapterInfoSpec *spec, int chapter, int dungeon, int stage)
{
	Fill(ShowOnly(PlayerIndicator), spec, chapter, dungeon, stage);
}

void WorldmapChapter::ShowInstanceDungeon(const Record<DBInstanceChapter> &info, int index,
                                          Tavro::InstanceDungeon::OnEnter callback)
{
	Fill(ShowOnly(InstanceDungeon), info, index, std::move(callback));
}

void WorldmapChapter::ShowInstanceMine(const Record<DBInstanceMine> &info, int index, Tavro::MythrilDungeon::OnEnter callback)
{
	Fill(ShowOnly(MythrilDungeon), info, index, std::move(callback));
}

void WorldmapChapter::AddChildShortcutTag(const std::string &parentShortcutTag)
{
	// A parent tag "map" gives "map_instancedungeon" here and "map_mythrildungeon" below; a child
	// that is not set gets no shortcut.
	if(InstanceDungeon)
		TavroUIExtension::AddShortCut<TavroShortCut>(InstanceDungeon->Owner(), parentShortcutTag + "_instancedungeon");
	if(MythrilDungeon)
		TavroUIExtension::AddShortCut<TavroShortCut>(MythrilDungeon->Owner(), parentShortcutTag + "_mythrildungeon");
}

std::string WorldmapChapter::ShortCutTag() const
{
	// Goes by which child is set, not by which is shown, and gives an empty text when neither is.
	return InstanceDungeon ? InstanceDungeon->ShortCut() : MythrilDungeon ? MythrilDungeon->ShortCut() : "";
}

} // namespace Tavro
