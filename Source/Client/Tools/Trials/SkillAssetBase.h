#pragma once

#include "Engine/Objects/Object.h"

namespace Tavro {

/// Sample data assets: values as a file of the content can give them.
struct SkillAssetBase : Component {
	void Describe(Tavro::Description &d) override;

	std::string Name, Description;
};

struct SkillAssetTest : SkillAssetBase {
	void Describe(Tavro::Description &d) override;

	int Stat1 = 0, Stat2 = 0, Stat3 = 0, Stat4 = 0;
	uint32_t SpecUid = 0;
};

struct SkillAssetTest2 : SkillAssetBase {
	void Describe(Tavro::Description &d) override;

	std::string Stat1, Stat2;
	std::vector<std::string> ArrayStat1;
	std::vector<int> ListStat2;
	std::vector<uint32_t> ListStat3;
};

} // namespace Tavro
