#include "TavroResourceButton.h"

namespace Tavro {

DESCRIBE(TavroResourceButton, TavroButton, ResourceImage)

void TavroResourceButton::Invalidate(bool isEnough)
{
	_isEnough = isEnough;
	Interactable = isEnough && _externalCondition;
}

void TavroResourceButton::SetExternalCondition(bool condition)
{
	_externalCondition = condition;
	Invalidate(_isEnough && condition);
}

void TavroResourceButton::AddPrefix(const std::string &prefix)
{
	ButtonLabel.If([&](TavroText &label) { label.AddPrefix(prefix); });
}

void TavroResourceButton::AddPostfix(const std::string &postfix)
{
	ButtonLabel.If([&](TavroText &label) { label.AddPostfix(postfix); });
}

void TavroResourceButton::SetResourceIcon(const std::string &name)
{
	ResourceImage.If([&](TavroImage &image) { image.SetIcon(name); });
}

} // namespace Tavro
