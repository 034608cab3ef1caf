#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace Tavro {

/// The description of a skill or a relic names the values it shows: "Deals <b>{atk.1}</b> damage". This is such a text prepared
/// for formatting: the names are numbers now, and what each stands for is listed beside them.
struct GameDataLang {
	struct ParamInfo {
		/// The name in the braces, without its ".1".
		std::string ParamType;
		int ParamIndex = 0;
		/// What the name means to the skill screens; they set it after each load.
		int ParamTypeInt = 0;
	};

	/// With every tag.
	std::string Result1;
	/// Without tags, except those between bars: "|<i>x{hits}</i>|" keeps its own.
	std::string Result2;
	/// One for each placeholder, in order.
	std::vector<ParamInfo> ParamInfos;

	static GameDataLang Convert(std::string_view text);
};

} // namespace Tavro
