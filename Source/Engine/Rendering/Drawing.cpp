#include "Engine/Rendering/Drawing.h"

#include <SDL_filesystem.h>

namespace Tavro {

std::string Drawing::BuiltIcons()
{
	const std::unique_ptr<char, decltype(&SDL_free)> folder(SDL_GetBasePath(), SDL_free);
	return std::string(folder ? folder.get() : "") + "../icons.bin";
}

Drawing::Drawing(std::unique_ptr<Graphics> graphics, const std::string &content, const std::string &icons)
    : Painter(std::move(graphics)), Letters(Painter), Theme(Painter, Letters, content + "/Theme.xml"), Pictures(Letters, icons),
      Stage(Painter, Theme, Pictures)
{
}

} // namespace Tavro
