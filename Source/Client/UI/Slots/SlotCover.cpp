/*
 * Writes the reason onto a cover that has a label, and colours it if the caller names a colour.
 */
#include "SlotCover.h"

namespace Tavro {

DESCRIBE(SlotCover, Component, Cover, CoverText)

void SlotCover::SetCoverText(const std::string &text)
{
	CoverText.If([&](TavroText &label) { label.SetText(text); });
}

void SlotCover::SetCoverText(const std::string &text, Color color)
{
	SetCoverText(text);
	CoverText.If([=](TavroText &label) { label.Color = color; });
}

} // namespace Tavro
