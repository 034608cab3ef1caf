#include "TavroLangHelper.h"

#include "GameDataManager/Tables/GameDataManager.h"
#include "GameDataManager/Tables/TextDataManager.h"

#include <messages.h>

namespace Tavro {

template <class... Specs> static const std::string *FindName(uint64_t uid)
{
	const std::string *name = nullptr;
	auto find = [&](const auto *spec) { return spec && (name = &spec->Name()); };
	(find(GameDataManager::GetData<Specs>(uid)) || ...);
	return name;
}

std::string TavroLangHelper::GetStageName(uint64_t uid)
{
	using namespace GameData;
	const std::string *name = FindName<AdventureStageInfoSpec, InstanceChapterInfoSpec, InstanceLabyrinthInfoSpec,
	                                   InstanceBastionInfoSpec, InstanceMineInfoSpec, TutorialStageInfoSpec>(uid);
	return name ? *name : TavroString::Format("unknown stageName {0}", uid);
}

std::string TavroLangHelper::GetClassName(GameData::ClassType classType)
{
	std::string_view keyword = TavroString::GetClassKeyword(classType);
	return keyword.empty() ? std::string() : TextDataManager::GetText("lang.character.class." + std::string(keyword));
}

} // namespace Tavro
