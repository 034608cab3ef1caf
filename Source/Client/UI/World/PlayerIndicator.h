#pragma once

#include "Client/UI/Widgets/Layout/FitToChildText.h"
#include "Client/UI/Widgets/Text/TavroText.h"

namespace Tavro {

namespace GameData {
class ChapterInfoSpec;
}

/// "3. The Whispering Cut"
std::string GetChapterTitle(const GameData::ChapterInfoSpec &chapter);

/// The party's flag: in which chapter it stands, and how far along its road.
class PlayerIndicator : public Component {
public:
	void Describe(Description &d) override;
	/// Null empties the texts. The numbers count from 1.
	void Invalidate(const GameData::ChapterInfoSpec *spec, int chapter, int dungeon, int stage);

	Ref<TavroText> DungeonName;
	Ref<FitToChildText> StageProgress;
};

} // namespace Tavro
