#pragma once

#include "Client/UI/Widgets/Buttons/TavroButton.h"

namespace Tavro {

/// A button that costs something. It is on while the player has enough, and nothing else speaks against it.
class TavroResourceButton : public TavroButton {
public:
	void Describe(Description &d) override;

	template <std::integral T> void SetRequirement(T requirement, T own)
	{
		ButtonLabel.If([&](TavroText &label) { label.SetRequirement(requirement, own); });
		Invalidate(own >= requirement);
	}
	void Invalidate(bool isEnough);
	bool ExternalCondition() const { return _externalCondition; }
	/// After false, the button stays disabled until the requirement is set again.
	void SetExternalCondition(bool condition);
	void AddPrefix(const std::string &prefix);
	void AddPostfix(const std::string &postfix);
	void SetResourceIcon(const std::string &name);

	Ref<TavroImage> ResourceImage;

private:
	bool _isEnough = false, _externalCondition = true;
};

} // namespace Tavro
