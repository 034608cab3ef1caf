/*
 * Forwards stage names to the shared rules and builds the text key of a class from its keyword.
 */
#include "TavroLangHelper.h"

#include "GameDataManager/Tables/GameDataManager.h"
#include "GameDataManager/Tables/TextDataManager.h"
#include "Rules/Stages.h"

#include <messages.h>

namespace Tavro {

std::string TavroLangHelper::GetStageName(uint64_t uid)
{
	// The qualifier matters: the plain name would find this method again and never return.
	return Tavro::GetStageName(uid);
}

std::string TavroLangHelper::GetClassName(GameData::ClassType classType)
{
	std::string_view keyword = TavroString::GetClassKeyword(classType);
	// Without a keyword the key would be incomplete, so nothing is looked up.
	return keyword.empty() ? std::string() : TextDataManager::GetText("lang.character.class." + std::string(keyword));
}

} // namespace Tavro
