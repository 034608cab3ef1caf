#include "LoadoutChangeSection.h"

namespace Tavro {

DESCRIBE(LoadoutChangeSection, Component)
DESCRIBE(SkillChangeSection, LoadoutChangeSection)
DESCRIBE(RelicChangeSection, LoadoutChangeSection)

void LoadoutChangeSection::OnExit() {}
void SkillChangeSection::OnExit() {}
void SkillChangeSection::UpdateCurrent() {}
void SkillChangeSection::Invalidate(int, CombatSettingType, const std::string &, OnChanged) {}
void RelicChangeSection::OnCreate() {}
void RelicChangeSection::UpdateCurrent() {}
void RelicChangeSection::Invalidate(int, CombatSettingType, const std::string &, OnChanged) {}

} // namespace Tavro
