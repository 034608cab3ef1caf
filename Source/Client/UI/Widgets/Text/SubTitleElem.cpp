/*
 * Sets a heading's text and background colour independently, so that either part may be absent.
 */
#include "SubTitleElem.h"

namespace Tavro {

DESCRIBE(SubTitleElem, Component, Background, Title)

void SubTitleElem::SetTitle(const std::string &title, Color bgColor)
{
	Title.If([&](Label &label) { label.SetText(title); });
	Background.If([&](Image &background) { background.Color = bgColor; });
}

} // namespace Tavro
