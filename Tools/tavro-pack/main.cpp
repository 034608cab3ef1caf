/*
 * Looks up the first argument in a table of steps and runs the one that matches; a step reports
 * failure by throwing, which becomes exit code 1, while unmatched input prints the usage and gives
 * 2.
 */
#include "Icons.h"
#include "World.h"

#include <cstdio>
#include <stdexcept>
#include <string_view>

/// Turns what people write into what the client reads.
int main(int count, char **words)
{
	struct Step {
		std::string_view Name;
		// Arguments after the step's name, so icons with 3 needs a count of 5.
		int Words;
		void (*Run)(char **words);
		const char *Usage;
	};
	static const Step steps[] = {
	    {"icons", 3, [](char **w) { Tavro::BakeIcons(w[0], w[1], w[2]); },
	     "icons PACK CONTENT OUT   bakes the icons that the content names"},
	    {"world", 2,
	     [](char **w) {
		     Tavro::World world;
		     if(!world.Read(w[0]))
			     throw std::runtime_error("the world has mistakes");
		     world.Write(w[1]);
	     },
	     "world CONTENT OUT        makes the game's data and texts into the files that a content server has"},
	    {"untranslated", 1,
	     [](char **w) {
		     Tavro::World world;
		     if(!world.Read(w[0]))
			     throw std::runtime_error("the world has mistakes");
		     world.ListUntranslated();
	     },
	     "untranslated CONTENT     lists the texts that some language still shows in English"},
	};
	try {
		// The count is compared first, so words[1] is read only when it exists.
		for(const Step &step : steps)
			if(count == step.Words + 2 && step.Name == words[1]) {
				step.Run(words + 2);
				return 0;
			}
	}
	catch(const std::exception &error) {
		// Only a matched step throws here, so words[1] is its name.
		std::fprintf(stderr, "tavro-pack %s: %s\n", words[1], error.what());
		return 1;
	}
	std::fprintf(stderr, "tavro-pack\n");
	for(const Step &step : steps)
		std::fprintf(stderr, "  %s\n", step.Usage);
	return 2;
}
