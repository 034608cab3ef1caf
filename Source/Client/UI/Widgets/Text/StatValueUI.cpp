/*
 * Switches the object on through the virtual Show before filling both labels, so a subclass can
 * change how it appears.
 */
#include "StatValueUI.h"

namespace Tavro {

DESCRIBE(StatValueUI, Component, Title, Value)

void StatValueUI::SetValue(const std::string &title, const std::string &value)
{
	Show();
	Title.If([&](Label &label) { label.SetText(title); });
	Value.If([&](Label &label) { label.SetText(value); });
}

} // namespace Tavro
