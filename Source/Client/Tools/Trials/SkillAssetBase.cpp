/*
 * Names the fields of a base and of two kinds derived from it.
 */
#include "SkillAssetBase.h"

namespace Tavro {

DESCRIBE(SkillAssetBase, Component, Name, Description)
DESCRIBE(SkillAssetTest, SkillAssetBase, Stat1, Stat2, Stat3, Stat4, SpecUid)
DESCRIBE(SkillAssetTest2, SkillAssetBase, Stat1, Stat2, ArrayStat1, ListStat2, ListStat3)

} // namespace Tavro
